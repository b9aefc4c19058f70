import { Configuration } from '../../runtime/Config';
import { GloableData } from '../../runtime/GloableData';
import { rt } from '../../runtime/globals';
import type { CMessage } from '../../stage/CMessage';
import { boxOfLine } from '../../stage/messageLine';
import { playVoiceOf } from '../storyVoices';
import { tellPage } from '../tellPage';
import { EventCommand } from './EventCommand';

const PLAYS_ONCE = 0;
const PLAYS_ON = 1;

/** A line of somebody, or of nobody. */
export class IText extends EventCommand {
  /** Frames that the line stays for a reader in a hurry. */
  private _stay = Configuration.speedUpDelay;
  private _box: CMessage | undefined;
  private _isSpeaking = true;

  init(): void {
    const { Argv } = this.data;
    const { canvas, system, storyList } = rt.tv;
    storyList.speak(this.main);
    playVoiceOf(Argv, this.main.storyId);
    const index = boxOfLine(Argv);
    this._box = canvas.message[index];
    this._box.expectLine();
    system.replay.expectMessage(storyList.hasTurn(this.main));
    system.rwFile.autoSave(this.data);
    canvas.msgIndex = index;
    this._box.Talk(Argv);
    this._moveSpeaker(PLAYS_ON);
  }

  /** Animations that move with the speaker: his mouth, for one. */
  private _moveSpeaker(type: number): void {
    const name = rt.utils.madeString(this.data.Argv[0]);
    const { GamePictrue, MAX_LAYER } = rt.tv.canvas;
    for (const layer of GamePictrue.slice(0, MAX_LAYER)) {
      if (layer?.kind !== 'CAnimation') continue;
      layer.setAnimationType(name, type);
      if (type === PLAYS_ON) layer.runFollowNameAnimation(name);
    }
  }

  update(): void {
    this._stay--;
    if (!this._isSpeaking || this._box?.isTalking()) return;
    this._isSpeaking = false;
    this._moveSpeaker(PLAYS_ONCE);
  }

  override finish(): boolean {
    const box = this._box;
    if (!box) return true;
    const isHurrying = rt.tv.canvas.isSpeedRead() && Configuration.speedUpDelay !== 0;
    if (isHurrying) {
      if (this._stay > 0 || box.isTalking()) return false;
      box.TerminateMessage();
    } else if (box.isShowing()) return false;
    if (GloableData.getInstance().wmodPlayUrl) rt.oaudio.stopVoice();
    tellPage(this.data.Argv[2]);
    return true;
  }
}
