import { pageMachine } from '../../host/page/pageMachine';
import { SoundChannel } from '../../host/sound/SoundChannel';

/** What page.test.ts plays with: a machine on an otherwise empty page. It tells the console what it reports. */
const machine = pageMachine();
const surface = machine.createSurface('screen', false, 400, 800);
Object.assign(surface.canvas.style, { position: 'absolute', left: '50px', top: '30px', width: '100px' });
surface.onPointer((kind, { x, y }) => console.log(`${kind} ${Math.round(x)} ${Math.round(y)}`));
surface.onWheel(({ amount }) => console.log(`wheel ${amount}`));

const play = (url: string) =>
  machine.sound.play({
    url,
    volume: 1,
    loop: false,
    onStart: () => console.log('started'),
    onEnd: failure => console.log(failure ? 'failed' : 'ended'),
  });

const sound = location.hash.slice(1);
if (sound) {
  play(sound).stop();
  play(sound);
}
const playMusic = (url: string) =>
  new SoundChannel(machine).play(url, 1, true, () => console.log(`plays ${url}`));
Object.assign(window, { machine, playMusic });
console.log('ready');
