import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { openWidgetStage, type WidgetStage } from '../../../tests/kit/scenes/widgetStage';
import { Container } from './Container';
import type { UIBaseView } from './UIBaseView';

let opened: WidgetStage;

beforeEach(async () => {
  opened = await openWidgetStage({ width: 500, height: 500 });
});
afterEach(() => opened.stage.close());

/** A widget that code has made: it has no scripts. */
function made(attributes = {}): Container {
  const widget = new Container();
  opened.root.addChild(widget);
  widget.setAttributes(attributes);
  return widget;
}

const read = (widget: UIBaseView, keys: string[]) => keys.map(key => widget.getProperty(key));

describe('attributes', () => {
  it.each([
    [
      { alpha: '255', zoom: '150', scaleX: '2' },
      { alpha: 1, zoom: 1.5, scaleX: 2, scaleY: 1.5 },
    ],
    [{ alpha: 0.5 }, { alpha: 0.5 }],
    [{ alpha: 128 }, { alpha: 128 / 255 }],
    [
      { x: 'undefined', y: '7', w: '20', h: 30 },
      { x: 0, y: 7, w: 20, h: 30 },
    ],
    [
      { interceptEvent: '0', alias: 'door', id: '3' },
      { interceptEvent: 0, alias: 'door', id: 3 },
    ],
  ])('reads %o', (attributes, properties) => {
    expect(read(made(attributes), Object.keys(properties))).toEqual(Object.values(properties));
  });

  it('keeps what no widget knows, and leaves alone what can only be read', () => {
    class Choice extends Container {
      get select(): boolean {
        return false;
      }
    }
    const widget = new Choice();
    widget.setAttr('onclick', 'open');
    widget.setAttr('select', true);
    expect(read(widget, ['onclick', 'select'])).toEqual(['open', false]);
  });

  it('puts variables in once, or follows them', () => {
    const { scene } = opened;
    scene.setValueToDataManager('name', 'Mara');
    const widget = made();
    const changes: unknown[] = [];
    widget.addEventListener('changeData', change => changes.push(change));
    widget.setAttr('background', 'to #i{name}');
    widget.setAttr('hint', 'for {{name}}');
    widget.setAttr('clickEvents', '{{name}}');
    scene.setValueToDataManager('name', 'Ole');
    expect(read(widget, ['background', 'hint', 'clickEvents'])).toEqual(['to Mara', 'for Ole', '{{name}}']);
    expect(changes).toEqual([
      ['background', 'to Mara'],
      ['hint', 'for Mara'],
      ['clickEvents', '{{name}}'],
      ['hint', 'for Ole'],
    ]);
  });
});

describe('constraints', () => {
  it.each([
    [{ right: 10 }, 0, 390],
    [{ right: 10 }, 0.5, 440],
    [{ left: 10 }, 0.5, 10],
    [{ left: 10, right: 10 }, 0, 390],
    [{ left: 10, right: 10, horizontal: 5 }, 0, 205],
  ])('places %o with anchor %d at %d', async (constraints, anchor, place) => {
    const widget = made({ w: 100, h: 100 });
    widget.setAnchor(anchor, anchor);
    const down = { left: 'top', right: 'bottom', horizontal: 'vertical' };
    for (const [key, value] of Object.entries(constraints)) {
      widget.setProperty(key, value);
      widget.setProperty(down[key as keyof typeof down], value);
    }
    expect(widget.x).toBe(0);
    await opened.stage.frames();
    expect([widget.x, widget.y]).toEqual([place, place]);
    for (const key of [...Object.keys(down), ...Object.values(down)]) widget.setProperty(key, undefined);
    widget.x = 3;
    await opened.stage.frames();
    expect(widget.x).toBe(3);
  });
});

it('a zoomed parent has room for its children in its own pixels', async () => {
  const parent = made({ w: 200, h: 200, zoom: 50 });
  const child = new Container();
  child.setWH(50, 50);
  child.right = 0;
  child.vertical = 0;
  parent.addChild(child);
  await opened.stage.frames();
  expect([child.x, child.y]).toEqual([150, 75]);
});

