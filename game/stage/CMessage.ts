import { BitmapFont } from '../display/BitmapFont';
import { OContainer } from '../display/OContainer';
import { measureText } from '../runtime/files';
import { GloableData } from '../runtime/GloableData';
import { gloableStaticData } from '../runtime/GloableStaticData';
import { FPS, rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { FULL_RING } from '../runtime/input';
import { OColorVal } from '../runtime/OColorVal';
import { paths } from '../runtime/ResPaths';
import { textMarks, withoutColours } from '../runtime/textMarks';
import type { SavedBox } from '../saves/FrameInfo';
import { BoxMemory } from './BoxMemory';
import { MessageFrame } from './MessageFrame';
import { type MessageLine, type Point, type Roll, type RollEnd, readLine } from './messageLine';
import { type PictureState, SpeakerStep } from './SpeakerStep';
import { Typist } from './Typist';

/** Larger letters would leave the box. */
const LARGEST_FONT = 34;
/** Over the box's pictures. */
const TEXT_LEVEL = 42;

/** How fast people read, for lines that go on by themselves. */
const CHARACTERS_A_SECOND = 9;
const SHORTEST_READING = 1.5 * FPS;

/** Presses of so many frames show the ring that they fill. */
const RING_DELAY = 0.3 * FPS;
/** The ring's middle lies a little above the finger. */
const RING_X = -199 / 2;
const RING_Y = -190 / 2 - 20;

/** From the first letter to the tap that ends the line. */
type Stage = 'over' | 'typing' | 'waits for a tap' | 'written';

/** The box in which lines are told: it writes them out, and says when the reader has read them. */
export class CMessage {
  readonly view = new OContainer(rt.gGameWidth, rt.gGameHeight);
  /** The line moves over the screen as a whole. */
  isRoll = false;
  private readonly _typist = new Typist();
  private readonly _frame: MessageFrame;
  private readonly _speaker = new SpeakerStep();
  private readonly _memory = new BoxMemory(this._typist);
  private _stage: Stage = 'over';
  /** Frames until a written line goes on by itself. */
  private _readingFrames = 0;
  /** Its letters stand as the work's font wants them, not as the host's own. */
  private _isInFont = true;

  constructor() {
    const { System } = rt.tv.data;
    System.FontSize = Math.min(System.FontSize, LARGEST_FONT);
    this._frame = new MessageFrame(this.view, () => this._placeText());
    this.view.setChildIndex(this._typist.letters.view, TEXT_LEVEL);
    this.view.setVisible(false);
  }

  /** The speaker has stepped forward. */
  get isResave(): boolean {
    return this._speaker.isForward;
  }

  /** How the pictures lie when the line has ended, by layer. */
  get oldPicArr(): readonly (PictureState | undefined)[] {
    return this._speaker.before;
  }

  /** Comes before a line: saves that are made during it lead back to this moment. */
  expectLine(): void {
    this._memory.expectLine();
    this._speaker.enlarged = undefined;
  }

  /** How a picture lay when the present line began, if the end of the line doesn't set it back. */
  stateBefore(depth: number): PictureState | undefined {
    const { enlarged } = this._speaker;
    return enlarged?.depth === depth ? enlarged.before : undefined;
  }

  /** Begins a line, whatever became of the last one. */
  Talk(args: readonly string[]): void {
    const line = readLine(args);
    this._speaker.leave();
    if (line.extra?.speaker !== undefined) this._speaker.forward(line.extra.speaker);
    const name = line.speaker && rt.utils.madeString(line.speaker);
    const text = rt.utils.TextAnalysis(line.text);
    const { colour } = this._memory.habits;
    this._begin(line, name, text);
    this._stage = text ? 'typing' : 'written';
    const told = rt.utils.madeString(text);
    this._memory.keep(args, name, line.nameColor || colour, told);
    const plain = rt.utils.TextAnalyRemove(withoutColours(told));
    rt.tv.system.replay.addLine(name, plain);
    if (!text || !rt.tv.system.autoRun) return;
    const frames = Math.floor((plain.length / CHARACTERS_A_SECOND) * FPS);
    this._readingFrames = Math.max(SHORTEST_READING, frames);
  }

  private _begin(line: MessageLine, name: string, text: string): void {
    if (this.isRoll) host.SAL_stopElementAction(this._typist.letters.view.element);
    this.isRoll = line.roll !== undefined;
    this.msgboxFadeIn();
    if (line.extra) this._memory.leavesWithLine = line.extra.leavesBox;
    const nameColor = line.nameColor ? new OColorVal(line.nameColor).getColor() : this._typist.color;
    this._isInFont = BitmapFont.getInstance().isThere;
    this._frame.dress(line, name, nameColor, rt.tv.canvas.msgIndex === 1);
    this._typist.begin(text, line.pace);
    if (line.roll) this._roll(line.roll, line.text);
  }

  private _placeText(): void {
    if (this.isRoll) return;
    const { x, y } = this._frame.textPlace;
    this._typist.letters.view.setPosition(x, y);
  }

  /** The font has come late: the letters of a line that is being read stand where others would have been. */
  private _followFont(): void {
    const { line } = this._memory;
    if (this._isInFont === BitmapFont.getInstance().isThere || !line || !this.view.visible) return;
    this._tellAgain(line);
    if (this.isShowing()) this._stage = 'written';
  }

  // A text that moves

  private _roll({ frames, from, to }: Roll, text: string): void {
    const lines = text.split('\\n').map(line => measureText(rt.utils.TextAnalysisNull(line))[0]);
    const size = { x: Math.max(...lines), y: lines.length * BitmapFont.getInstance().fontHeight };
    const { view } = this._typist.letters;
    const [start, end] = [from, to].map(place => rollPlace(place, size));
    view.setPosition(start.x, start.y);
    view.moveTo(end.x, end.y, (frames * 1000) / FPS);
  }

  // Its frames

  update(): void {
    this._followFont();
    this._step(rt.tv.canvas.isSpeedRead(), rt.onTouchClick);
    showRing();
  }

  private _step(isHurrying: boolean, isTapped: boolean): void {
    if (this._stage === 'typing') this._type(isHurrying || isTapped);
    else if (this._stage === 'written') this._waitForReader(isHurrying || isTapped);
    else if (this._stage === 'waits for a tap' && (isHurrying || isTapped)) {
      this._stage = this._typist.isDone ? 'written' : 'typing';
    }
  }

  private _type(isHurrying: boolean): void {
    const isFast = GloableData.getInstance().talkSpeedType === gloableStaticData.DRAW_SPEED_TYPE_FAST;
    const stop = this._typist.write(isHurrying || isFast || this.isRoll, isHurrying);
    if (stop === textMarks.end) this.TerminateMessage();
    else if (stop === textMarks.tap) this._stage = 'waits for a tap';
    else if (this._typist.isDone) this._stage = 'written';
  }

  private _waitForReader(isDone: boolean): void {
    if (this._readingFrames > 0) this._readingFrames--;
    const goesOn = rt.tv.system.autoRun && this._readingFrames <= 0;
    if (isDone || goesOn) this.TerminateMessage();
  }

  /** There's more to be written. */
  isTalking(): boolean {
    return !this._typist.isDone;
  }

  /** The line isn't over. */
  isShowing(): boolean {
    return this._stage !== 'over';
  }

  /** Ends the line; what is written stays until the next one, if the box does. */
  TerminateMessage(): void {
    if (this._memory.leavesWithLine) {
      rt.tv.canvas.msgIndex = 0;
      this.msgBoxFadeOut();
    }
    this._speaker.back();
    this._typist.stop();
    this._stage = 'over';
  }

  // Saves

  /** The line that stands in the box when it has been read; one that's being told begins anew after a load. */
  saveData(isTelling: boolean): SavedBox {
    const isRead = !isTelling && !this.isShowing() && this.view.visible;
    const line = isRead ? this._memory.line : null;
    const { x, y } = this._typist.letters.view;
    const place = line && this.isRoll ? { place: { x, y } } : {};
    return { line, ...place, ...this._memory.habitsAt(isTelling) };
  }

  loadData({ line, place, colour, leaves }: SavedBox): void {
    if (line) this._tellAgain(line.map(String));
    if (place) this._typist.letters.view.setPosition(place.x, place.y);
    if (colour) this._typist.ink = new OColorVal(colour);
    this._memory.leavesWithLine = leaves === true;
  }

  private _tellAgain(args: readonly string[]): void {
    const line = readLine(args);
    const text = rt.utils.TextAnalysis(line.text);
    this._begin(line, line.speaker, text);
    if (text) this._typist.write(true, true);
    this._typist.stop();
    if (this.isRoll) this._typist.letters.view.stopToGoal();
    this._memory.keep(args, line.speaker, line.nameColor, text);
  }

  // The box

  msgboxFadeIn(): void {
    this.view.setVisible(true);
  }

  msgBoxFadeOut(): void {
    this.view.setVisible(false);
    this._typist.letters.clear();
    this._frame.hideName();
    this._memory.line = null;
  }

  /** Forgets the line, for a stage that is emptied. */
  megboxClear(): void {
    this._speaker.forget();
    this._typist.begin('', 0);
    this._stage = 'over';
    this._memory.leavesWithLine = false;
    this._readingFrames = 0;
    this._frame.hideName();
    this._frame.hideFace();
  }

  isShow(): boolean {
    return this._frame.box.visible;
  }

  /** Pixels that the box takes from the screen. */
  getHeight(): number {
    return this.view.visible ? this._frame.height : 0;
  }

  setLevel(index: number): void {
    this.view.parent = rt.g;
    this.view.setIndex(index);
  }

  dispose(): void {
    this._speaker.back();
    rt.tv.canvas.msgIndex = 0;
    this.view.dispose();
  }
}

/** Kinds of places on an axis; 0 and 2 are the screen's start and end. */
const MIDDLE = 1;
const OWN = 3;

function rollPlace({ kinds, own }: RollEnd, size: Point): Point {
  const { textX, textY } = rt.tv.data.System.MessageBox.Talk;
  return {
    x: alongAxis(kinds[0], own[0], rt.gGameWidth, size.x) - textX,
    y: alongAxis(kinds[1], own[1], rt.gGameHeight, size.y) - textY,
  };
}

/** Where a text begins on one axis; works count on it that a box's own distance to its text is taken off. */
function alongAxis(kind: number, own: number, screen: number, length: number): number {
  const place = [0, screen / 2, screen][kind] ?? own;
  if (kind === OWN || place <= 0) return place;
  return place - (kind === MIDDLE ? length / 2 : length);
}

/** A long press shows how soon it will hurry the story on. */
function showRing(): void {
  if (rt.tv.scene.kind !== 'SGame' || !rt.fastImg || rt.downTime <= RING_DELAY) return;
  host.SAL_resetElement(rt.fastImg, paths.srcLists[rt.fastTime]);
  host.SAL_setPosition(rt.fastImg, rt.onTouchX + RING_X, rt.onTouchY + RING_Y);
  host.SAL_setElementVisible(rt.fastImg, true);
  if (rt.fastTime < FULL_RING) rt.fastTime++;
}
