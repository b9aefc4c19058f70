import { dialogPixels as px } from '../display/dialogPixels';
import { FPS, rt } from '../runtime/globals';
import { inkOf } from '../runtime/helpers';
import { type HostElement, host, type MaybeElement } from '../runtime/host';
import type { OColorVal } from '../runtime/OColorVal';

const DEPTH = 11001;
const FONT_SIZE = 25;
/** Where it begins, whatever the height of the game. */
const START_Y = 324;
/** Milliseconds of its way in, and of its way out. */
const MOVE_MS = 300;
const WAY_OUT = (MOVE_MS * FPS) / 1000;
const SHORTEST = 1.5 * FPS;
/** Frames for each character of a longer one. */
const READING = FPS / 5;

/** The ground sets the text off from every picture. */
const ROUNDED = 4;
const EDGE = { x: 26, y: 12, radius: 14 };
const DARK = [12, 16, 30, 215] as const;
const PALE = [255, 250, 240, 235] as const;

/** A short notice over everything else. What is asked for while one is on show is dropped. */
export class CHintMessage {
  message: HostElement | null = null;
  canOpen = true;
  /** It stays until somebody takes it away. */
  isStatic = false;
  private _ground: MaybeElement;
  /** Until it leaves. */
  private _frames = 0;
  private _x = 0;

  setHint(text = '', color?: string, isStatic = false): void {
    if (!this.canOpen) return;
    this.canOpen = false;
    this.isStatic = isStatic;
    this._frames = Math.max(SHORTEST, text.length * READING);
    const message = host.SALText(text);
    this.message = message;
    host.SAL_setTextFontSize(message, px(FONT_SIZE));
    // Before the work's look has been read, the host's own colour stays.
    const ink = color ? inkOf(color) : rt.tv?.data?.System.uiInk;
    if (ink) host.SAL_setTextColor(message, ink.getColor());
    const [width, height] = host.SAL_getTextSize(message);
    this._x = (rt.gGameWidth - width) / 2;
    const [x, y, radius] = [EDGE.x, EDGE.y, EDGE.radius].map(px);
    const box = [-x, -y, width + 2 * x, height + 2 * y, radius];
    const [red, green, blue, alpha] = isDark(ink) ? PALE : DARK;
    this._ground = text ? host.SALGraphic(ROUNDED, box, host.SALColor(red, green, blue, alpha)) : null;
    for (const part of this._parts) {
      host.SAL_setElementIndex(rt.g, part, DEPTH);
      host.SAL_setPosition(part, this._x, START_Y);
      host.SAL_setElementOpacity(part, 0);
    }
    this._move(1, rt.gGameHeight / 2);
  }

  private get _parts(): MaybeElement[] {
    return [this._ground, this.message];
  }

  update(): void {
    if (this.isStatic) return;
    this._frames--;
    if (this._frames === 0) this.fadeOut();
    if (this._frames === -WAY_OUT) this.dispose();
  }

  fadeOut(): void {
    this._move(0, (rt.gGameHeight * 2) / 5);
  }

  private _move(opacity: number, targetY: number): void {
    const move = { type: 'moveTo', targetX: this._x, targetY, duration: MOVE_MS };
    for (const part of this._parts) {
      host.SAL_runAction(part, host.SALAction({ type: 'fadeTo', opacity, duration: MOVE_MS }));
      host.SAL_runAction(part, host.SALAction(move));
    }
  }

  dispose(): void {
    for (const part of this._parts) host.SAL_destroyElement(part);
    this._ground = this.message = null;
    this.canOpen = true;
  }
}

const isDark = (ink: OColorVal | undefined) => ink !== undefined && ink.R + ink.G + ink.B < 3 * 128;
