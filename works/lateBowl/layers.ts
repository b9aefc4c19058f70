import { Layer } from '../writer/game/stage';

/*
 * The stage from the back to the front: the street, who stands at the counter, the stall, and what covers all of it.
 */

export const far = new Layer(1);
export const next = new Layer(2);
export const rain = new Layer(3);
export const guests = new Layer(5);
export const stall = new Layer(7);
export const bowl = new Layer(8);
export const potSteam = new Layer(9);
export const bowlSteam = new Layer(10);
export const lamp = new Layer(11);
/** Pictures that fill the screen, and the rain in them. */
export const picture = new Layer(20);
export const nextPicture = new Layer(21);
export const pictureRain = new Layer(22);
export const phone = new Layer(30);
/** Chats have a number of their own. */
export const CHAT = 31;
export const curtain = new Layer(40);
export const title = new Layer(41);

/** All that lies below the curtain. */
export const stage = [
  [far, next, rain, guests, stall, bowl, potSteam, bowlSteam, lamp],
  [picture, nextPicture, pictureRain, phone],
].flat();
