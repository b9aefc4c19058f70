import { actAnew } from '../../../root/actAnew';
import { LSprite } from '../../../root/LSprite';
import { SALInterface } from '../../../sal/SALInterface';
import type { ChangeForeground } from '../cmdEvent/ChangeForeground';
import { ShowShakeTargetEnum } from '../cmdEvent/ShowShakeTargetEnum';
import { coverScale } from './coverScale';
import { HalfCoreStatic } from './HalfCoreStatic';
import { SceneLayer } from './SceneLayer';

/** How long a picture takes to come that no command has brought, in milliseconds. */
const USUAL_FADE = 1000;

const SHOWN = 1;

/** A picture in front of the roles, such as rain or a window frame. Touches go through it. */
export class ForeGroundView extends SceneLayer {
  protected readonly _part = ShowShakeTargetEnum.FOREGROUND;
  private readonly _bg = new LSprite();
  private _event: ChangeForeground | null = null;
  /** The picture fades away, to be cleared at the end. */
  private _isLeaving = false;

  constructor() {
    super();
    const { _bg } = this;
    this.mouseThrough = true;
    _bg.mouseThrough = true;
    _bg.setAnchor(0.5, 0.5);
    _bg.x = 0.5;
    _bg.y = 0.5;
    this.addChild(_bg);
    _bg.addEventListener(LSprite.LOAD_COMPLETE, this.loadSPComplete, this);
    _bg.addEventListener(LSprite.LOAD_ERROR, this.loadSPComplete, this);
  }

  /** The picture is there, has failed or was cleared. */
  loadSPComplete(): void {
    const { _bg, _event } = this;
    _bg.scale = coverScale(HalfCoreStatic, _bg.width, _bg.height);
    if (_event?.status === SHOWN) {
      this._fadeIn(_event.animationTime, _event);
      return;
    }
    // It was late, and the story has taken it away meanwhile.
    if (this._isLeaving) return;
    // Put there by a save, not by the last command.
    if (_bg.src && _bg.src !== _event?.fgSrc) this._fadeIn(this.getTime());
    if (_event) _event.finish = true;
  }

  /** Changes the foreground, and finishes the command at the end of its fade. */
  change_bg(command: ChangeForeground): void {
    this._event = command;
    const { fgSrc } = command;
    if (!fgSrc) this._fadeOut(command);
    else if (fgSrc === this._bg.src && !this._isLeaving) command.finish = true;
    else {
      this._bg.alpha = 0;
      // Hosts keep the former picture until the next one is there, and may still have to answer for it.
      SALInterface.SAL_resetElement(this._bg.sprite, '');
      this.setBg(fgSrc);
    }
  }

  checkChange(command: ChangeForeground): boolean {
    return this.getBgSrc() !== command.fgSrc;
  }

  /** Shows a picture; without a command it takes the usual time to fade in. */
  setBg(src: string): void {
    this._isLeaving = false;
    this._bg.src = src;
  }

  getBgSrc(): string {
    return this._bg.src ?? '';
  }

  /** The node of the last command; none before the first one. */
  get curEvtSid(): string | undefined {
    return this._event?.sid;
  }

  /** Undoes what image commands did. */
  resetFg(): void {
    this.resetLayer();
  }

  /** How long a picture fades in that no command has brought, in milliseconds. */
  getTime(): number {
    return this.paced(USUAL_FADE);
  }

  protected get _picture(): LSprite {
    return this._bg;
  }

  private _fadeIn(time: number, command?: ChangeForeground): void {
    const { _bg } = this;
    _bg.alpha = 0;
    const finish = () => {
      if (command) command.finish = true;
    };
    actAnew(_bg, end => _bg.fadeTo(1, time, end), finish);
  }

  private _fadeOut(command: ChangeForeground): void {
    const { _bg } = this;
    this._isLeaving = true;
    const clear = () => {
      // The story may have gone on meanwhile, and brought the next picture.
      if (this._isLeaving && this._event === command) this.setBg('');
      else command.finish = true;
    };
    actAnew(_bg, end => _bg.fadeTo(0, command.animationTime, end), clear);
  }
}
