import { gloableStaticData } from './GloableStaticData';

const { DRAW_SPEED_TYPE_LOW, DRAW_SPEED_TYPE_CENTER, DRAW_SPEED_TYPE_FAST } = gloableStaticData;

/** The reader's own text speeds, by the names that pages have for them. */
export const textSpeeds = {
  low: DRAW_SPEED_TYPE_LOW,
  center: DRAW_SPEED_TYPE_CENTER,
  fast: DRAW_SPEED_TYPE_FAST,
};

export type TextSpeed = keyof typeof textSpeeds;
