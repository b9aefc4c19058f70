import { Host } from '../host/Host';
import { pageMachine } from '../host/page/pageMachine';
import { environment, type PackagedWork } from '../src/engine/config/environment';
import { packageSettings } from '../src/packageSettings';
import { showDiagnosticLinks } from './diagnosticLinks';
import { showHostDemo } from './hostDemo';
import { installPageConsole, logLine } from './pageConsole';
import { pageDevice } from './pageDevice';
import { readerStore } from './ReaderStore';
import { fitScreen, isLying, type ScreenSize } from './screen';
import { shownWork } from './shownWork';
import { showTurnHint } from './turnHint';

/** Bands around the story that nobody minds, as parts of its width. */
const BARELY_SEEN = 0.01;

const options = new URLSearchParams(location.search);
const work = options.has('demo') ? undefined : shownWork<PackagedWork>('./game/');
await readerStore.open();
const parent = document.getElementById('player')!;
const machine = pageMachine({
  parent,
  device: pageDevice,
  store: readerStore,
  withoutWebgl: options.has('canvas'),
  dragsByWheel: true,
});
const wasLying = isLying();
const screen = fitScreen(parent, machine.webgl);
const host = await Host.create({ ...machine, log: logLine });
host.install();

if (options.has('demo')) {
  showHostDemo(host.api, screen);
  showDiagnosticLinks();
} else await startPlayer();

/** The engine replaces `windowInfo` and the console when it loads: the page's own are put there afterwards. */
async function startPlayer(): Promise<void> {
  takeWork(await work);
  showTurnHint('upright');
  await import('../src/Main');
  installPageConsole();
  windowInfo.document = document;
  windowInfo.parent = window.parent;
  windowInfo.open = (address: string) => window.open(address);
  if (wasLying) windowInfo.fitAnew = fitTurned;
  // A key that is held when the window loses the focus is never seen to be lifted: the story would hurry on.
  window.addEventListener('blur', () => document.dispatchEvent(new KeyboardEvent('keyup', { code: 'KeyZ' })));
  startRun(screen.width, screen.height, 'h5');
}

/** Once it's upright, the browser's bars may leave more of a phone's screen, or less, than was thought when it lay. */
function fitTurned(): ScreenSize | undefined {
  if (isLying()) return;
  windowInfo.fitAnew = undefined;
  const size = fitScreen(parent, machine.webgl);
  if (Math.abs(size.height / size.width - screen.height / screen.width) > BARELY_SEEN) return size;
}

/** Without one the packaged work is read. */
function takeWork(work: PackagedWork | undefined): void {
  if (!work) return;
  environment.work = work;
  packageSettings.startData.w_ver = work.w_ver;
}
