/*
 * Plays small chapters through a PlainReader and checks which lines come out, in which order. One
 * test makes sure that commands without any effect in this view still let the story go on; the
 * other, that auto-play holds a line until its voice has ended. Both share the reader variable and
 * change global state, which is put back after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { chapter, choice, command, line, loop, type Node, node } from '../../../../../tests/kit/chapters';
import { fakeUpper } from '../../../../../tests/kit/fakeUpper';
import { openChapter, type PlainReader } from '../../../../../tests/kit/views/PlainReader';
import { NqCommon } from '../../../sal/NqCommon';
import { BaseEvent } from './BaseEvent';
import { commandRegistry } from './commandRegistry';

/**
 * Set by read and closed after each test, so a test has to call read once.
 */
let reader: PlainReader;
afterEach(() => {
  // UNHANDLED is declared further down, which works because this runs after the module has loaded.
  reader.close();
  NqCommon.bAutoPlayStory = false;
  commandRegistry.delete(UNHANDLED);
  fakeUpper({ audioMgr: undefined });
});

const read = async (nodes: Node[]) => {
  reader = await openChapter(chapter('1', nodes));
};

/** Has a class, and nobody who does anything with it. */
const UNHANDLED = 4711;

/**
 * Each gets a line of its own named after its code, so a command that stops the story shows up as
 * the first line missing.
 */
const SIDE_COMMANDS = [
  command(ScriptCode.PLAY_BGM_VL, { res_id: 'song' }),
  command(ScriptCode.PLAY_SE_VL, { res_id: 'door' }),
  command(ScriptCode.PLAY_VOICE_VL, {}),
  command(ScriptCode.CHANGE_BG, { res_id: 'night' }),
  command(ScriptCode.CHANGE_FG, { res_id: 'rain' }),
  command(ScriptCode.LIGHTNING_VIEW, { time: 1 }),
  command(ScriptCode.SHAKE_VIEW, { time: 1, rate: 1 }),
  command(ScriptCode.VAR_SUSPENSION_SWITCH),
  command(ScriptCode.SCENE_SUSPENSION_SWITCH),
  command(ScriptCode.ADD_IMAGE),
  command(ScriptCode.DELETE_IMAGE),
  command(ScriptCode.MOVE_IMAGE),
  command(ScriptCode.GRADUAL_IMAGE),
  command(ScriptCode.SCALE_IMAGE),
  command(ScriptCode.ROTATE_IMAGE),
  command(ScriptCode.MIRROR_IMAGE),
  command(ScriptCode.STR_SPLIT, { target: 'nowhere', separator: ',', result: 'root.list-1' }),
  command(ScriptCode.SHOW_SCENE, { sceneCode: 1 }),
  command(ScriptCode.ROLES_CARD_VIEW, { role_id: 'fox' }),
  command(ScriptCode.ROLE_FADE_OUT, { status: 3 }),
  command(ScriptCode.WAIT_EVENT, { time: { var_operated: { c_type: 5, c_value: 0 } } }),
];

// The advert's first branch is empty and its second holds a line, so 'no advert' proves that the
// second was taken.
it('nothing that a view leaves out holds the story', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  commandRegistry.set(UNHANDLED, BaseEvent);
  await read([
    node(command(UNHANDLED), command(UNHANDLED)),
    ...SIDE_COMMANDS.map(side => line(`after ${side.code}`, side)),
    node(command(ScriptCode.SHOW_ASIDE, { text: 'narration' })),
    node(command(ScriptCode.SHOW_CG, { text: 'illustration' })),
    node(command(ScriptCode.SHOW_TEXT_MIDDLE, { text: 'bubble' })),
    node(
      command(ScriptCode.WATCH_AD, { data: [{ sequence_list: [] }, { sequence_list: [line('no advert')] }] }),
    ),
    choice({ Stay: [line('stayed')], Go: [] }),
  ]);
  await reader.frames(10);
  const lines = SIDE_COMMANDS.map(({ code }) => `after ${code}`);
  expect(reader.take()).toEqual([...lines, 'narration', 'illustration', 'bubble', 'no advert']);
  // Option 0 is Stay; its line shows that the story goes on after a choice too.
  reader.core.view.choose(0);
  await reader.frames();
  expect(reader.take()).toEqual(['stayed']);
});

it('under auto-play a line waits for its voice in every round of a loop', async () => {
  const ended: (() => void)[] = [];
  // The eighth argument is the callback for the end of the sound. It's kept instead of called, so
  // the test decides when a voice ends.
  const play = vi.fn((...sound: unknown[]) => void ended.push(sound[7] as () => void));
  fakeUpper({ audioMgr: { play, stop: vi.fn(), fadeStop: vi.fn(), fadeout: vi.fn() } });
  NqCommon.bAutoPlayStory = true;
  await read([
    loop(2, [line('spoken', command(ScriptCode.PLAY_VOICE_VL, { url: 'a.mp3' }))]),
    line('the end'),
  ]);
  // 200 frames pass with one line and one more play call; only then does the callback release the
  // next round.
  for (const round of [1, 2]) {
    await reader.frames(200);
    expect([reader.take(), play.mock.calls.length]).toEqual([['spoken'], round]);
    ended[round - 1]();
  }
  await reader.frames(5);
  expect(reader.take()).toEqual(['the end']);
});
