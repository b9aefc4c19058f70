/*
 * Describes a phone call screen and paints the one picture that it is cut from. The source
 * rectangles in callLook and the shapes in callAtlas have to agree, so change both together.
 */
import { createCanvas } from '@napi-rs/canvas';
import type { PhoneLook } from '../../../src/engine/corePack/core/phoneModel/phoneLook';
import { plainLook } from './overlayStage';
import { speechLook } from './speechLook';

/** A call in plain colours, for `callAtlas`; its speech boxes and options are cut from the same picture. */
export function callLook(): PhoneLook {
  const overlays = plainLook() as Pick<PhoneLook, 'cg' | 'aside' | 'diff_text' | 'animation'>;
  // The overlays win over speechLook where both have a key; animation is merged by hand, or theirs
  // would replace all of it.
  return {
    ...speechLook,
    ...overlays,
    pic_src: 'ui/phone.png',
    animation: { ...speechLook.animation, ...overlays.animation },
    phone: {
      otherHead: { y: 200, scale: 0.8 },
      otherHeadBg: { src: { x: 0, y: 0, w: 200, h: 200 } },
      closeBtn: { y: 1300, src: { x: 200, y: 0, w: 150, h: 150 } },
      roleName: { textSize: 64, textColor: '#ffffff', y: 650 },
      talkTip: { textSize: 36, textColor: [200, 200, 220], y: 750 },
    },
  };
}

export function callAtlas(): Uint8Array {
  const canvas = createCanvas(1100, 360);
  const context = canvas.getContext('2d');
  context.fillStyle = '#456';
  context.fillRect(350, 0, 750, 360);
  // Takes the left edge, not the centre, and touches the top.
  const disc = (x: number, radius: number, colour: string) => {
    context.fillStyle = colour;
    context.beginPath();
    context.arc(x + radius, radius, radius, 0, 2 * Math.PI);
    context.fill();
  };
  disc(0, 100, '#8ac');
  // Spans 200 to 350 across, exactly the closeBtn rectangle, and ends where the plain area begins.
  disc(200, 75, '#d43');
  return canvas.toBuffer('image/png');
}
