import { BandEvent } from './BandEvent';

/** A narration over the scene. */
export class ShowAside extends BandEvent {}
