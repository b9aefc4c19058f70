import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { ScriptCode } from '../../../../codec/ScriptCode';
import {
  background,
  chapter,
  choice,
  command,
  image,
  loop,
  music,
  node,
  openStory,
} from '../../../../tests/kit/decodedChapters';
import { fakeUpper } from '../../../../tests/kit/fakeUpper';
import { CoreType } from '../../config/CoreType';
import type { BustTalkRecord } from '../../corePack/core/BustCoreView/bustTalk';
import { commandRegistry } from '../../corePack/core/cmdEvent/commandRegistry';
import type { CommandRecord, NodeEntry } from '../../corePack/createScript/chapterScript';
import { GloablData } from '../GloablData';

const exit = command(ScriptCode.ROLE_FADE_OUT, { status: '0' });
const say = (sid: string, argv = {}, ...side: CommandRecord[]) =>
  node(sid, command(ScriptCode.SHOW_TEXT, { text: sid, role_id: sid, ...argv }), ...side);
const picture = (sid: string, text = '') => node(sid, command(ScriptCode.SHOW_CG, { text, cg_id: 'fox' }));
const narration = (sid: string, text: string) => node(sid, command(ScriptCode.SHOW_ASIDE, { text }));
const comment = (sid: string) => node(sid, command(ScriptCode.COMMENT));
/** A line that only carries side commands. */
const silence = (sid: string, ...side: CommandRecord[]): NodeEntry => ({
  s_id: sid,
  cmd_event: { ...command(ScriptCode.SHOW_TEXT), cmd_type_ver: 'addtionEvent' },
  cmd_list: side,
});

function decoderOf(mode: number, ...nodes: NodeEntry[]) {
  const decoder = openStory(chapter('c', mode, nodes)).getAnalySisActuatorById('c')!;
  decoder.start();
  return decoder;
}

/** The talk at the last node, reached through the first option of every choice. */
function talkAt(mode: number, ...nodes: NodeEntry[]): unknown {
  const decoder = decoderOf(mode, ...nodes);
  while (decoder.curStopSid) decoder.next(decoder.curStopSid, 0);
  return decoder.restore(nodes.at(-1)!.s_id)!.renderData;
}

const sidsAt = (mode: number, ...nodes: NodeEntry[]) =>
  (talkAt(mode, ...nodes) as CommandRecord[]).map(record => record.sid);

beforeEach(() => {
  fakeUpper({
    fileMap: { getSrc: (id, mood, size) => [id, size, mood].filter(part => part != null).join(' ') },
  });
});

afterEach(() => {
  fakeUpper({ fileMap: undefined });
});

describe('the half-body scene', () => {
  const at = (...nodes: NodeEntry[]) => talkAt(CoreType.HALFCORE, ...nodes);

  it('knows speakers with their pictures', () => {
    const anna = say('anna', {
      image_id: 'face',
      mood_id: 9,
      status: 2,
      pc_desktop_data: { show_black: true },
    });
    expect(at(anna)).toMatchObject({
      right: { rolePic: 'face l 9', moodId: 2, show_black: true, isUseBlackDefault: true, sid: 'anna' },
    });
    expect(at(say('me', { image_id: 'face', status: 3 }))).toMatchObject({ box: { rolePic: 'face m 0' } });
  });

  it('drops the pictures of what is replaced', () => {
    const images = [image('left', 2), image('right', 4), image('cg', 6), image('own')];
    const leftOver = (main: NodeEntry) => {
      const decoder = decoderOf(CoreType.HALFCORE, silence('a', ...images), main);
      return decoder.restore(main.s_id)!.imgCmds.map(({ argv }) => argv.id);
    };
    expect(leftOver(say('anna', { status: 0 }))).toEqual(['own']);
    expect(leftOver(say('me', { status: 3 }))).toEqual(['own']);
    expect(leftOver(picture('fox'))).toEqual(['left', 'right', 'own']);
  });

  it.each([
    ['a line without words', silence('n')],
    ['a line without arguments', node('n', command(ScriptCode.SHOW_TEXT))],
    ['a comment', comment('n')],
    ['a scene call', node('n', command(ScriptCode.SHOW_SCENE))],
    ['a loop', loop('n', silence('in'))],
  ])('has no choice any more after %s', (_name, next) => {
    expect(at(say('anna'), picture('fox'), choice('q', []), next)).toEqual({
      left: expect.objectContaining({ roleId: 'anna' }),
      cg: expect.objectContaining({ cgSrc: 'fox', isCurrent: false }),
    });
  });

  it('lets several roles leave with one node', () => {
    const right = say('ben', { status: 2 }, exit, command(ScriptCode.ROLE_FADE_OUT, { status: '2' }));
    expect(at(say('anna'), right)).toMatchObject({ left: { roleId: 'anna' }, right: { roleId: 'ben' } });
    expect(at(say('anna'), right, comment('n'))).toBeUndefined();
  });

  it("finds a listener's picture again that has moved since the save in a loop's later round", () => {
    const body = [silence('a'), say('anna', { image_id: 'face' }), picture('fox')];
    const decoder = decoderOf(CoreType.HALFCORE, loop('w', ...body));
    decoder.changeStatus(1);
    decoder.next('w', 0, 'while');
    decoder.changeStatus(0);
    decoder.beginRound('w', 'fox');
    const way = JSON.parse(decoder.getWay());
    fakeUpper({ fileMap: { getSrc: id => `new ${id}` } });
    const later = GloablData.instance.getAnalySisActuatorById('c')!;
    later.start();
    expect(later.restore('a', way)!.renderData).toMatchObject({ left: { rolePic: 'new face' } });
  });
});

