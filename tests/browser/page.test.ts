import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import type { ViteDevServer } from 'vite';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { Machine, PlayingSound } from '../../host/Machine';
import { findBrowser } from '../../scripts/findBrowser';
import { serveSources } from './serveSources';

let server: ViteDevServer;
let browser: Browser;
let context: BrowserContext;
let page: Page;
let heard: string[];

beforeAll(async () => {
  server = await serveSources('howler');
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

beforeEach(async () => {
  heard = [];
  context = await browser.newContext({ hasTouch: true });
  page = await context.newPage();
  page.on('console', line => {
    if (line.type() === 'log') heard.push(line.text());
  });
  const body = '<!doctype html><body><script type="module" src="/tests/browser/machinePage.ts"></script>';
  await page.route('**/machine', route => route.fulfill({ contentType: 'text/html', body }));
});

afterEach(() => context.close());

async function open(sound = ''): Promise<void> {
  heard.length = 0;
  await page.goto('about:blank');
  await page.goto(`${server.resolvedUrls!.local[0]}machine#${sound}`);
  await hears('ready');
  heard.length = 0;
}

/** What a page with sounds has on its window. */
interface SoundingPage {
  Howler: { ctx: AudioContext; masterGain: GainNode };
  machine: Machine;
}

/** An uncompressed sound of 8 bits that rises from silence for a second. */
function risingSound(): Buffer {
  const rate = 8000;
  const [riff, wave, format, data] = ['RIFF', 'WAVE', 'fmt ', 'data'].map(id =>
    Buffer.from(id).readUInt32LE(),
  );
  const head = [riff, 36 + rate, wave, format, 16, 0x10001, rate, rate, 0x80001, data, rate];
  const samples = Array.from({ length: rate }, (_, at) => 128 + (120 * at) / rate);
  return Buffer.concat([Buffer.from(Uint32Array.from(head).buffer), Buffer.from(samples)]);
}

const hears = (text: string) => vi.waitFor(() => expect(heard).toContain(text), 10_000);

it('reports mouse and finger in canvas pixels, and the end of a drag outside', async () => {
  await open();
  await page.mouse.move(75, 80);
  await page.mouse.down();
  await page.mouse.move(200, 80);
  await page.mouse.up();
  await page.touchscreen.tap(100, 130);
  await page.mouse.click(75, 80, { button: 'right' });
  await hears('up 200 400');
  expect(heard.filter(line => /^(down|up)/.test(line))).toEqual([
    'down 100 200',
    'up 600 200',
    'down 200 400',
    'up 200 400',
  ]);
  expect(heard).toContain('move 600 200');
});

it('counts the notches of the wheel, upwards when it turns away from the reader', async () => {
  await open();
  await page.mouse.move(75, 80);
  await page.mouse.wheel(0, -100);
  await hears('wheel 1');
});

// The driver's own scripts count as the reader's taps: here the page alone speaks, through its console.
it('starts sounds at the first tap, but none that was stopped before it', async () => {
  await open('/web/demo/chime.wav');
  await page.waitForTimeout(500);
  expect(heard).toEqual([]);
  await page.mouse.click(500, 500);
  await hears('ended');
  expect(heard).toEqual(['started', 'ended']);
});

// Encoders add silence at both ends. Players cut it off, if the file says how much it is.
it('decodes the music of a loop from its first note to its last, and nothing more', async () => {
  await open();
  const music = await page.evaluate(async () => {
    const file = await (await fetch('/works/snowyNight/lullaby.mp3')).arrayBuffer();
    const sound = await new OfflineAudioContext(1, 1, 48000).decodeAudioData(file);
    const firstMoment = sound.getChannelData(0).subarray(0, 480);
    return { seconds: sound.duration, level: Math.max(...firstMoment) };
  });
  expect(music.seconds).toBeCloseTo(32 * 3 * 0.62, 4);
  expect(music.level).toBeGreaterThan(0.1);
});

// A machine that is too busy to play in time may cut one off.
it('lets a sound that is stopped fade away, so that it doesn’t click', { retry: 2 }, async () => {
  const body = risingSound();
  await page.route('**/rising.wav', route => route.fulfill({ contentType: 'audio/wav', body }));
  await open();
  const heard = await page.evaluate(async () => {
    const { machine } = window as unknown as SoundingPage;
    const wait = (time: number) => new Promise(resolve => setTimeout(resolve, time));
    let sound: PlayingSound | undefined;
    await new Promise<void>(onStart => {
      sound = machine.sound.play({ url: '/rising.wav', volume: 1, loop: false, onStart, onEnd() {} });
    });
    const { ctx, masterGain } = (window as unknown as SoundingPage).Howler;
    const listens = 'process([[heard]]) { if (heard) this.port.postMessage(heard.slice()); return true; }';
    const worklet = `registerProcessor("ear", class extends AudioWorkletProcessor { ${listens} });`;
    await ctx.audioWorklet.addModule(`data:text/javascript,${worklet}`);
    const ear = new AudioWorkletNode(ctx, 'ear');
    const samples: number[] = [];
    ear.port.onmessage = ({ data }) => samples.push(...data);
    masterGain.connect(ear).connect(ctx.destination);
    await wait(500);
    sound!.stop();
    await wait(200);
    const step = Math.max(...samples.map((value, at) => Math.abs(value - (samples[at - 1] ?? value))));
    return { loudest: Math.max(...samples), last: samples.at(-1), step };
  });
  expect(heard.loudest).toBeGreaterThan(0.4);
  expect(heard.last).toBe(0);
  expect(heard.step).toBeLessThan(0.1);
});

it('lets music go on after a telephone call, also for whoever came back during it', async () => {
  await open();
  const loudest = await page.evaluate(async () => {
    const { Howler, machine } = window as unknown as SoundingPage;
    const request = { url: '/web/demo/chime.wav', volume: 1, loop: true, onEnd() {} };
    const music = await new Promise<PlayingSound>(resolve => {
      const sound = machine.sound.play({ ...request, onStart: () => resolve(sound) });
    });
    const { ctx, masterGain } = Howler;
    await ctx.suspend();
    // A phone that has somebody on the line says so, and refuses.
    Object.defineProperty(ctx, 'state', { value: 'interrupted', configurable: true });
    Object.assign(ctx, { resume: () => Promise.reject(new Error('busy')) });
    music.pause();
    music.resume();
    await new Promise(resolve => setTimeout(resolve));
    for (const name of ['state', 'resume']) Reflect.deleteProperty(ctx, name);
    await ctx.resume();
    const ear = new AnalyserNode(ctx);
    masterGain.connect(ear);
    await new Promise(resolve => setTimeout(resolve, 300));
    const samples = new Float32Array(ear.fftSize);
    ear.getFloatTimeDomainData(samples);
    return Math.max(...samples);
  });
  expect(loudest).toBeGreaterThan(0);
});

it('tells that a sound cannot be played', async () => {
  await open('/none.mp3');
  await page.mouse.click(500, 500);
  await hears('failed');
});

it('plays music that got lost on the way as soon as it can be had', async () => {
  await open();
  await page.mouse.click(500, 500);
  const play = (file: string) => page.evaluate(`playMusic("/web/demo/chime.wav?${file}")`);
  let requests = 0;
  await page.route('**/chime.wav?*', route => (++requests < 3 ? route.abort() : route.continue()));
  await play('lost');
  await hears('plays /web/demo/chime.wav?lost');
  await context.setOffline(true);
  await play('offline');
  await vi.waitFor(() => expect(heard.join()).toContain('offline can'), 10_000);
  // By now the next request is far away.
  await page.waitForTimeout(3500);
  await context.setOffline(false);
  await vi.waitFor(() => expect(heard).toContain('plays /web/demo/chime.wav?offline'), 1000);
});

it('keeps texts over a reload and throws when the store is full', async () => {
  await open();
  await page.evaluate('machine.store.set("a", "雪")');
  await open();
  expect(await page.evaluate('machine.store.get("a")')).toBe('雪');
  await expect(page.evaluate('machine.store.set("b", "x".repeat(2e7))')).rejects.toThrow('quota');
});

it('asks once more for what was lost on the way, and never sends twice what changes something', async () => {
  let requests = 0;
  await page.route('**/flaky', route => (++requests % 2 ? route.abort() : route.fulfill({ body: 'here' })));
  await open();
  const send = (method: string) =>
    page.evaluate(`machine.network.send({ url: '/flaky', method: '${method}', headers: {} }).then(
      reply => reply.status,
      () => 'lost',
    )`);
  expect([await send('get'), requests]).toEqual([200, 2]);
  expect([await send('post'), requests]).toEqual(['lost', 3]);
});
