import { SaveFileItem } from '../save_file/SaveFileItem';

/** A save that is loaded by its button alone. */
export class ReadFileItem extends SaveFileItem {
  override registEvent(): void {
    const button = this.part('readFileBtn')!;
    button.removeClick(this.notifyClickItem, this);
    button.click(this.notifyClickItem, this);
  }

  override hideFirstLabel(): void {
    this.hideAutoMark();
  }
}
