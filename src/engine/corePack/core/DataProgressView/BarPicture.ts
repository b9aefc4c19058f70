import { across } from '../../../root/designPixels';
import { LSprite } from '../../../root/LSprite';
import { WindowStatic } from '../../../root/WindowStatic';
import type { ValueBarRecord } from '../../file/valueBarRecord';
import type { BarLook } from './barLook';
import { ProgressCustomUI } from './ProgressCustomUI';
import { ProgressView } from './ProgressView';

interface Step {
  value: number;
  isQuick: boolean;
}

/** The value bar as it's drawn: the panel, what stands at both ends, and the track, which shows one value after another. */
export class BarPicture extends LSprite {
  private readonly _sides = new ProgressCustomUI();
  private _track = new ProgressView();
  /** The values still to be shown, the first one being on its way. */
  private _steps: Step[] = [];

  /** Calls back whenever a value is on show. */
  constructor(
    bar: ValueBarRecord,
    private readonly _look: BarLook,
    private readonly _onShown: () => void,
  ) {
    super();
    const { width, height, size_grid } = _look.progressBg;
    const { src } = _look.progressView;
    const { BASE_RATIO_SCALE, BASE_UI_WIDTH, PLAY_COMMON_UI } = WindowStatic;
    const panel = new LSprite();
    const stretch = (extraHeight = 0) =>
      panel.sizeGrid(size_grid, width, height + extraHeight / BASE_RATIO_SCALE);
    panel.scale = BASE_RATIO_SCALE;
    panel.setAtlas(PLAY_COMMON_UI, [src.x, src.y, src.w, src.h]);
    panel.x = across((BASE_UI_WIDTH - width) / 2);
    stretch();
    this._sides.init(bar, _look);
    this._track.init(bar, _look, extraHeight => {
      stretch(extraHeight);
      this._sides.reSetProgressHeight(extraHeight);
    });
    for (const part of [panel, this._sides, this._track]) this.addChild(part);
  }

  /** Whether the last value is on show. */
  get isAtRest(): boolean {
    return this._steps.length === 0;
  }

  show(value: number, isQuick: boolean): void {
    this._steps.push({ value, isQuick });
    if (this._steps.length === 1) this._goOn();
  }

  /** A value changes: what belongs to changes is there until the track has come to its end. */
  announce(): void {
    this._sides.showAutoText();
  }

  showTexts(bar: ValueBarRecord): void {
    this._sides.refresh(bar);
    for (const [at, { section_name }] of bar.section_area.section_list.entries()) {
      this._track.refreshSectionName(at, section_name);
    }
  }

  /** The limits have changed: the track begins anew. */
  replaceTrack(bar: ValueBarRecord): void {
    this._steps = [];
    this.removeChild(this._track);
    this._track = new ProgressView();
    this._track.init(bar, this._look);
    this.addChild(this._track);
  }

  override dispose(): void {
    this._steps = [];
    super.dispose();
  }

  /** One value after the other, each to its end. */
  private _goOn(): void {
    const steps = this._steps;
    const [next] = steps;
    if (!next) {
      this._sides.hiddenAutoText();
      return;
    }
    const done = () => {
      if (steps !== this._steps) return;
      this._onShown();
      steps.shift();
      this._goOn();
    };
    this._track.refresh(next.value, done, next.isQuick);
  }
}
