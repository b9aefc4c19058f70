import { createCanvas, loadImage } from '@napi-rs/canvas';
import { afterEach, describe, expect, it } from 'vitest';
import { host } from '../../src/engine/sal/host';
import { coloredPicture } from './coloredPicture';
import { openStage, type Stage, type StageOptions } from './Stage';

let stage: Stage;

async function open(options?: StageOptions): Promise<void> {
  stage = await openStage({ width: 600, height: 800, ...options });
}

afterEach(() => stage.close());

/** Writes a text as players do: an element for each character, in one container. */
function write(text: string, x: number, y: number, perLine = Number.POSITIVE_INFINITY): void {
  const block = host.SALContainer();
  host.SAL_setPosition(block, x, y);
  host.SAL_addElement(stage.canvas, block);
  let pen = 0;
  for (const [at, character] of [...text].entries()) {
    if (at % perLine === 0) pen = 0;
    const element = host.SALText(character);
    host.SAL_setTextFontSize(element, 40);
    host.SAL_setPosition(element, pen, Math.floor(at / perLine) * 50);
    host.SAL_addElement(block, element);
    pen += host.SAL_getTextSize(element)[0];
  }
}

describe('a stage', () => {
  it('reads texts as a reader does, and taps them', async () => {
    await open();
    const taps: unknown[] = [];
    write('谁在门外? Who is it', 50, 100);
    write('Open it', 300, 400);
    write('Wait', 50, 400);
    write('A fox, of all things.', 50, 600, 11);
    const hidden = host.SALText('hidden');
    host.SAL_setElementOpacity(hidden, 0);
    host.SAL_addElement(stage.canvas, hidden);
    const button = host.SALContainer(200, 60);
    host.SAL_setPosition(button, 290, 390);
    host.SAL_addClick(button, (...values) => taps.push(...values), 'open');
    host.SAL_addElement(stage.canvas, button);
    await stage.frames();

    expect(stage.texts()).toEqual(['谁在门外? Who is it', 'Wait', 'Open it', 'A fox, of a', 'll things.']);
    expect(stage.sees('of all things')).toBe(true);
    expect(stage.sees('hidden')).toBe(false);
    await stage.tapText('Open it');
    await stage.tapText('Wait');
    expect(taps).toEqual(['open', { x: expect.closeTo(370, -2), y: expect.closeTo(425, -2) }]);
    await expect(stage.tapText('Go away')).rejects.toThrow('on show: "谁在门外? Who is it", "Wait"');
  });

  it('tells what a press reaches, topmost first', async () => {
    class Shade {}
    await open();
    const box = (x: number, width: number, listener?: object) => {
      const element = host.SALContainer(width, 60);
      host.SAL_setPosition(element, x, 390);
      host.SAL_addClick(element, () => {}, undefined, listener);
      host.SAL_addElement(stage.canvas, element);
      return element;
    };
    box(0, 600);
    const button = box(290, 200);
    host.SAL_addElement(button, host.SALText('Open it'));
    host.SAL_setElementBlockTouch(box(0, 600, new Shade()), false);
    const reached = ['Shade (0, 390 to 600, 450)', 'container "Open it" (290, 390 to 490, 450)'];
    expect(stage.touched(300, 400)).toEqual(reached);
    await stage.tap(300, 400);
    await expect(stage.until(() => false, 20)).rejects.toThrow(
      `the last press, at 300, 400, reached ${reached.join(', ')}`,
    );
  });

  it('runs time by hand: frames, timers, actions and sounds', async () => {
    await open({ sounds: { 'rain.mp3': 300, 'gone.mp3': null } });
    const log: string[] = [];
    const note = (name: string) => () => log.push(`${name} ${Math.round(stage.machine.clock.now())}`);
    const channel = host.SALAudio();
    const box = host.SALGraphic(0, [0, 0, 50, 50], host.SALColor(255, 0, 0, 255));
    host.SAL_addElement(stage.canvas, box);
    host.SAL_playAudio(channel, 'sounds/rain.mp3', 1, false, note('rain'), note('rain ended'));
    host.SAL_playAudio(host.SALAudio(), 'gone.mp3', 1, false, note('gone'), note('gone ended'), 250);
    host.SAL_setTimeout(note('timer'), 150);
    host.SAL_runAction(
      box,
      host.SALAction({ type: 'moveTo', duration: 200, targetX: 90, targetY: 0 }),
      note('moved'),
    );
    await stage.wait(100);
    expect(host.SAL_getElementPosX(box)).toBeCloseTo(45);
    host.SAL_pauseAudio(channel);
    await stage.wait(100);
    host.SAL_resumeAudio(channel);
    await stage.until(() => log.length === 5);
    expect(log).toEqual(['rain 1', 'timer 150', 'moved 200', 'gone ended 250', 'rain ended 401']);
    await expect(stage.until(() => log.length === 6, 50)).rejects.toThrow('log.length === 6');
  });

  it('lets pictures and requests arrive within the step, from files or an answering function', async () => {
    const unseen = new Error('no connection');
    await open({
      files: { 'door.png': coloredPicture('#f00', 20, 30), 'story/start.json': { scene: 3 } },
      answer: async ({ url }) => {
        if (url.endsWith('/offline')) throw unseen;
        if (url.endsWith('/save')) {
          await new Promise(resolve => setTimeout(resolve, 20));
          return 'slowly saved';
        }
        return undefined;
      },
    });
    const log: unknown[] = [];
    const note = (...values: unknown[]) => log.push(values);
    const door = host.SALSprite('http://cdn.test/pictures/door.png?v=2', () =>
      note(host.SAL_getElementWidth(door)),
    );
    host.SAL_addElement(stage.canvas, door);
    host.SAL_request('http://cdn.test/story/start.json', 'get', 'json', note);
    host.SAL_request('http://cdn.test/missing', 'get', 'text', note);
    host.SAL_request('http://cdn.test/offline', 'get', 'text', note);
    host.SAL_request('http://cdn.test/save', 'post', 'text', note, { a: 1 });
    await stage.frames();
    expect(log).toHaveLength(5);
    expect(log).toContainEqual([20]);
    expect(log).toContainEqual([200, { scene: 3 }]);
    expect(log).toContainEqual([200, 'slowly saved']);
    const statuses = (log as [number][]).map(([status]) => status).sort((a, b) => a - b);
    expect(statuses).toEqual([-1, 20, 200, 200, 404]);
  });

  it('records the calls of a player, elements by kind and number', async () => {
    await open();
    const old = host.SALContainer();
    const recording = stage.record();
    const box = host.SALContainer(10, 20);
    host.SAL_addElement(old, box);
    host.SAL_addClick(box, () => {}, undefined, stage);
    host.SAL_setPosition(box, 1, 2);
    expect(recording.take()).toEqual([
      ['SALContainer', 10, 20],
      ['SAL_addElement', 'container 2', 'container 1'],
      ['SAL_addClick', 'container 1', 'function', undefined, 'Stage'],
      ['SAL_setPosition', 'container 1', 1, 2],
    ]);
    host.SAL_destroyElement(box);
    recording.stop();
    host.SAL_destroyElement(old);
    expect(recording.of('SAL_destroyElement')).toEqual([['SAL_destroyElement', 'container 1']]);
  });

  it('saves a picture of this very moment, over black', async () => {
    await open();
    await stage.frames();
    host.SAL_addElement(stage.canvas, host.SALGraphic(0, [0, 0, 50, 50], host.SALColor(255, 0, 0, 255)));
    const picture = await loadImage(stage.picture('kit/red.png'));
    const context = createCanvas(600, 800).getContext('2d');
    context.drawImage(picture, 0, 0);
    const colorAt = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data];
    expect(colorAt(25, 25)).toEqual([255, 0, 0, 255]);
    expect(colorAt(75, 25)).toEqual([0, 0, 0, 255]);
  });

  it('answers what a broken frame has asked for before it closes', async () => {
    await open({ files: { 'late.json': {} } });
    const hosts: boolean[] = [];
    host.SAL_request('late.json', 'get', 'json', () => void hosts.push('SALContainer' in globalThis));
    await stage.leave();
    await open();
    expect(hosts).toEqual([true]);
  });

  it('leaves nothing behind for the next one', async () => {
    await open({ width: 100, height: 100 });
    const first = stage;
    const chance = Math.random();
    write('first', 0, 0);
    host.SAL_setTimeout(() => expect.unreachable(), 10);
    first.close();
    expect(globalThis).not.toHaveProperty('SALContainer');
    expect(globalThis).not.toHaveProperty('windowInfo');

    await open({ width: 200, height: 300, windowInfo: { plat: 'ios' } });
    expect(Math.random()).toBe(chance);
    write('second', 0, 0);
    await stage.wait(100);
    expect(stage.texts()).toEqual(['second']);
    expect(windowInfo).toEqual({ width: 200, height: 300, plat: 'ios' });
  });

  it('ends a test that still reads on it when the next one has come', async () => {
    await open();
    const late = stage;
    const reading = late.wait(60_000);
    await open();
    await expect(reading).rejects.toThrow('another one has come');
    late.close();
    write('next', 0, 0);
    await stage.frames();
    expect(stage.texts()).toEqual(['next']);
  });
});
