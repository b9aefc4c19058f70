/*
 * Checks which address CustomItem hands to the audio manager, with a spy in place of the playing.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { openStage } from '../../../../tests/kit/Stage';
import { AudioMgr } from '../../root/AudioMgr';
import { NqCommon } from '../../sal/NqCommon';
import { UIData } from '../file/UIData';
import { CustomItem } from './CustomItem';

afterEach(() => {
  NqCommon.isBackStoreView = false;
  UIData.commonUiData = null;
});

it('a button sounds like all others unless it has its own sound, and not in the replay', async () => {
  const stage = await openStage();
  const play = vi.spyOn(AudioMgr.getInstance(), 'playSysSe').mockImplementation(() => {});
  UIData.commonUiData = { click_se: 'all.mp3' };
  // No look, no click_se and an empty one all fall back to the common sound.
  for (const look of [undefined, {}, { click_se: '' }, { click_se: 'own.mp3' }])
    CustomItem.PlaySysBtnSe(look);
  // From here the call returns before playing, so the list below has four names and not five.
  NqCommon.isBackStoreView = true;
  CustomItem.PlaySysBtnSe();
  const names = play.mock.calls.map(([address]) => address.replace(UIData.BASE_URL, ''));
  expect(names).toEqual(['all.mp3', 'all.mp3', 'all.mp3', 'own.mp3']);
  stage.close();
});
