import { upper } from '../../../upper';
import { EndingUIMgr } from '../../ending/Mgr/EndingUIMgr';
import { EndingStatic } from './EndingStatic';
import { EndView } from './EndView';
import { endingPages } from './endingPages';

/** Chapters can end the reading. */
export function registerEndings(): void {
  upper.endView = EndView;
  endingPages.set(EndingStatic.ViewType.EndingMainView, EndingUIMgr);
}
