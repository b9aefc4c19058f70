import type { DButtonIndex, DFileName } from '../data/DRecords';
import { fadeBehind } from '../display/fadeBehind';
import { OBitmap } from '../display/OBitmap';
import { OContainer } from '../display/OContainer';
import { ONButton } from '../display/ONButton';
import { hasFileItem } from '../runtime/files';
import { FPS, rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { type Scene, scenes } from '../runtime/scenes';

/** What a screen may have been opened from; other numbers are the work's own screens. */
export const STANDARD_MENU = 10001;
export const NO_SCREEN = -1;

/**
 * A screen of the player over the story: it takes every touch, fades in and out, and gives way to what the reader
 * expects behind it. Subclasses end their constructors with `gLoadAssets.prepare`, which has `init` build them.
 */
export abstract class SystemScreen extends OContainer implements Scene {
  abstract readonly kind: string;
  waits = false;
  /** It has been taken away: what still arrives for it comes too late. */
  protected _isGone = false;
  private _isCovered = false;

  /** The level is its place on the canvas; it comes in over some frames. */
  constructor(
    level: number,
    private readonly _fadeFrames = 0,
  ) {
    super(rt.gGameWidth, rt.gGameHeight);
    this.parent = rt.g;
    this.setIndex(level);
    this.setSize(rt.gGameWidth, rt.gGameHeight);
    this.setBlockTouch(true);
    this.setAlpha(0);
  }

  abstract init(): void;

  update(): void {}

  // What screens are made of

  /** The pictures behind everything else; what was opened from the title has the title's at the bottom. */
  protected _addGround(picture: DFileName, isFromTitle = false): void {
    if (isFromTitle) this.addChild(new OBitmap(`Graphics/Background/${rt.tv.data.System.Title.titleImagle}`));
    if (!picture.IsNil) this.addChild(new OBitmap(`Graphics/UI/${picture}`));
  }

  /** A button of one of the work's styles; there's none where the style has no picture. */
  protected _addButton(place: DButtonIndex | undefined, onClick: () => void): ONButton | undefined {
    const pictures = picturesOf(place?.index);
    if (!place || !pictures) {
      host.SAL_log(`${this.kind}:img is null`);
      return undefined;
    }
    const button = new ONButton(...pictures);
    button.setTransparencyFiltering(true);
    this.addChild(button);
    button.setPosition(place.x, place.y);
    button.addClick(onClick);
    return button;
  }

  /** A button for each action, as far as the work has pictures for them. */
  protected _addMenu(places: readonly DButtonIndex[], actions: readonly (() => void)[]): ONButton[] {
    return actions.flatMap((action, at) => {
      const button = picturesOf(places[at]?.index) && this._addButton(places[at], action);
      return button ?? [];
    });
  }

  protected _fadeIn(): void {
    this.fadeTo(1, (this._fadeFrames * 1000) / FPS);
  }

  // Its end

  fadeScene(frames = 0, isExit = true): void {
    this.fadeTo(0, (frames * 1000) / FPS, () => {
      if (isExit) this.dispose();
    });
  }

  /** Takes the screen away and leaves it to the caller what follows. */
  release(): void {
    if (this._isGone) return;
    this._isGone = true;
    if (this._isCovered) fadeBehind(this, () => super.dispose());
    else super.dispose();
  }

  /** Closes the screen. */
  override dispose(): void {
    this._giveWay(() => this._behind());
  }

  /** Makes room for another scene, unless one that covers the screen has taken its place already. */
  protected _giveWay(next: () => Scene): void {
    if (this._isGone) return;
    this._isCovered = rt.tv.scene === this;
    this.release();
    if (!this._isCovered) return;
    rt.tv.scene = next();
    if (rt.tv.scene.kind === 'SGame') super.dispose();
  }

  /** Where the screen was opened. */
  protected _behind(): Scene {
    const { CUIFromIndex } = rt.tv;
    if (CUIFromIndex === STANDARD_MENU) return new scenes.SMenu();
    return CUIFromIndex === NO_SCREEN ? new scenes.SGame() : new scenes.SCUI(CUIFromIndex);
  }
}

/**
 * The paths of a style's pictures, at rest and pressed; nothing when it has neither. Where the work lacks the one at rest
 * the other serves for both: nobody could tap a button that can't be seen.
 */
export function picturesOf(style: number | undefined): [normal: string, pressed: string] | undefined {
  const { image1, image2 } = rt.tv.data.System.Buttons[style ?? -1] ?? {};
  const path = (name: DFileName | undefined) => (name && !name.IsNil ? `Graphics/Button/${name}` : '');
  const [normal, pressed] = [path(image1), path(image2)];
  if (!normal && !pressed) return undefined;
  return [normal && !hasFileItem(normal) && hasFileItem(pressed) ? pressed : normal, pressed];
}
