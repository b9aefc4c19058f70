import type { UIBaseView } from '../middleWidget/UIBaseView';

/** Listens to a widget and acts for it. */
export class CommonScript {
  /** Set by the widget, just before `_onAdded`. */
  owner!: UIBaseView;

  _onAdded(): void {}

  /** For whoever takes the script off its widget; a widget's end doesn't call it. */
  clear(): void {}
}
