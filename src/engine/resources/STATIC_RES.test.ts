import { expect, it, vi } from 'vitest';
import { STATIC_RES } from './STATIC_RES';

it('keys are exact, and one without a picture is logged', () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(STATIC_RES.get('./engine/quickSkip/faster.png')).toMatch(/^http.*\/engine\/.+\.png$/);
  expect(STATIC_RES.get('engine/img/black.png')).toBe(STATIC_RES.get('engine/img/hehe/cgTextBgV2.png'));
  STATIC_RES.set('mine', 'https://pictures.example/a.png');
  expect(STATIC_RES.get('mine')).toBe('https://pictures.example/a.png');
  expect(log).not.toHaveBeenCalled();

  STATIC_RES.set('mine', '');
  expect([STATIC_RES.get('mine'), STATIC_RES.get('engine/quickSkip/faster.png')]).toEqual(['', '']);
  expect(log.mock.calls).toEqual([['找不到图片 mine'], ['找不到图片 engine/quickSkip/faster.png']]);
});
