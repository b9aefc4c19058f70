import type { DButtonIndex, DFileName, DViewport } from '../data/DRecords';
import { ONButton } from '../display/ONButton';
import { OSlideContainer } from '../display/OSlideContainer';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';
import { type Scene, scenes } from '../runtime/scenes';
import { picturesOf, SystemScreen } from './SystemScreen';

interface GalleryLook {
  backimage: DFileName;
  viewport: DViewport;
  /** Entries in a row, and the pixels from one to the next. */
  column: number;
  spanRow: number;
  spanCol: number;
  closeButton: DButtonIndex;
}

/** Rows of entries, of which the reader has met some. */
export abstract class Gallery extends SystemScreen {
  private _list: OSlideContainer | undefined;

  constructor(
    level: number,
    private readonly _isFromTitle: boolean,
    fps: number,
  ) {
    super(level, fps);
  }

  protected abstract get _look(): GalleryLook;
  protected abstract get _entryStyle(): number;
  protected abstract get _count(): number;

  /** Puts what belongs to an entry into the list, at the entry's place. */
  protected abstract _addEntry(entry: number, button: ONButton, list: OSlideContainer): void;

  /** Another reader may have come since the last time: what he has met is read anew. */
  init(): void {
    rt.tv.system.other.loadData(() => {
      if (!this._isGone) this._build();
    });
  }

  readerChanged(): void {
    if (!this._list) return;
    this._list = undefined;
    this.clearChildren();
    this.init();
  }

  protected _build(): void {
    const { backimage, viewport, closeButton } = this._look;
    this._addGround(backimage, this._isFromTitle);
    const list = new OSlideContainer(viewport.width, viewport.height);
    this._list = list;
    this.addChild(list);
    list.setPosition(viewport.x, viewport.y);
    const pictures = picturesOf(this._entryStyle);
    if (!pictures) host.SAL_log(`${this.kind}:img is null`);
    for (let entry = 0; entry < this._count; entry++) {
      const button = new ONButton(...(pictures ?? []));
      button.setPosition(...this._placeOf(entry));
      list.addChild(button);
      this._addEntry(entry, button, list);
    }
    this._addButton(closeButton, () => this.dispose());
    this._fadeIn();
  }

  private _placeOf(entry: number): [x: number, y: number] {
    const { column, spanCol, spanRow } = this._look;
    const columns = Math.max(1, column);
    return [(entry % columns) * spanCol, Math.floor(entry / columns) * spanRow];
  }

  /** The end of a drag is no tap. */
  protected _onTap(act: () => void): () => void {
    return () => {
      if (!this._list?.hasMoved) act();
    };
  }

  protected override _behind(): Scene {
    return this._isFromTitle ? new scenes.STitle(false) : super._behind();
  }
}
