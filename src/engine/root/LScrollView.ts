import { LEventListener } from './LEventListener';

/** The part of a scrolling list that moves: the items are its children. */
export class LScrollView extends LEventListener {}
