import { FPS, rt } from '../runtime/globals';
import { get16Color } from '../runtime/helpers';
import { type HostColor, type HostElement, host } from '../runtime/host';

const DEPTH = 11001;
const FONT_SIZE = 25;
const OUTLINE = { style: 1, width: 2 };
/** Where it begins, whatever the height of the game. */
const START_Y = 324;
/** Milliseconds of its way in, and of its way out. */
const MOVE_MS = 300;
const LEAVES_AFTER = 1.5 * FPS;
const GONE_AFTER = 1.8 * FPS;

/** A short notice over everything else. What is asked for while one is on show is dropped. */
export class CHintMessage {
  message: HostElement | null = null;
  canOpen = true;
  /** It stays until somebody takes it away. */
  isStatic = false;
  private _frames = 0;
  private _x = 0;

  setHint(text = '', color?: string, isStatic = false): void {
    if (!this.canOpen) return;
    this.canOpen = false;
    this.isStatic = isStatic;
    this._frames = 0;
    const message = host.SALText(text);
    this.message = message;
    host.SAL_setTextFontSize(message, FONT_SIZE);
    // Before the work's look has been read, the host's own colour stays.
    const ink = color ? get16Color(color) : rt.tv?.data?.System.FontUiColor;
    if (ink) host.SAL_setTextColor(message, ink);
    host.SAL_setTextStyle(message, { ...OUTLINE, color: opposite(ink) });
    host.SAL_setElementIndex(rt.g, message, DEPTH);
    const [width] = host.SAL_getTextSize(message);
    this._x = (rt.gGameWidth - width) / 2;
    host.SAL_setPosition(message, this._x, START_Y);
    host.SAL_setElementOpacity(message, 0);
    this._move(1, rt.gGameHeight / 2);
  }

  update(): void {
    if (this.isStatic) return;
    this._frames++;
    if (this._frames === LEAVES_AFTER) this.fadeOut();
    if (this._frames === GONE_AFTER) this.dispose();
  }

  fadeOut(): void {
    this._move(0, (rt.gGameHeight * 2) / 5);
  }

  private _move(opacity: number, targetY: number): void {
    const move = { type: 'moveTo', targetX: this._x, targetY, duration: MOVE_MS };
    host.SAL_runAction(this.message, host.SALAction({ type: 'fadeTo', opacity, duration: MOVE_MS }));
    host.SAL_runAction(this.message, host.SALAction(move));
  }

  dispose(): void {
    host.SAL_destroyElement(this.message);
    this.message = null;
    this.canOpen = true;
  }
}

/** Sets the text off from every picture. */
function opposite(ink: HostColor | undefined): HostColor {
  const isDark = ink !== undefined && ink.red + ink.green + ink.blue < 3 * 128;
  const grey = isDark ? 255 : 0;
  return host.SALColor(grey, grey, grey, 255);
}
