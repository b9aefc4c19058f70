/*
 * Checks how a side role moves through its poses, judged by the notices it sends and the place
 * where it ends. The tests play its owner: they put it on the stage, hand it lines, and call
 * checkStatus and update themselves, since the role calls neither. The roles of a test share one
 * bus, whose watchers turn notices into short sentences in the order they come.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import {
  ACT_TIME,
  CENTER,
  LEFT,
  openTalk,
  pictureOf,
  RIGHT,
  type TalkStage,
} from '../../../../../tests/kit/views/talkStage';
import { NqCommon } from '../../../sal/NqCommon';
import { DataObserver } from '../../data/DataObserver';
import { commandRegistry } from '../cmdEvent/commandRegistry';
import { ShowText } from '../cmdEvent/ShowText';
import { HalfCoreStatic } from './HalfCoreStatic';
import { SupportRole } from './SupportRole';

let scene: TalkStage;
let bus: DataObserver;
/** The notices of the figures: "anna speaks", "anna leaves". */
let notices: string[];

beforeEach(async () => {
  scene = await openTalk();
  bus = new DataObserver();
  notices = [];
  bus.watch(HalfCoreStatic.SHOW_TALK_MSG, (role: SupportRole) => notices.push(`${role.roleId} speaks`));
  bus.watch(HalfCoreStatic.DELETE_ROLE, (role: SupportRole) => notices.push(`${role.roleId} leaves`));
  fakeUpper({ fileMap: { getSrc: id => pictureOf(id!) } });
});

afterEach(() => {
  fakeUpper({ fileMap: undefined });
  commandRegistry.delete(ScriptCode.SHOW_TEXT);
  scene.close();
});

function make(roleId: string): SupportRole {
  const role = new SupportRole({ role_id: roleId, role_name: roleId, role_type: 1 }, roleId, {
    viewCore: scene.core,
    observer: bus,
  });
  scene.root.addChild(role);
  return role;
}

const record = (role: string, status: number, text: string) => ({
  code: ScriptCode.SHOW_TEXT,
  argv: { image_id: role, status, text },
});

const speak = (role: SupportRole, status: number, text = 'Hello') => {
  const line = new ShowText(record(role.roleId, status, text), scene.core);
  line.text = text;
  role.talk(line);
};

const place = ({ x, scaleX, alpha }: SupportRole) => [x, Number(scaleX.toFixed(3)), alpha];

// The start pose is taken at once; listen, ready and talk then last ACT_TIME each. After 2.5 of
// them the talk pose is still under way, so no notice may have come; 3.5 are past its end.
it('comes in over three poses, and then its line may be shown', async () => {
  const anna = make('anna');
  speak(anna, LEFT);
  await scene.stage.wait(ACT_TIME * 2.5);
  expect(notices).toEqual([]);
  await scene.stage.wait(ACT_TIME);
  expect([notices, place(anna), anna.mirrorType]).toEqual([['anna speaks'], [0.37, 1.333, 1], 1]);
});

// showText trims the text, so blanks alone send no notice, though the figure still takes its
// talking pose.
it('stands at once in fast-forward, and says nothing without a text', async () => {
  NqCommon.isQuickSkip = true;
  const anna = make('anna');
  speak(anna, RIGHT, '  ');
  await scene.stage.frames();
  expect([notices, place(anna)]).toEqual([[], [0.63, 1.333, 1]]);
});

// A speaker in the centre clears the figure where it stands, at 0.63; one on the same side sends
// it to its start pose first, at 1. A centre figure takes the side opposite the speaker, so it
// ends at 0.83 like a right one.
it.each([
  ['leaves for one in the centre', RIGHT, CENTER, ['anna leaves'], 0.63],
  ['leaves for one on its side', RIGHT, RIGHT, ['anna leaves'], 1],
  ['steps back for one on the other side', RIGHT, LEFT, [], 0.83],
  ['makes room in the centre', CENTER, LEFT, [], 0.83],
])('%s', async (_what, side, speakerSide, left, x) => {
  NqCommon.isQuickSkip = true;
  const anna = make('anna');
  const ben = make('ben');
  speak(anna, side);
  await scene.stage.frames();
  notices = [];
  speak(ben, speakerSide);
  anna.checkStatus(ben);
  expect([notices, anna.x]).toEqual([left, x]);
});

it('stands again where a save has it', async () => {
  commandRegistry.set(ScriptCode.SHOW_TEXT, ShowText);
  const anna = make('anna');
  speak(anna, LEFT);
  await scene.stage.wait(ACT_TIME * 4);
  const saved = structuredClone(anna.save()!);
  notices = [];
  const again = make('');
  // Runs through listen, ready and talk without time between them, so the notice is there at once.
  again.restore(saved);
  expect([again.roleId, again.talkPos, place(again)]).toEqual(['anna', 'talkleft', [0.37, 1.333, 1]]);
  expect(notices).toEqual(['anna speaks']);
  again.update();
  expect(again.zIndex).toBe(10);
});
