import type { TextInsets } from './halfLook';
import { SupportMsg } from './SupportMsg';
import type { SpeakerRecord } from './talkRecords';
import { inWideLayout } from './WideBox';
import { standOnScreen } from './wideLayout';

/** The plate's left edge, in design pixels. */
const NAME_X = 600;

/** The speech box of the side roles in the wide layout: one band for all of them. */
export class SpSupportMsg extends inWideLayout(SupportMsg) {
  override get posY(): number {
    return 0;
  }

  override talk(record: SpeakerRecord, showAll = false): Promise<void> {
    this.visible = false;
    return super.talk(record, showAll);
  }

  protected override get _passesTapMarks(): boolean {
    return true;
  }

  protected override get _staysBehind(): boolean {
    return true;
  }

  protected override _makeParts(): void {
    super._makeParts();
    standOnScreen(this._headGroup!);
  }

  /** Band and name come for a hidden text too. */
  protected override _showParts(): void {
    super._showParts(true);
  }

  /** Whatever the style of the line. */
  protected override get _bandInsets(): TextInsets {
    return this._talkUI.talk_text_area;
  }

  protected override _plateX(): number {
    return NAME_X;
  }
}
