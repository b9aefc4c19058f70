import { Panel } from '../display/Panel';
import { rt } from '../runtime/globals';

const LEVEL = 10_000;
/** More lines have no room. */
const LINES = 2;

/** Side by side on wide screens, else one above the other. */
const WIDE = {
  size: [360, 204],
  textY: -14,
  cancel: [-150, 44, 140, 38],
  confirm: [10, 44, 140, 38],
} as const;
const UPRIGHT = {
  size: [290, 284],
  textY: -54,
  cancel: [-109, 66, 216, 38],
  confirm: [-109, 4, 216, 38],
} as const;

/** Asks the reader something that has two answers. Whoever asks takes the dialog away. */
export class SInGameConfirm extends Panel {
  constructor(
    content: string,
    confirm: string,
    cancel: string,
    confirmCallback: () => void,
    cancelCallback: () => void,
  ) {
    const layout = rt.gGameWidth < rt.gGameHeight ? UPRIGHT : WIDE;
    const [width, height] = layout.size;
    super(width, height);
    this.addLines(content.split('\n').slice(0, LINES), layout.textY);
    this.addButton('dark', cancel, layout.cancel, cancelCallback);
    this.addButton('lit', confirm, layout.confirm, confirmCallback);
    this.showAt(LEVEL);
  }
}
