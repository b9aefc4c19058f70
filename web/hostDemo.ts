import type { HostApi, HostElement, HostTouch } from '../host/HostApi';
import type { ScreenSize } from './screen';

const CHIME = new URL('./demo/chime.wav', import.meta.url).href;
const NIGHT = new URL('./demo/night.svg', import.meta.url).href;
/** The size in pixels that the night is painted in; everything here is placed on it. */
const PAINTED = { width: 1080, height: 1920 };

const TITLE_SIZE = 84;
const LINE_SIZE = 38;
const FLAKES = 24;
const FALL = 9000;
const RING = { radius: 90, duration: 700 };

/** A small scene of the host alone: pictures, text, motion, touch and sound, without any work. */
export function showHostDemo(host: HostApi, { width, height }: ScreenSize): void {
  const canvas = host.SAL_getCanvas('my_canvas', true, width, height);
  const scale = Math.max(width / PAINTED.width, height / PAINTED.height);
  const scene = host.SALContainer(PAINTED.width, PAINTED.height);
  host.SAL_setElementScale(scene, scale, scale);
  host.SAL_setPosition(scene, (width - PAINTED.width * scale) / 2, (height - PAINTED.height * scale) / 2);
  host.SAL_addElement(canvas, scene);
  host.SAL_addElement(scene, host.SALSprite(NIGHT));
  for (let flake = 0; flake < FLAKES; flake++) letFall(host, scene, flake);

  addLine(host, scene, 'The player is ready', TITLE_SIZE, 640);
  addLine(host, scene, 'No work is published here yet.', LINE_SIZE, 770);
  const status = addLine(host, scene, 'Tap anywhere 轻触任意处', LINE_SIZE, 830);

  const channel = host.SALAudio(true);
  let touches = 0;
  host.SAL_addClick(scene, (touch: HostTouch) => {
    touches++;
    const at = `${Math.round(touch.x)}, ${Math.round(touch.y)}`;
    host.SAL_resetElement(status, `${touches === 1 ? '1 touch' : `${touches} touches`}, the last at ${at}`);
    center(host, status, 830);
    ripple(host, canvas, touch, scale);
    host.SAL_playAudio(channel, CHIME, 0.6);
  });
}

function addLine(host: HostApi, scene: HostElement, text: string, size: number, y: number): HostElement {
  const line = host.SALText(text);
  host.SAL_setTextFontSize(line, size);
  host.SAL_setTextColor(line, host.SALColor(255, 246, 226, 255));
  host.SAL_addElement(scene, line);
  center(host, line, y);
  return line;
}

function center(host: HostApi, line: HostElement, y: number): void {
  host.SAL_setPosition(line, (PAINTED.width - host.SAL_getTextSize(line)[0]) / 2, y);
}

/** A flake falls for ever; its number decides its way, so that every visit looks the same. */
function letFall(host: HostApi, scene: HostElement, number: number): void {
  const radius = 3 + (number % 4) * 2;
  const x = (number * 397) % PAINTED.width;
  const flake = host.SALGraphic(2, [radius, radius, radius, 0, 360], host.SALColor(255, 255, 255, 200));
  host.SAL_addElement(scene, flake);
  const fall = (from: number) => {
    host.SAL_setPosition(flake, x, from);
    const way = (PAINTED.height - from) / PAINTED.height;
    const duration = (FALL + (number % 5) * 1500) * way;
    const action = host.SALAction({ type: 'moveTo', targetX: x + 60, targetY: PAINTED.height, duration });
    host.SAL_runAction(flake, action, () => fall(-20));
  };
  fall((number * 211) % PAINTED.height);
}

function ripple(host: HostApi, canvas: HostElement, { x, y }: HostTouch, scale: number): void {
  const radius = RING.radius * scale;
  const ring = host.SALGraphic(2, [radius, radius, radius, 0, 360], host.SALColor(255, 227, 168, 140));
  host.SAL_setElementAnchor(ring, 0.5, 0.5);
  host.SAL_setPosition(ring, x, y);
  host.SAL_setElementScale(ring, 0.2, 0.2);
  host.SAL_addElement(canvas, ring);
  const { duration } = RING;
  host.SAL_runAction(ring, host.SALAction({ type: 'zoomTo', targetX: 1, targetY: 1, duration }));
  host.SAL_runAction(ring, host.SALAction({ type: 'fadeTo', opacity: 0, duration }), () =>
    host.SAL_destroyElement(ring),
  );
}
