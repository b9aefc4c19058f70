import { Host } from '../../host/Host';
import { pageMachine } from '../../host/page/pageMachine';
import '../../game/Main';
import { logLine } from '../pageConsole';
import { pageDevice } from '../pageDevice';
import { readerStore } from '../ReaderStore';
import { shownWork } from '../shownWork';
import { showTurnHint } from '../turnHint';
import { account, openAccount } from './account';
import { leaveQuestion } from './askReader';
import { densityFor } from './density';
import { isFullScreen, setFullScreen } from './fullScreen';
import { type PlayedWork, play, player } from './player';
import { offerTextSpeeds } from './textSpeed';

const parent = document.getElementById('player')!;
const work = await shownWork<PlayedWork>('../');
if (!work) throw new Error('the platform shows no work');
document.title = work.name;
document.documentElement.style.setProperty('--proportion', String(work.width / work.height));
showTurnHint(work.width > work.height ? 'wide' : 'upright');

await readerStore.open();
await openAccount();
const exit = () => location.reload();
const device = {
  ...pageDevice,
  ...account,
  gameInfo: () => ({ gName: work.name }),
  setFullScreen: (isFull: boolean) => setFullScreen(isFull, work.width > work.height),
  isFullScreen,
  exit,
};
const machine = pageMachine({ parent, device, store: readerStore, density: densityFor(work) });
const host = await Host.create({ ...machine, log: logLine });
host.install();

addEventListener('keydown', event =>
  event.key === 'Escape' ? player.SCUIExternalGoBack() : player.OnKeyDown(event),
);
addEventListener('keyup', event => player.OnKeyUp(event));
// A key that is held when the window loses the focus is never seen to be lifted: the story would hurry on.
addEventListener('blur', () => player.stopSpeedRead());
addEventListener('online', () => player.setWindowLine(true));
addEventListener('offline', () => player.setWindowLine(false));
listenToGoBack();
// The notice that ends the play has a way out, too.
player.setExitGameCallback(exit);

offerTextSpeeds();
// The player's buttons are larger then.
Object.assign(globalThis, { isM: matchMedia('(pointer: coarse)').matches });
play(work);

/** A phone's own way back closes the player's screens; twice in a second it leaves the page. */
function listenToGoBack(): void {
  const SECOND = 1000;
  // Safari passes by what a page adds to its history while nobody taps: one step is added then, and taken again.
  // Keys add none: those that lead back go through the page first.
  const stepAhead = () => {
    if (!history.state) history.pushState('ahead', '');
  };
  for (const tap of ['touchend', 'click']) document.addEventListener(tap, stepAhead, true);
  let returning: number | undefined;
  addEventListener('popstate', ({ state }) => {
    if (state) return;
    if (!leaveQuestion()) player.SCUIExternalGoBack();
    clearTimeout(returning);
    returning = window.setTimeout(() => history.forward(), SECOND);
  });
  // The page to which the reader leaves may take its time: browsers would give it up for the step ahead.
  addEventListener('beforeunload', () => clearTimeout(returning));
}
