import { LDisplayObject } from '../../../root/LDisplayObject';

/** Holds pictures and texts of a performance, to be moved, faded and turned together. */
export class ExGroup extends LDisplayObject {
  constructor(readonly groupId: number) {
    super();
  }
}
