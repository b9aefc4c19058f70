import { SwitchChapter } from './SwitchChapter';

/** A jump to an ending. */
export class SwitchEnd extends SwitchChapter {}
