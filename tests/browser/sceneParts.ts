import type { HostApi, HostElement } from '../../host/HostApi';

type MakeCanvas = (width: number, height: number) => HTMLCanvasElement;

const SIDE = 40;

/** One of everything that the host draws, in a grid of 60 pixels. Every picture and mask is made on the spot. */
export function showParts(host: HostApi, canvas: HostElement, makeCanvas: MakeCanvas): void {
  const tile = draw(makeCanvas, context => {
    context.fillStyle = '#0000ff';
    context.fillRect(0, 0, SIDE, SIDE);
    context.fillStyle = '#00ff00';
    context.fillRect(10, 10, 20, 20);
  });
  const disc = draw(makeCanvas, context => {
    context.arc(SIDE / 2, SIDE / 2, 18, 0, 7);
    context.fill();
  });
  let place = 0;
  const put = <T extends HostElement | undefined>(element: T): T => {
    host.SAL_addElement(canvas, element);
    host.SAL_setPosition(element, (place % 5) * 60 + 10, Math.floor(place / 5) * 60 + 10);
    place++;
    return element;
  };
  const red = host.SALColor(255, 0, 0, 255);

  put(host.SALSprite(tile));
  host.SAL_ninePartDivide(put(host.SALSprite(tile)), [10, 10, 10, 10], 50, 25);
  host.SAL_setElementClip(put(host.SALSprite(tile)), 20, 20, 20, 20);
  const framed = put(host.SALSprite(tile));
  host.SAL_setElementClip(framed, 30, 30, 10, 10);
  host.SAL_ninePartDivide(framed, [5, 10, 5, 10], 50, 50);
  host.SAL_setMask(put(host.SALSprite(tile)), disc, {});

  host.SAL_setMask(put(host.SALSprite(tile)), '', { type: 19, hue: 0, r: -255, g: -255, b: -255, gray: 0 });
  host.SAL_setMask(put(host.SALSprite(tile)), '', { type: 19, hue: 0, r: -0.5, g: -0.5, b: -0.5, gray: 0 });
  host.SAL_setRotate(put(host.SALSprite(tile)), 30);
  const faded = put(host.SALSprite(tile));
  host.SAL_setElementOpacity(faded, 0.5);
  host.SAL_setElementScale(faded, 0.5, 1);
  host.SAL_setElementClip(put(host.SALSprite(tile)), 40, 40, 20, 20);

  host.SAL_addElement(put(host.SALShowContainer(30, 40)), host.SALGraphic(2, [20, 20, 20, 90, -30], red));
  const gauge = put(host.SALShowContainer(SIDE, SIDE));
  host.SAL_addElement(gauge, host.SALGraphic(0, [0, 0, 40, 40], red));
  host.SAL_setMask(gauge, disc, {});
  put(host.SALGraphic(4, [0, 0, 40, 40, 10], host.SALColor(255, 0, 0, 128)));
  put(host.SALGraphic(1, [0, 0, 40, 0, 0, 40], red));
  const shifted = put(host.SALContainer());
  host.SAL_addElement(shifted, host.SALGraphic(0, [0, 0, 20, 20], red));
  host.SAL_setContainerOffset(shifted, 10, 10);

  const para = { type: 'para', x: 0, y: 0, width: SIDE, height: SIDE, angle: 20 } as const;
  host.SAL_setMask(put(host.SALSprite(tile)), para, null);
  host.SAL_setMask(put(host.SALSprite(disc)), para, { maskColor: [255, 128, 0, 255] });
  // A gauge at 0.
  host.SAL_addElement(put(host.SALShowContainer(SIDE, SIDE)), host.SALGraphic(2, [20, 20, 20, 90, 90], red));
}

function draw(makeCanvas: MakeCanvas, paint: (context: CanvasRenderingContext2D) => void): string {
  const canvas = makeCanvas(SIDE, SIDE);
  paint(canvas.getContext('2d')!);
  return canvas.toDataURL();
}
