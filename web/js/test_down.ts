import { environment } from '../../src/engine/config/environment';
import { presetFile } from '../../src/engine/corePack/core/cmdEvent/presetFiles';
import { byId } from './byId';

/** The app keeps what passes through it: "loc" says where, "f_n" under which relative name. */
const kept = (address: string, name: string) => `${address}?loc=2&f_n=${name}`;

/** Loads a file into an element, and says below what came of it. */
function load(
  element: HTMLImageElement | HTMLAudioElement,
  done: string,
  state: string,
  address: string,
): void {
  const tell = (text: string) => () => {
    byId(state).textContent = `${text} ${address}`;
  };
  element.addEventListener(done, tell('已加载'));
  element.addEventListener('error', tell('加载失败'));
  element.src = address;
}

const picture = kept(`${environment.pictures}bubble/frame-2.png`, 'aa/bb/picture');
load(byId<HTMLImageElement>('picture'), 'load', 'picture_state', picture);
load(new Audio(), 'canplaythrough', 'sound_state', kept(presetFile('engine'), 'aa/bb/sound'));
