import { NqSprite } from '../../new_nq_ui/NqSprite';

/** The ground of the save page. */
export class NqSaveFileUI extends NqSprite {}
