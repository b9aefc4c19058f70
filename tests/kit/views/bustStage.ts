/*
 * Plays the dialogue of a bust screen alone, without a chapter or a running core. openBust opens a
 * host with pictures of two roles, registers the look and then builds a BustStage, whose say hands
 * a line straight to the BustShowText and whose tell also waits until it is over. The look and
 * several flags live in shared objects, so close puts them back or disposes of them.
 */
import type { BaseCore } from '../../../src/engine/corePack/core/BaseCore';
import { BustCoreStatic } from '../../../src/engine/corePack/core/BustCoreView/BustCoreStatic';
import { BustShowText } from '../../../src/engine/corePack/core/BustCoreView/BustShowText';
import type { BustLook } from '../../../src/engine/corePack/core/BustCoreView/bustLook';
import { bustMoves } from '../../../src/engine/corePack/core/BustCoreView/bustMoves';
import type { ShowText } from '../../../src/engine/corePack/core/cmdEvent/ShowText';
import { EmotionFactory } from '../../../src/engine/corePack/core/emotion/EmotionFactory';
import type { TalkLine } from '../../../src/engine/corePack/core/HalfCoreView/talkRecords';
import { ShakeTool } from '../../../src/engine/corePack/core/Shake/ShakeTool';
import { UIData } from '../../../src/engine/corePack/file/UIData';
import { LCanvas } from '../../../src/engine/root/LCanvas';
import { NqCommon } from '../../../src/engine/sal/NqCommon';
import { openStage, type Stage, type StageOptions } from '../Stage';
import { plainLook } from './overlayStage';
import { speechLook } from './speechLook';
import { figure, say } from './talkStage';

const BUST = 3;
/** Milliseconds in which speakers come in. */
export const ENTRY_TIME = 200;
/**
 * Sides as say takes them: 0 is left, 1 is right.
 */
export const LEFT = 0;
export const RIGHT = 1;

const { main_talk, main_name, main_role_box } = speechLook.main_role;

/** The speech boxes of `speechLook` for a bust screen. */
export const plainBustLook = (): BustLook => {
  // The speech box is cloned because speechLook is shared by other looks. Its talk_back is taken
  // out, and only the back_srcs return, directly under main_talk.
  const { talk_back, ...talk } = structuredClone(main_talk);
  const overlays = plainLook() as Omit<BustLook, 'role'>;
  return {
    ...overlays,
    pic_src: 'speech.png',
    animation: {
      ...overlays.animation,
      ...{
        fadeInTime: ENTRY_TIME,
        fadeInQuickTime: 0,
        fadeOutTime: 200,
        fadeOutQuickTime: 0,
        talkBgGridAni: 6,
      },
      ...{ bgFadeInTime: 200, cgFadeInTime: 100, cgQuickFadeInTime: 0 },
      ...{ asideFadeInTime: 100, asideQuickFadeInTime: 0 },
    },
    role: {
      main_talk: { ...talk, min_width: 300, back_srcs: talk_back.back_srcs },
      main_name: { ...main_name, talk_text_area: [0, 0, 30, 30] },
      main_role_box: {
        ...main_role_box,
        head_anchor_y: 1,
        head_x: 80,
        head_y: 1400,
        back_y: 1400,
        head_zoom: 0.5,
      },
    },
  };
};

/** The dialogue of a bust screen by itself, with roles in plain colours. */
export class BustStage {
  readonly root = new LCanvas('stage', windowInfo.width, windowInfo.height);
  /** The sides to which the background was moved. */
  readonly pans: number[] = [];
  /**
   * Only these two fields exist; the cast hides that everything else of a core is undefined here.
   */
  readonly core = { coreType: BUST, isRestoring: false } as BaseCore;
  readonly talk: BustShowText;

  constructor(readonly stage: Stage) {
    // Instead of moving a background, each call adds its side to pans, where a test can read the
    // order.
    this.talk = new BustShowText(this.core, { moveBg: side => this.pans.push(side) });
    this.root.addChild(this.talk);
  }

  /** Begins a line. */
  say(role: string, side: number, text: string, more: Partial<TalkLine> = {}): ShowText {
    // The mood is 0 unless the test passes its own moodId, since more is spread after it.
    const line = say(role, side, text, { moodId: 0, ...more }) as unknown as ShowText;
    this.talk.talk(line);
    return line;
  }

  /** Tells a line to its end, until nothing moves any more. */
  async tell(...line: Parameters<BustStage['say']>): Promise<ShowText> {
    const command = this.say(...line);
    // A complete text is not taken as the end: another 200 ms pass, as long as the fade-in of
    // speakers in plainBustLook.
    await this.stage.until(() => command.showComplete);
    await this.stage.wait(ENTRY_TIME);
    return command;
  }

  close(): void {
    // The flags and bustMoves.roles belong to modules, not to this stage, so a test that changed
    // them would affect the next one.
    NqCommon.isQuickSkip = false;
    NqCommon.isSpecialShowShowUI = false;
    bustMoves.roles = true;
    // A stage leaves what stands on it as it is, and the speakers wait for pictures that nobody has.
    this.talk.dispose();
    this.root.dispose();
    EmotionFactory.instance.dispose();
    ShakeTool.getInstance().init();
    this.stage.close();
  }
}

export async function openBust(
  { files, ...options }: StageOptions = {},
  look: BustLook = plainBustLook(),
): Promise<BustStage> {
  const roles = { anna: '#b56', ben: '#58b' };
  // Makes the keys anna_1_2 and ben_1_2. A file of the same key in the options replaces the
  // figure.
  const pictures = Object.entries(roles).map(([role, colour]) => [`${role}_1_2`, figure(colour)]);
  const stage = await openStage({ files: { ...Object.fromEntries(pictures), ...files }, ...options });
  // The key joins the mode with the current play and style ids, as in 3_play_style. It is
  // registered before the BustStage is built, so that its BustShowText is created with this look
  // in place.
  UIData.init(`${BUST}_${UIData.play_id}_${UIData.style_id}`, { ...look });
  BustCoreStatic.reset();
  return new BustStage(stage);
}
