import { GloableData } from '../../runtime/GloableData';
import { rt } from '../../runtime/globals';
import { int } from '../../runtime/int';
import { sceneOf } from '../../runtime/scenes';
import { HOLDS_EVENT, heldBy } from '../notes';
import { getOriginalChoicePos } from '../weblog';
import { EventCommand } from './EventCommand';

const TOP_UP = 'call_pay';
const ADVERT = 'call_ad';
/** The advert that a story asks for, among those of the platform. */
const STORY_ADVERT = 2;
const MINUTE = 60;

/** An author's note. Some notes do something: they hold an event, sell flowers, or ask for an advert. */
export class INotes extends EventCommand {
  /** False while an advert is awaited. */
  isFinish = true;

  init(): boolean {
    const [text = ''] = this.data.Argv;
    if (text.includes(HOLDS_EVENT)) return this._runEvent();
    if (text.includes(TOP_UP) && rt.tv.scene.kind === 'SCUI') return this._topUp();
    if (text.includes(ADVERT)) this._askForAdvert(text);
    return false;
  }

  override finish(): boolean {
    return this.isFinish;
  }

  /** The advert has been watched. */
  skip(): void {
    this.isFinish = true;
  }

  /** It takes the note's place. */
  private _runEvent(): boolean {
    const held = heldBy(this.data);
    return held !== undefined && this.main.MakerEvent(held);
  }

  private _topUp(): boolean {
    if (!GloableData.getInstance().isLoginStatus()) return false;
    sceneOf(rt.tv.scene, 'SCUI')?.createRecharge();
    return true;
  }

  /** "call_ad@@mark@@question@@thanks@@minutes until the next one, less than 0 for once@@place of the wait@@key" */
  private _askForAdvert(text: string): void {
    const { adInfo, scene } = rt.tv;
    const [, mark = '', question, thanks = '', pause, waitY, name] = text.split('@@');
    const returnTo = scene.kind === 'SGame' ? getOriginalChoicePos(this.main) : -1;
    const minutes = int(pause);
    const isOnce = minutes < 0;
    const key = isOnce ? `once${name}` : name;
    if (name !== undefined && isOnce && adInfo.checkManualAuthority(key)) return;
    this.isFinish = false;
    const elapsed = name === undefined || isOnce ? -1 : adInfo.getCountDownTime(key);
    const left = minutes * MINUTE - elapsed;
    if (elapsed >= 0 && left > 0) {
      if (!adInfo.isCDShowing()) adInfo.showCountDown(left, int(waitY) || 0);
      adInfo.leaveNote(this.main, returnTo);
      return;
    }
    const parameter = [STORY_ADVERT, returnTo, ...(name === undefined ? [] : [key])].join();
    if (question) adInfo.showADConfirm(question, parameter, thanks, mark, this.main);
    else adInfo.openAD(parameter, thanks, mark, this.main);
  }
}
