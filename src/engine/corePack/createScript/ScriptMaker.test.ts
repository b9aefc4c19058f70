import { expect, it } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import { ScriptMaker } from './ScriptMaker';

it('knows the commands that must not run twice: values, texts, lists and money', () => {
  const codes = [...new Set(Object.values(ScriptCode))].filter(code => ScriptMaker.isVarCmd(code));
  expect(codes).toEqual([120, 121, 1001, 6043, 6044, 6045, 6046, 6047, 6048, 6049, 6050]);
});