describe('the phone call', () => {
  /** Stands in for the line of the command set, which puts the two parties in their places. */
  class PhoneLine {
    code = ScriptCode.SHOW_TEXT;
    sid?: string;
    roleId: string;
    status: number;
    constructor({ argv }: CommandRecord, _core: null, mode: number) {
      this.roleId = argv.role_id;
      this.status = mode === CoreType.PHONE_CORE && !argv.status ? 3 : 1;
    }
  }
  beforeEach(() => {
    commandRegistry.set(ScriptCode.SHOW_TEXT, PhoneLine as never);
  });
  afterEach(() => {
    commandRegistry.delete(ScriptCode.SHOW_TEXT);
  });

  it('keeps its parties, whoever is told to leave', () => {
    const talk = talkAt(CoreType.PHONE_CORE, say('ben', { status: 1 }), say('me', {}, exit), comment('n'));
    expect(talk).toMatchObject({ center: { roleId: 'ben' }, box: { roleId: 'me' } });
  });

  it('leaves a narration on show while lines only carry side commands', () => {
    const talk = talkAt(CoreType.PHONE_CORE, narration('n', 'Dusk'), silence('s', exit));
    expect(talk).toMatchObject({ aside: { text: 'Dusk' } });
  });

  it('shows nobody from before a restart', () => {
    const decoder = decoderOf(CoreType.PHONE_CORE, say('ben', { status: 1 }), say('me'));
    decoder.reStart('me');
    expect(Object.keys(decoder.restore('me')!.renderData as object)).toEqual(['box']);
  });
});

describe('the chat', () => {
  it('collects its messages and middle lines', () => {
    const middle = node('b', command(ScriptCode.SHOW_TEXT_MIDDLE, { text: 'Today' }));
    const talk = talkAt(
      CoreType.CHATCORE,
      say('a'),
      middle,
      picture('fox'),
      silence('c'),
      narration('d', 'Dusk'),
      picture('e'),
    );
    expect(talk).toMatchObject({
      talkList: [
        { sid: 'a', text: 'a' },
        { sid: 'b', text: 'Today' },
      ],
      aside: { text: 'Dusk' },
      cg: { sid: 'e', cgSrc: 'fox' },
    });
  });

  it('keeps overlays beside a choice, and at each node what had been said there', () => {
    const decoder = decoderOf(CoreType.CHATCORE, say('a'), narration('b', 'Dusk'), choice('q', []), say('c'));
    expect(decoder.restore('q')!.renderData).toMatchObject({ aside: { sid: 'b' }, diff: { sid: 'q' } });
    decoder.next('q', 0);
    expect(decoder.restore('a')!.renderData).toEqual({ talkList: [expect.objectContaining({ sid: 'a' })] });
    expect(decoder.restore('c')!.renderData).toMatchObject({ talkList: [{ sid: 'a' }, { sid: 'c' }] });
  });
});

describe('the bust dialogue', () => {
  const at = (...nodes: NodeEntry[]) => {
    const { said, side, background } = talkAt(CoreType.BUSTCORE, ...nodes) as BustTalkRecord;
    return [said.map(({ sid }) => sid), side, background];
  };
  const quiet = (sid: string) => narration(sid, ' ');

  it('shows one thing to be read at a time, and a choice beside it until it is made', () => {
    expect(at(say('a'), choice('q', []))).toEqual([['a', 'q'], 0, undefined]);
    expect(at(say('a'), choice('q', []), silence('n'))[0]).toEqual(['a']);
    expect(at(say('a', {}, exit), choice('q', []))[0]).toEqual(['q']);
    expect(at(say('a'), narration('n', 'Dusk'))[0]).toEqual(['n']);
    expect(at(say('a'), quiet('n'))[0]).toEqual(['a', 'n']);
    expect(at(picture('fox'), quiet('n'), say('b'))[0]).toEqual(['b']);
    expect(at(say('a'), silence('n', background('sky')))[0]).toEqual([]);
  });

  it('knows to which side the background has moved', () => {
    const right = { status: 1 };
    expect(at(say('a', right)).slice(1)).toEqual([1, undefined]);
    expect(at(say('a'), say('b', right), narration('n', 'Dusk')).slice(1)).toEqual([1, 1]);
    expect(at(say('a'), say('b', right), say('c')).slice(1)).toEqual([0, 0]);
    expect(at(say('a'), say('b', right, background('sky'))).slice(1)).toEqual([1, 1]);
    expect(at(say('a'), say('b', right), say('c', right, background('sky'))).slice(1)).toEqual([
      1,
      undefined,
    ]);
  });
});

it('keeps the pages of a picture book', () => {
  const pages = [say('a', {}, exit), choice('q', []), picture('fox'), comment('n'), narration('b', 'Dusk')];
  expect(sidsAt(CoreType.BOOKCORE, ...pages)).toEqual(['a', 'q', 'fox', 'b']);
});

it('takes an article as one page', () => {
  const last = say('d', {}, command(ScriptCode.CHANGE_FG, { res_id: 'mist' }), music('song'));
  const decoder = decoderOf(CoreType.ARTICLE_CORE, say('a', {}, background('sky')), say('b'), last);
  const page = decoder.restore('b')!;
  expect((page.renderData as CommandRecord[]).map(({ sid, code }) => `${sid} ${code}`)).toEqual([
    'a 201',
    'a 100',
    'b 100',
    'd 100',
  ]);
  expect(page).toMatchObject({ sid: 'c_firstId', bg: undefined, isShow: false });
  expect([page.fg, ...page.bgm!].map(command => command?.argv.res_id)).toEqual(['mist', 'song']);
  expect(['a', 'b', 'd'].map(sid => Boolean(decoder.checkShowFrame(sid)))).toEqual([false, false, true]);
});
