/*
 * Paints the views of a flight by day, at dusk and at night: a sky above the clouds, the land
 * beside a runway, and a cabin wall with a transparent window to lay over either. One Light gives
 * the colours of all three, so they match. Sky and ground both begin with paintSky and place their
 * parts from HORIZON; what is painted later lies nearer and covers what is behind.
 */
import { at, type Context, chance, cloud, disc, glow, picture, upright } from './draw';

const HORIZON = 980;

/** The light of a part of the day. */
interface Light {
  /**
   * From top to foot. At least two colours are needed, as upright() divides by their number less
   * one.
   */
  sky: readonly string[];
  clouds: readonly [light: string, dark: string];
  far: string;
  near: string;
  /** The cabin around the window, from above; white texts stand at its foot. */
  wall: readonly string[];
  hasStars?: boolean;
}

const DAY: Light = {
  sky: ['#2f7fd0', '#77b9ee', '#d8effc'],
  clouds: ['#ffffff', '#bcd9ef'],
  far: '#7fa8b8',
  near: '#6f9d5c',
  wall: ['#eef1f4', '#cfd6dd', '#37475a'],
};
const DUSK: Light = {
  sky: ['#3c3f7d', '#c9648a', '#ffb36b'],
  clouds: ['#ffd0b0', '#a5658c'],
  far: '#6d4f78',
  near: '#4f3f5c',
  wall: ['#ead7cf', '#b79a9f', '#4d3a4a'],
};
const NIGHT: Light = {
  sky: ['#060a1f', '#131d45', '#2b3a70'],
  clouds: ['#4a568c', '#1e2750'],
  far: '#141b3a',
  near: '#0c1128',
  wall: ['#4c5266', '#2b3042'],
  hasStars: true,
};

function paintSky(context: Context, width: number, height: number, light: Light): void {
  context.fillStyle = upright(context, height, ...light.sky);
  context.fillRect(0, 0, width, height);
  if (!light.hasStars) return;
  const random = chance(3);
  context.fillStyle = '#ffffff';
  for (let i = 0; i < 260; i++) {
    context.globalAlpha = 0.3 + random() * 0.7;
    disc(context, random() * width, random() * height * 0.8, 1 + random() * 2);
    context.fill();
  }
  // Callers go on painting: without this the hills would be as transparent as the last star.
  context.globalAlpha = 1;
}

/** Above the clouds. */
const sky = (light: Light) =>
  picture(3200, 1800, (context, width, height) => {
    paintSky(context, width, height, light);
    const random = chance(21);
    // The gradient follows the transform of at() at each fill, so every cloud is shaded from its
    // own foot. Higher than 260 above it, a large cloud has the light colour alone.
    const gradient = context.createLinearGradient(0, -260, 0, 0);
    gradient.addColorStop(0, light.clouds[0]);
    gradient.addColorStop(1, light.clouds[1]);
    context.fillStyle = gradient;
    for (let i = 0; i < 34; i++) {
      const depth = i / 34;
      const x = random() * (width + 400) - 200;
      context.globalAlpha = 0.45 + depth * 0.55;
      at(context, x, HORIZON + depth * 620 + random() * 60, () => cloud(context, 360 + depth * 560));
    }
  });

/** The land beside the runway, with the lights of a town when it's dark. */
const ground = (light: Light) =>
  picture(3200, 1800, (context, width, height) => {
    paintSky(context, width, height, light);
    // One sequence feeds the hills and then the town, so another number of hills would also change
    // the houses.
    const random = chance(8);
    ridge(context, width, height, light.far, () => 60 + random() * 130);
    context.fillStyle = light.near;
    context.fillRect(0, HORIZON + 90, width, height);
    town(context, width, light, random);
    context.fillStyle = '#3b3f4a';
    context.fillRect(0, HORIZON + 330, width, 190);
    context.fillStyle = '#e9e6d8';
    for (let x = 40; x < width; x += 220) context.fillRect(x, HORIZON + 418, 120, 12);
    for (let x = 0; x < width; x += 130) {
      // DAY is recognised as the object itself, here and in town(): a copy of it would be lit as
      // if it were dark.
      glow(context, x, HORIZON + 326, light === DAY ? 12 : 34, '#fff2b8', '#ffc85a55', '#ffc85a00');
    }
  });

function ridge(context: Context, width: number, height: number, colour: string, rise: () => number): void {
  context.fillStyle = colour;
  context.beginPath();
  context.moveTo(0, height);
  context.lineTo(0, HORIZON);
  for (let x = 0; x < width; x += 200) {
    // The curve gets halfway to its control point: a rise of 130 between feet at HORIZON + 10
    // gives a hill 60 above the horizon.
    context.quadraticCurveTo(x + 100, HORIZON - rise(), x + 200, HORIZON + 10);
  }
  context.lineTo(width, height);
  context.fill();
}

function town(context: Context, width: number, light: Light, random: () => number): void {
  for (let x = 0; x < width; x += 62) {
    const tall = 40 + random() * 130;
    context.fillStyle = light.far;
    context.fillRect(x, HORIZON + 120 - tall, 50, tall);
    context.fillStyle = light === DAY ? '#dcebf2' : '#ffd98a';
    // A window is 11 high and starts above tall - 12, so it ends inside the house. A house of 40
    // has one row, at 12.
    for (let y = 12; y < tall - 12; y += 22) {
      for (const side of [9, 29]) {
        if (random() < 0.6) context.fillRect(x + side, HORIZON + 120 - tall + y, 11, 11);
      }
    }
  }
}

/** The cabin's wall around a window that is open to what lies behind. */
const cabin = (light: Light, shade = '#00000000') =>
  picture(1200, 1800, (context, width, height) => {
    // A negative inset widens the shape and its rounding alike: -56 and -34 give the two rings of
    // the frame, 0 the opening.
    const pane = (inset: number) => {
      context.beginPath();
      context.roundRect(230 + inset, 430 + inset, 740 - inset * 2, 910 - inset * 2, 330 - inset);
    };
    context.fillStyle = upright(context, height, ...light.wall);
    context.fillRect(0, 0, width, height);
    context.fillStyle = shade;
    context.fillRect(0, 0, width, height);
    context.save();
    context.shadowColor = 'rgba(0, 0, 0, 0.45)';
    context.shadowBlur = 46;
    context.fillStyle = light.wall[1];
    pane(-56);
    context.fill();
    context.restore();
    context.fillStyle = light.wall[0];
    pane(-34);
    context.fill();
    // Takes away what is already painted, so wall and frame must come first; the fill's opacity
    // counts, not its colour. Left on, this mode would make the stroke below erase too.
    context.globalCompositeOperation = 'destination-out';
    context.fillStyle = '#000000';
    pane(0);
    context.fill();
    context.globalCompositeOperation = 'source-over';
    context.strokeStyle = 'rgba(20, 24, 40, 0.4)';
    context.lineWidth = 12;
    pane(4);
    context.stroke();
  });

export const skyDay = sky(DAY);
export const skyDusk = sky(DUSK);
export const skyNight = sky(NIGHT);
export const groundDay = ground(DAY);
export const groundDusk = ground(DUSK);
export const groundNight = ground(NIGHT);
export const windowDay = cabin(DAY);
export const windowDusk = cabin(DUSK);
export const windowNight = cabin(NIGHT);
/** The lights in the cabin are out. */
export const windowNightFlight = cabin(NIGHT, '#05081866');
