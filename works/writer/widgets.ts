import { EventCode } from '../../codec/EventCode';
import type { CommandRecord } from '../../src/engine/corePack/createScript/chapterScript';
import type { Picture } from './Material';
import { needColour } from './needColour';
import type { Showcase } from './Scene';
import { followed, sceneEvent } from './sceneScript';
import type { Part } from './script';
import type { ListValue, NumberValue, Place } from './values';

type Attributes = Record<string, string | number | undefined>;

/** Pixels of the scene, which is 1100 wide and 2200 high; a widget without a place stands in the upper left corner. */
export interface WidgetSettings {
  x?: number;
  y?: number;
  w?: number;
  h?: number;
  /** 0 to 1. */
  opacity?: number;
  /** 1 for its own size. */
  zoom?: number;
  isHidden?: boolean;
  /** "#rrggbb" behind it. */
  color?: string;
  /** What a tap on it does. */
  tapped?: Part;
  /**
   * Fingers can drag it; tap it by letting go over it what they drag; or tap it by wiping over it. What is dragged goes
   * back by itself, unless that tap moves it.
   */
  gesture?: 'drag' | 'drop' | 'wipe';
  /** Lets taps through to what lies below. */
  isPassedThrough?: boolean;
}

/** A point of a widget, in fractions of its width and height. */
interface Point {
  x: number;
  y: number;
}

const MIDDLE: Point = { x: 0.5, y: 0.5 };

export interface ZoomSettings {
  from?: number;
  about?: Point;
}

type SceneCode = Parameters<typeof sceneEvent>[0];

const OPAQUE = 255;
const PERCENT = 100;

/** A widget of a scene. Scripts change and move it by the name that its scene gives it. */
export class Widget {
  /** Given when its scene is written out. */
  alias = '';
  /** What a tap on it does. */
  readonly taps: Part[];

  constructor(
    readonly tag: string,
    readonly settings: WidgetSettings,
    private readonly _own: Attributes,
    readonly children: readonly Widget[] = [],
    private readonly _showcase?: Showcase,
  ) {
    if (settings.color) needColour(settings.color);
    this.taps = [settings.tapped ?? []].flat();
  }

  /** Like `tapped` of its settings, for what names the widget itself. */
  whenTapped(...parts: Part[]): this {
    this.taps.push(...parts);
    return this;
  }

  /** What taps on it and on all within it do. */
  get allTaps(): Part[] {
    return [...this.taps, ...this.children.flatMap(({ allTaps }) => allTaps)];
  }

  /** What a tap runs. Taps in a showcase are taps on its widgets. */
  tapAttributes(eventsName: string | undefined): Attributes {
    if (!this._showcase || !eventsName) return { clickEvents: eventsName };
    const events = this._showcase.faces.map(id => [id, eventsName]);
    return { bindEvents: JSON.stringify(Object.fromEntries(events)) };
  }

  /** In the layout's own words. */
  get attributes(): Attributes {
    const { opacity = 1, zoom = 1, isHidden, color, isPassedThrough, gesture, x, y, w, h } = this.settings;
    return {
      ...this._own,
      x,
      y,
      w,
      h,
      alpha: Math.round(opacity * OPAQUE),
      zoom: zoom * PERCENT,
      visible: isHidden ? 'false' : undefined,
      backgroundColor: color,
      gesture,
      interceptEvent: isPassedThrough ? 0 : undefined,
    };
  }

  get allAttributes(): Attributes[] {
    return [this.attributes, ...this.children.flatMap(({ allAttributes }) => allAttributes)];
  }

  // What scripts do with it. Times are milliseconds. Movements start fast and end softly; nothing waits for them.

  moveTo = (place: { x?: number; y?: number }, time = 300): CommandRecord =>
    this._movement(EventCode.MOVE, 'move', { isTargetXY: true, targetX: place.x, targetY: place.y, time });
  moveBy = (way: { x?: number; y?: number }, time = 300): CommandRecord =>
    this._movement(EventCode.MOVE, 'move', { isTargetXY: false, moveDiffX: way.x, moveDiffY: way.y, time });
  fadeTo = (opacity: number, time = 300): CommandRecord =>
    this._movement(EventCode.ALPHA_ANI, 'alpha_ani', { targetAlpha: opacity, time });
  /** Grows or shrinks, from its present size unless told otherwise, about its middle or another point of it. */
  zoomTo = (scale: number, time = 300, { from, about = MIDDLE }: ZoomSettings = {}): CommandRecord =>
    this._movement(EventCode.ZOOM_ANI, 'zoom_ani', {
      centerPoint: about,
      startZoom: from === undefined ? undefined : String(from),
      targetZoom: String(scale),
      time,
    });
  /** Pictures only; degrees, about their middle. */
  turnTo = (angle: number, time = 300, from = 0): CommandRecord =>
    this._movement(EventCode.ROTATE_ANI, 'rotate_ani', {
      centerPoint: MIDDLE,
      startAngle: from,
      targetAngle: angle,
      time,
    });

