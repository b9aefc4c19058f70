import { upper } from '../../../upper';
import { EndingPage } from './EndingPage';
import { EndingStatic } from './EndingStatic';
import { EndView } from './EndView';
import { endingPages } from './endingPages';

/** Chapters can end the reading. */
export function registerEndings(): void {
  upper.endView = EndView;
  endingPages.set(EndingStatic.ViewType.EndingMainView, EndingPage);
}
