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
  const wait = () => history.pushState(null, '');
  wait();
  addEventListener('popstate', () => {
    if (!leaveQuestion()) player.SCUIExternalGoBack();
    setTimeout(wait, SECOND);
  });
}
