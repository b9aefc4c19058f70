import { disc, picture } from './draw';

const TRANSPARENT_BLACK = 'rgba(0, 0, 0, 0)';

/** The line between two titles, thinner towards its ends. */
export const whiteLine = picture(1080, 100, (context, width, height) => {
  context.fillStyle = '#ffffff';
  context.beginPath();
  context.ellipse(width / 2, height / 2, width / 2, 2.5, 0, 0, Math.PI * 2);
  context.fill();
});

export const blackScreen = picture(1200, 1800, (context, width, height) => {
  context.fillRect(0, 0, width, height);
});

/** Soft above, below and at its right end, which stays on the screen. */
export const blackBar = picture(1080, 231, (context, width, height) => {
  context.fillStyle = 'rgba(0, 0, 0, 0.78)';
  context.fillRect(0, 0, width, height);
  context.globalCompositeOperation = 'destination-in';
  const across = context.createLinearGradient(0, 0, width, 0);
  across.addColorStop(0.86, '#000000');
  across.addColorStop(1, TRANSPARENT_BLACK);
  context.fillStyle = across;
  context.fillRect(0, 0, width, height);
  const down = context.createLinearGradient(0, 0, 0, height);
  down.addColorStop(0, TRANSPARENT_BLACK);
  down.addColorStop(0.1, '#000000');
  down.addColorStop(0.9, '#000000');
  down.addColorStop(1, TRANSPARENT_BLACK);
  context.fillStyle = down;
  context.fillRect(0, 0, width, height);
});

/** A printed photo's border: the scene is what the photo shows. */
export const photo = picture(1200, 1800, (context, width, height) => {
  context.fillStyle = 'rgba(12, 12, 18, 0.6)';
  context.fillRect(0, 0, width, height);
  const frame = { x: 130, y: 330, width: width - 260, height: 1180 };
  context.save();
  context.shadowColor = 'rgba(0, 0, 0, 0.6)';
  context.shadowBlur = 40;
  context.shadowOffsetY = 14;
  context.fillStyle = '#fbfaf5';
  context.beginPath();
  context.roundRect(frame.x, frame.y, frame.width, frame.height, 12);
  context.fill();
  context.restore();
  context.clearRect(frame.x + 44, frame.y + 44, frame.width - 88, frame.height - 230);
  context.fillStyle = '#d9d4c5';
  for (const x of [-36, 0, 36]) {
    disc(context, width / 2 + x, frame.y + frame.height - 92, 7);
    context.fill();
  }
});
