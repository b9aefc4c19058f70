import { ProgressBar } from '../../../middleWidget/progress/ProgressBar';
import { type DrawArguments, DrawBase } from './DrawBase';

/** The author's names and the bar's. */
const NAMES = {
  alias: 'id',
  totalNum: 'max',
  currentNum: 'current',
  topSource: 'progress',
  bottomSource: 'background',
};

/** Draws a progress bar. */
export class DrawProgress extends DrawBase<ProgressBar> {
  protected override createWidget(): ProgressBar {
    return new ProgressBar();
  }

  protected override rename(attributes: DrawArguments): void {
    for (const [name, target] of Object.entries(NAMES)) this.changeAttribute(attributes, name, target);
  }

  /** The bar looks up in its data source which sizes the author left open. */
  protected override apply(bar: ProgressBar, attributes: DrawArguments): void {
    bar.setDataSource(attributes as Record<string, string>);
    super.apply(bar, attributes);
  }
}