describe('in a scene', () => {
  it('takes its children in with it, and is complete after them', () => {
    const log: string[] = [];
    const outer = new Container();
    const inner = new Container();
    for (const [name, widget] of Object.entries({ outer, inner })) {
      for (const event of ['add_to_stage', 'loadcomplete']) {
        widget.addEventListener(event, () => log.push(`${name} ${event}`));
      }
    }
    outer.addChild(inner);
    expect(log).toEqual([]);
    opened.root.addChild(outer);
    expect(log).toEqual([
      'outer add_to_stage',
      'inner add_to_stage',
      'inner loadcomplete',
      'outer loadcomplete',
    ]);
    expect(inner.scene).toBe(opened.scene);
  });

  it('is found by name, number and id until it leaves', () => {
    const { scene, root, place } = opened;
    const widget = place(new Container(), { alias: 'door', id: '7' });
    const found = () => [
      scene.getTargetByName('door'),
      scene.getTargetById(7),
      scene.childItems.getValue(widget.$id),
    ];
    expect(found()).toEqual([widget, widget, widget]);
    widget.setAttr('hint', '{{name}}');
    root.removeChild(widget);
    scene.setValueToDataManager('name', 'Ole');
    expect([...found(), widget.scene, widget.getProperty('hint')]).toEqual([
      undefined,
      undefined,
      undefined,
      null,
      '',
    ]);
  });

  it('starts one event list a tap, however often the list was named', async () => {
    const { stage, scene, place } = opened;
    const widget = place(new Container(), { w: '100', h: '100', clickEvents: 'buy' });
    widget.setAttr('clickEvents', 'buy');
    await stage.tap(50, 50);
    widget.setAttr('clickEvents', 'sell');
    widget.setAttr('clickEvents', '');
    await stage.tap(50, 50);
    expect(scene.taps).toEqual(['buy', 'sell']);
  });

  it('notes for saves what was put in for good and what was set after its layout, in the units of layouts', () => {
    const { scene, place } = opened;
    scene.setValueToDataManager('place', 5);
    scene.setValueToDataManager('shade', 51);
    const widget = place(new Container(), { x: '#i{place}', alpha: '#i{shade}', zoom: '50', y: '{{place}}' });
    const saved = widget.$dataComponent!;
    const putIn = { x: 5, alpha: 51 };
    expect([widget.alpha, widget.x, saved.getChangeData()]).toEqual([0.2, 5, putIn]);
    widget.setAttr('zoom', '150');
    scene.setValueToDataManager('place', 6);
    widget.dispatch('depend_data_change', ['visible', 'false']);
    expect(widget.y).toBe(6);
    expect(saved.getChangeData()).toEqual({ ...putIn, zoom: 150, visible: 'false' });
    saved.clear();
    widget.setAttr('x', 9);
    expect(saved.lastData).toBeUndefined();
  });
});

it('has a background in its size, with round corners if wanted', () => {
  const { stage } = opened;
  const widget = made({ w: 100, h: 100, backgroundColor: '#ff8000' });
  const colorAt = (x: number, y: number) => [...stage.pixels().subarray((y * 500 + x) * 4)].slice(0, 3);
  expect([colorAt(1, 1), colorAt(99, 99)]).toEqual([
    [255, 128, 0],
    [255, 128, 0],
  ]);
  widget.setBgRadius(50);
  expect([colorAt(1, 1), colorAt(50, 50)]).toEqual([
    [0, 0, 0],
    [255, 128, 0],
  ]);
  widget.zoom = 2;
  widget.backgroundColor = '#0000ff';
  expect([colorAt(1, 1), colorAt(190, 100), colorAt(210, 100)]).toEqual([
    [0, 0, 0],
    [0, 0, 255],
    [0, 0, 0],
  ]);
  widget.backgroundColor = '';
  expect(colorAt(50, 50)).toEqual([0, 0, 0]);
});
