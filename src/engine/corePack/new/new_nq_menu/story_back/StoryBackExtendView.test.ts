import { afterEach, beforeEach, expect, it } from 'vitest';
import { ScriptCode } from '../../../../../../codec/ScriptCode';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../../tests/kit/views/markup';
import { SALInterface } from '../../../../sal/SALInterface';
import { type BacklogItem, ReplayViewData } from '../../../data/ReplayViewData';
import { NqSprite } from '../../new_nq_ui/NqSprite';
import { StoryBackExtendView } from './StoryBackExtendView';

const { SHOW_TEXT, SHOW_TEXT_DIFF, SHOW_ASIDE, SHOW_SCENE } = ScriptCode;

let opened: MarkupStage;

beforeEach(async () => {
  registerMarkup('nq_menu', {});
  opened = await openMarkupStage();
});
afterEach(() => {
  ReplayViewData.instance.clearAllReplayInfo();
  opened.stage.close();
});

const item = (code: number, text: string, roleName = ''): BacklogItem => ({
  text,
  roleName,
  evt: { code, argv: {} },
  chapterId: '1',
});
/** Fills this many lines. */
const long = (lines: number) => Array.from({ length: lines }, (_, line) => `line ${line}`).join('\n');

it.each<[string, BacklogItem[], string[]]>([
  ['nothing', [], []],
  [
    'each kind in its way, and nothing that was hidden',
    [
      item(SHOW_ASIDE, 'Snow.'),
      item(SHOW_TEXT, '#c[1,2,3]Who?', 'Ann'),
      item(SHOW_ASIDE, 'Lost #h'),
      item(SHOW_TEXT_DIFF, 'Ask'),
      item(SHOW_SCENE, 'A shop'),
      item(SHOW_ASIDE, '#w[2]#='),
    ],
    ['Snow.', 'Ann', 'Who?', 'Ask   >'],
  ],
  [
    'the beginning of a line that is too long',
    [item(SHOW_ASIDE, 'Snow.'), item(SHOW_TEXT, long(9), 'Ann')],
    ['Ann', 'line 0', 'line 1', 'line 2', 'line 3', 'line...'],
  ],
  [
    'the last lines when the earlier ones fill it',
    [item(SHOW_ASIDE, long(6)), item(SHOW_ASIDE, 'Now.')],
    ['line 1', 'line 2', 'line 3', 'line 4', 'line 5', 'Now.'],
  ],
])('shows %s', async (_, items, expected) => {
  ReplayViewData.instance.replayList = items;
  const box = opened.show(new NqSprite());
  const preview = new StoryBackExtendView();
  preview.init();
  SALInterface.SAL_addElement(box.node, preview.node);
  await opened.stage.frames(1);
  expect(opened.stage.texts()).toEqual(expected);
  preview.dispose();
});
