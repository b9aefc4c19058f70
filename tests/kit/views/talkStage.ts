/*
 * Runs the dialogue of a half-body screen without a whole chapter around it. `openTalk` serves
 * plain pictures and opens the host, and the stage then registers its look and chapter before it
 * makes the dialogue, which is given small objects in place of a full core and the neighbouring
 * views. Tests tell lines and look at where figures stand. Much of the state is global, so a stage
 * must be closed before the next one opens.
 */
import { createCanvas } from '@napi-rs/canvas';
import { ScriptCode } from '../../../codec/ScriptCode';
import type { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import { BaseEvent } from '../../../src/engine/corePack/core/cmdEvent/BaseEvent';
import { EmotionFactory } from '../../../src/engine/corePack/core/emotion/EmotionFactory';
import { HalfCoreStatic } from '../../../src/engine/corePack/core/HalfCoreView/HalfCoreStatic';
import { TalkViewMgr } from '../../../src/engine/corePack/core/HalfCoreView/TalkViewMgr';
import type { SpeakerRecord, TalkLine } from '../../../src/engine/corePack/core/HalfCoreView/talkRecords';
import { ShakeTool } from '../../../src/engine/corePack/core/Shake/ShakeTool';
import { ChapterInfoList } from '../../../src/engine/corePack/file/ChapterInfoList';
import { ImageLayer } from '../../../src/engine/corePack/layer/ImageLayer';
import { LCanvas } from '../../../src/engine/root/LCanvas';
import { NqCommon } from '../../../src/engine/sal/NqCommon';
import { coloredPicture } from '../coloredPicture';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { speechAtlas, speechLook, useSpeechLook } from './speechLook';

/** Milliseconds in which a figure changes its pose. */
export const ACT_TIME = 100;

export const LEFT = 0;
export const CENTER = 1;
export const RIGHT = 2;
export const MAIN = 3;

/** How a chapter has its figures; all off unless told otherwise. */
export interface FigureSettings {
  /**
   * This one goes into the chapter's detail itself, the other settings into its
   * `chapter_expression`.
   */
  show_animation?: number;
  sideBlack?: boolean;
  sideFadeOutAnimation?: boolean;
  centerFadeOutAnimation?: boolean;
}

/**
 * One object is both the command and the line it tells, so a test can watch `showComplete` on what
 * it passed in.
 */
export type Line = BaseEvent & TalkLine;

/** A figure that looks to the left, in one colour. */
export function figure(colour: string): Uint8Array {
  const canvas = createCanvas(810, 1440);
  const context = canvas.getContext('2d');
  context.fillStyle = colour;
  context.beginPath();
  // An angle of 7 is more than a full turn of about 6.28, so the head is closed. The body is added
  // to the same path and one fill paints both.
  context.ellipse(405, 420, 130, 170, 0, 0, 7);
  context.roundRect(185, 620, 440, 820, 120);
  context.fill();
  context.fillStyle = '#fff';
  // The eye spans x from 300 to 360, left of the middle at 405, so a mirrored figure can be told
  // from a plain one.
  context.fillRect(300, 380, 60, 30);
  return canvas.toBuffer('image/png');
}

/**
 * Ends in the name under which `openTalk` serves the figure: `anna` gives `anna_1_2`. Another role
 * needs a file of that form from the caller.
 */
export const pictureOf = (role: string) => `http://a/${role}_1_2`;

/** A line of a role, named by its picture. */
export function say(role: string, status: number, text: string, more: Partial<TalkLine> = {}): Line {
  // The text doubles as the node's id, so lines with the same text share an id, and an entry of
  // `nodes` is found by the text.
  const line = new BaseEvent({ code: ScriptCode.SHOW_TEXT, argv: {} });
  line.sid = text;
  const speaker = { roleId: role, roleImageName: role, rolePic: pictureOf(role), imageId: role };
  const flags = { isUseBlackDefault: true, isChapterAni: true, show_black: false, show_ani: false };
  // Later sources win, so `more` can replace anything set here. The event itself is filled and
  // returned, which keeps its methods.
  return Object.assign(line, { status, text }, speaker, flags, more) as Line;
}

/** The same line as the talk state has it. */
export function spoken(role: string, posStatus: number, more: Partial<SpeakerRecord> = {}): SpeakerRecord {
  const speaker = { roleId: role, imageBeanId: role, rolePic: pictureOf(role), posStatus, status: posStatus };
  return { hideMsg: false, isCurrent: true, talkStatus: 'talk', text: '…', ...speaker, ...more };
}

/** The dialogue of a half-body screen by itself, on a running host, with roles in plain colours. */
export class TalkStage {
  readonly root: LCanvas;
  readonly talk: TalkViewMgr;
  /** What was asked of the views beside the dialogue. */
  readonly calls: string[] = [];
  /** Main and after commands, by node. */
  readonly nodes: Record<string, unknown> = {};
  readonly core: BaseCore;

  constructor(
    readonly stage: Stage,
    { show_animation, ...expression }: FigureSettings,
  ) {
    // Mode 2 is also the `s_id` of the chapter and the `coreType` of the core below; the three
    // belong together. The acting time is added to a copy, so the shared look stays as it is.
    useSpeechLook(2, {
      ...speechLook,
      animation: { ...speechLook.animation, supportRoleActTime: ACT_TIME },
    } as typeof speechLook);
    ChapterInfoList.instance.addChapterDetail({
      chapter_id: 'c',
      chapter_name: 'c',
      chapter_type: 0,
      chapter_expression: { s_id: 2, ...expression },
      show_animation,
    });
    const { width, height } = windowInfo;
    this.root = new LCanvas('stage', width, height);
    this.core = {
      coreType: 2,
      chapterId: 'c',
      current_cmd: null,
      imageLayer: new ImageLayer(),
      // Looks into `nodes` at the time of the call, so a test may fill it after the stage is made.
      // An unknown id gives null.
      getCmd: (sid: string) => this.nodes[sid] ?? null,
      cmdMgr: { switch_chapter_list: () => this.calls.push('chapters') },
    } as unknown as BaseCore;
    // Restoring such a view does nothing but leave its name in `calls`, in the order of the
    // requests.
    const note = (name: string) => ({ restore: () => this.calls.push(name) });
    this.talk = new TalkViewMgr({
      viewCore: this.core,
      uiData: {},
      diffButtonMgr: note('choice'),
      current_cg: note('cg'),
      current_aside: note('aside'),
    });
    this.root.addChild(this.talk);
  }

  get roles() {
    return this.talk.otherRoleMgr;
  }

  /** Tells a line to its end. */
  async tell(...line: Parameters<typeof say>): Promise<Line> {
    // Returns when the line is marked as shown, so the next one can't cut it off.
    const command = say(...line);
    this.talk.talk(command);
    await this.stage.until(() => command.showComplete);
    return command;
  }

  /** Who stands where, as fractions of the screen's width. */
  places(): Record<string, number> {
    // Four decimals hide rounding noise: a third becomes 0.3333. A role listed without a figure
    // would throw here.
    const places = [...this.roles.halfs].map(([role, { half }]) => [role, Number(half!.x.toFixed(4))]);
    return Object.fromEntries(places);
  }

  /**
   * Flags, singletons and static state outlive a stage and would leak into the next test, so they
   * are put back here. The host closes last, after what was built on it is disposed.
   */
  close(): void {
    NqCommon.isQuickSkip = false;
    NqCommon.isSpecialShowShowUI = false;
    (this.core.imageLayer as ImageLayer).dispose();
    this.root.dispose();
    EmotionFactory.instance.dispose();
    ShakeTool.getInstance().init();
    ChapterInfoList.instance.dispose();
    HalfCoreStatic.reset();
    this.stage.close();
  }
}

export async function openTalk(
  settings: FigureSettings = {},
  { files, ...options }: StageOptions = {},
): Promise<TalkStage> {
  const roles = { anna: '#b56', ben: '#58b', cleo: '#5a7', me: '#a85' };
  const pictures = Object.entries(roles).map(([role, colour]) => [`${role}_1_2`, figure(colour)]);
  const frames = [1, 2, 3, 4].map(at => [`frame-${at}.png`, coloredPicture('#fff', 340, 300)]);
  const plates = ['black.png', 'name-box.png'].map(name => [name, coloredPicture('#000', 10, 10)]);
  // The caller's files are spread over these below and win when names are equal.
  const all = { 'speech.png': speechAtlas(), ...Object.fromEntries([...pictures, ...frames, ...plates]) };
  // The host must be open before the stage is made, because the constructor reads `windowInfo` and
  // creates a canvas.
  const stage = await openStage({ files: { ...all, ...files }, ...options });
  return new TalkStage(stage, settings);
}
