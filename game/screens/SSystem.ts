import type { DButtonIndex } from '../data/DRecords';
import { thumbPixels } from '../display/dialogPixels';
import type { ONButton } from '../display/ONButton';
import { OScrollBar } from '../display/OScrollBar';
import { GloableData } from '../runtime/GloableData';
import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import { type HostTouch, host } from '../runtime/host';
import { type Scene, scenes } from '../runtime/scenes';
import { SpeedChoice } from './SpeedChoice';
import { NO_SCREEN, picturesOf, SystemScreen } from './SystemScreen';

const LEVEL = 6000;
const LOUDEST = 100;

interface Volume {
  bar: OScrollBar;
  apply: (value: number) => void;
}

/** Two buttons of which one is chosen: it stays pressed. */
interface Pair {
  on: [button: ONButton | undefined, style: number];
  off: [button: ONButton | undefined, style: number];
}

/** The reader's settings: volumes, automatic play and full screen. The last two hold as long as the player runs. */
export class SSystem extends SystemScreen {
  readonly kind = 'SSystem';
  private readonly _volumes: Volume[] = [];
  private _auto: Pair | undefined;
  private _full: Pair | undefined;

  constructor(
    private readonly _isFromTitle: boolean,
    fps = 0,
  ) {
    super(LEVEL, fps);
    this.addEvent('touchDown', touch => this._press(touch));
    this.addEvent('touchMove', touch => this._drag(touch));
    this.addEvent('touchUp', () => this._letGo());
    this.addEvent('touchCancel', () => this._letGo());
    rt.gLoadAssets?.prepare(this, 'SSystem');
  }

  init(): void {
    const look = rt.tv.data.System.Setting;
    const { system } = rt.tv;
    this._addGround(look.backimage, this._isFromTitle);
    if (!GloableData.getInstance().isMobile()) system.recorder = host.SAL_getScreenState();
    this._addButton(look.closeButton, () => this.dispose());
    this._addButton(look.TitleButton, () => this.cmdTitle());
    if (look.SHowAuto) {
      this._auto = this._addPair(look.AutoOn, look.AutoOff, isOn => this.switchAutoPlay(isOn));
      choose(this._auto, system.autoRun);
    }
    if (look.ShowFull) {
      this._full = this._addPair(look.fullButton, look.winButton, isOn => this.switchFullAndWin(isOn));
      choose(this._full, system.recorder);
    }
    this._addVolumes();
    if (globalThis.keepTextSpeed) this.addChild(new SpeedChoice());
    this._fadeIn();
  }

  // Choices

  private _addPair(on: DButtonIndex, off: DButtonIndex, onChoice: (isOn: boolean) => void): Pair {
    return {
      on: [this._addButton(on, () => onChoice(true)), on.index],
      off: [this._addButton(off, () => onChoice(false)), off.index],
    };
  }

  switchAutoPlay(isOn: boolean): void {
    rt.tv.system.autoRun = isOn;
    choose(this._auto, isOn);
  }

  switchFullAndWin(isFull: boolean): void {
    choose(this._full, isFull);
    if (rt.tv.system.recorder === isFull) return;
    rt.tv.system.recorder = isFull;
    host.SAL_exitOrFullScreen(isFull);
  }

  // Volumes

  private _addVolumes(): void {
    const { Setting: look } = rt.tv.data.System;
    const { oaudio } = rt;
    const setMusic = (value: number) => {
      oaudio.setBgmVolumeGame(value);
      oaudio.setBGSVolumeGame(value);
    };
    if (look.ShowBGM) this._addVolume(look.BgmX, look.BgmY, oaudio.bgmV, setMusic);
    if (look.ShowSE) this._addVolume(look.SeX, look.SeY, oaudio.seV, value => oaudio.setSeVolumeGame(value));
    if (look.ShowVoice) {
      this._addVolume(look.VoiceX, look.VoiceY, oaudio.voiceV, value => oaudio.setVoiceVolumeGame(value));
    }
  }

  private _addVolume(x: number, y: number, value: number, apply: Volume['apply']): void {
    const { barNone, barMove } = rt.tv.data.System.Setting;
    const bar = new OScrollBar(`Graphics/UI/${barNone}`, `Graphics/UI/${barMove}`, value, LOUDEST, true);
    this.addChild(bar);
    bar.setPosition(x, y);
    this._volumes.push({ bar, apply });
  }

  /** Bars may be thinner than a finger: it takes the nearest one that it touches. */
  private _press(touch: HostTouch): void {
    const reach = thumbPixels() / 2;
    const distances = this._volumes.map(({ bar: { x, y, width, height } }) => {
      const isBeside = touch.x < x - reach || touch.x > x + width + reach;
      return isBeside ? Number.POSITIVE_INFINITY : Math.abs(touch.y - y - height / 2);
    });
    const nearest = Math.min(...distances);
    const taken = this._volumes[distances.indexOf(nearest)];
    if (taken && nearest <= Math.max(reach, taken.bar.height / 2)) taken.bar.hold();
    this._drag(touch);
  }

  /** Only the bar that the finger has taken follows it. */
  private _drag({ x }: HostTouch): void {
    for (const { bar, apply } of this._volumes) {
      if (bar.updateValue(Math.trunc(((x - bar.x) * LOUDEST) / bar.width))) apply(bar.value);
    }
  }

  private _letGo(): void {
    for (const { bar } of this._volumes) bar.resetTouch();
    rt.oaudio.keepSettings();
  }

  override update(): void {
    for (const { bar } of this._volumes) bar.update();
  }

  // Its end

  cmdTitle(): void {
    if (this._isGone) return;
    rt.tv.CUIFromIndex = NO_SCREEN;
    this.release();
    higher.backToMainMenu();
  }

  protected override _behind(): Scene {
    return this._isFromTitle ? new scenes.STitle(false) : super._behind();
  }
}

function choose(pair: Pair | undefined, isOn: boolean): void {
  if (!pair) return;
  const [[chosen, style], [other, otherStyle]] = isOn ? [pair.on, pair.off] : [pair.off, pair.on];
  const [, pressed] = picturesOf(style) ?? [];
  if (pressed) chosen?.setInfo(pressed, pressed, '');
  const [normal = '', otherPressed = ''] = picturesOf(otherStyle) ?? [];
  other?.setInfo(normal || otherPressed, otherPressed, '');
}
