import type { DFloatButtonData, DFloatButtonElementData } from '../data/DFloatButtonData';
import { OContainer } from '../display/OContainer';
import { IMain } from '../interpreter/IMain';
import { fileListFato } from '../runtime/files';
import { rt } from '../runtime/globals';
import { barControl, type Control, numberControl, pictureControl, textControl } from './cuiControls';

/** Above the message boxes, below all screens. */
const LEVEL = 5000;
/** Pixels of the work, however large it is: authors lay out their controls by it. */
const NUMBER_SIZE = 20;

/** Kinds of controls. */
const PICTURE = 0;
const TEXT = 1;
const NUMBER = 2;
const BAR = 3;

/** The controls that float over the story, in groups: a tap on one runs the events of its group. */
export class SFloatButton extends OContainer {
  /** 0 or 1 for each group; saves keep them. */
  isVisibilArray: number[] = [];
  /** Something is on show. Else values aren't followed, and events that a tap has begun rest. */
  isFBOnOff = false;
  /** Runs the events of the group that was tapped last. */
  buttonInter: IMain | null = null;
  private _groups: Control[][] = [];

  constructor() {
    super();
    this.init();
  }

  /** All groups are there at once, and hidden. */
  init(): void {
    this.parent = rt.g;
    this.setIndex(LEVEL);
    const groups = rt.tv.data.DFloatButton;
    this._groups = groups.map(group => group.DFloatItem.map(item => this.loadControls(group, item)));
    this.isVisibilArray = groups.map(() => 0);
  }

  loadControls(group: DFloatButtonData, item: DFloatButtonElementData): Control {
    const control = controlFor(item);
    const { view } = control;
    view.setPosition(group.x + item.x, group.y + item.y);
    if (item.type === PICTURE) {
      view.setTransparencyFiltering(true);
      view.setBlockTouch(true);
    }
    if (item.type !== BAR && group.event.length) view.addEvent('click', () => this.cmdButton(group));
    view.setVisible(false);
    this.addChild(view);
    return control;
  }

  /** Shows or hides all groups. */
  override setVisible(show: boolean): void {
    for (const group of this._groups.keys()) this._showGroup(group, show);
    this.isFBOnOff = show;
  }

  showButtonByIndex(group: number, show: boolean): void {
    this._showGroup(group, show);
    this.isFBOnOff = show || this.isVisibilArray.includes(1);
  }

  private _showGroup(group: number, show: boolean): void {
    const controls = this._groups[group];
    if (!controls) return;
    for (const { view } of controls) view.setVisible(show);
    this.isVisibilArray[group] = show ? 1 : 0;
  }

  /** One frame, whatever the scene: what it has changed is shown in the same frame. */
  update(): void {
    // What the story waits for goes on, whoever has hidden the control.
    const isAwaited = rt.tv.storyList.hasTurn(this.buttonInter);
    if (!this.isFBOnOff && !isAwaited) return;
    for (const group of this._groups) for (const control of group) control.refresh();
    if (rt.isLeaving && !isAwaited) return;
    if (this.buttonInter?.isFinish()) this.buttonInter = null;
    this.buttonInter?.update();
  }

  /** Takes the place of events that still run, unless they lead elsewhere. */
  cmdButton({ event }: Pick<DFloatButtonData, 'event'>): void {
    if (rt.tv.storyList.isLed) return;
    const { SEClick } = rt.tv.data.System;
    rt.oaudio.playButtonSE(fileListFato(`audio/se/${SEClick.FileName}`), SEClick.Volume);
    this.buttonInter?.end();
    this.buttonInter = new IMain();
    this.buttonInter.loadEvent(event);
    this.buttonInter.update();
  }

  /** The story begins elsewhere: nothing is on show, and what a tap has begun has no place there. */
  clear(): void {
    this.setVisible(false);
    this.buttonInter?.end();
    this.buttonInter = null;
  }

  override dispose(): void {
    this.clear();
    this._groups = [];
    super.dispose();
  }
}

function controlFor(item: DFloatButtonElementData): Control {
  const { vars, string } = rt.tv.system;
  const { type, image, isUserString, indexOfStr, stringIndex, varIndex, color } = item;
  const value = () => vars.getVar(varIndex);
  if (type === TEXT) return textControl(() => string.getVar(stringIndex), color);
  if (type === NUMBER) return numberControl(value, color, NUMBER_SIZE);
  if (type === BAR) return barControl(image, item.imageForBar, value, () => vars.getVar(stringIndex));
  return pictureControl(() => (isUserString ? string.getVar(indexOfStr) : image));
}