  show = () => this.change('visible', 'true');
  hide = () => this.change('visible', 'false');
  write = (text: string) => this.change('text', followed(text));
  showPicture = (picture: Picture) => this.change('src', picture.key);
  change = (attributeName: string, attributeValue: string | number): CommandRecord =>
    this._event(EventCode.MODIFY_ATTRIBUTE, 'modify_attribute', { attributeName, attributeValue });

  private _movement(code: SceneCode, name: string, argv: object): CommandRecord {
    return this._event(code, name, { ...argv, isSoft: true });
  }

  private _event(code: SceneCode, name: string, argv: object): CommandRecord {
    const event = sceneEvent(code, name, { ...argv });
    // The name is known only when the scene is written out.
    Object.defineProperty(event.argv, 'alias', { enumerable: true, get: () => this.alias });
    return event;
  }
}

export const picture = (material: Picture, settings: WidgetSettings = {}) =>
  new Widget('ImgView', settings, { src: material.key });

export interface LabelSettings extends WidgetSettings {
  size?: number;
  /** "#rrggbb". */
  ink?: string;
  align?: 'left' | 'center' | 'right';
  /** Multiple of the size. */
  lineHeight?: number;
}

const ALIGNMENTS = ['left', 'center', 'right'];

const lettering = ({ size = 44, ink = '#ffffff', align = 'left' }: LabelSettings) => ({
  fontSize: size,
  fontColor: needColour(ink),
  alignHorizontal: ALIGNMENTS.indexOf(align),
});

/** A text. Values in it are followed: `label(`${coins} coins`)`. */
export function label(text: string, { size, ink, align, lineHeight = 1.4, ...settings }: LabelSettings = {}) {
  const look = lettering({ size, ink, align });
  return new Widget('TextView', settings, {
    text: followed(text),
    ...look,
    // The lines among themselves, too
    alignment: align,
    lineHeight: Math.round(lineHeight * PERCENT),
  });
}

export interface ButtonSettings extends LabelSettings {
  picture: Picture;
}

export function button(
  text: string,
  { picture: face, size, ink, align = 'center', ...settings }: ButtonSettings,
): Widget {
  const look = lettering({ size, ink, align });
  return new Widget('Button', settings, { text: followed(text), ...look, alignVertical: 1, src: face.key });
}

export const group = (settings: WidgetSettings, ...children: Widget[]) =>
  new Widget('Container', settings, {}, children);

export interface BarSettings extends WidgetSettings {
  of: number;
  fill: string;
  track: string;
  w: number;
  h: number;
}

/** How much there is of something, filled from the left. */
export const bar = (value: NumberValue, { of, fill, track, ...settings }: BarSettings) =>
  new Widget('ProgressBar', settings, {
    width: settings.w,
    height: settings.h,
    sourceType: 1,
    direction: 0,
    progress_padding: 0,
    max: of,
    current: `{{${value.path}}}`,
    background: needColour(track),
    progress: needColour(fill),
  });

export interface ListSettings extends WidgetSettings {
  w: number;
  h: number;
  columns?: number;
  /** Between rows, and between columns. */
  gap?: number;
  isSideways?: boolean;
  /** Takes the place, from 1, of the row that was tapped. */
  picked?: NumberValue;
  mark?: Picture;
}

/**
 * Shows each element of a list in a showcase of its own. It's scrolled within its height, but cuts nothing off: widgets
 * that come after it have to cover its other rows, and stop their taps with one of their own.
 */
export const list = (elements: ListValue, row: Showcase, settings: ListSettings): Widget => {
  const { columns = 1, gap = 0, isSideways, picked, mark, ...common } = settings;
  const attributes = {
    data: JSON.stringify([elements.path]),
    orientation: isSideways ? 'horizontal' : 'vertical',
    gridNum: columns,
    rowSpace: gap,
    columnSpace: gap,
    childItem: row.name,
    bindSelectKey: picked?.path,
    bindSelectType: picked && 1,
    selectPic: mark?.key,
  };
  return new Widget('ListView', common, attributes, [], row);
};

/** Places a showcase; its inputs are these values. */
export function place(showcase: Showcase, inputs: Place[], settings: WidgetSettings = {}): Widget {
  const data = JSON.stringify(inputs.map(({ path }) => path));
  const attributes = { type: 'ShopWin', typeId: showcase.name, data };
  return new Widget('Include', settings, attributes, [], showcase);
}
