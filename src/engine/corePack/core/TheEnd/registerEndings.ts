/*
 * Connects the end view and two ending pages to the engine through a shared field and maps keyed
 * by page type, where `endingNeeds` adds a fetch for the share page alone.
 */
import { upper } from '../../../upper';
import { EndingUIMgr } from '../../ending/Mgr/EndingUIMgr';
import { QRCodeUI } from '../../ending/QRCode/QRCodeUI';
import { getShareCardUI } from '../../file/uiDescriptions';
import { EndingStatic } from './EndingStatic';
import { EndView } from './EndView';
import { endingNeeds, endingPages } from './endingPages';

/** Chapters can end the reading. */
export function registerEndings(): void {
  const { EndingMainView, ShareView } = EndingStatic.ViewType;
  upper.endView = EndView;
  endingPages.set(EndingMainView, EndingUIMgr);
  endingPages.set(ShareView, QRCodeUI);
  endingNeeds.set(ShareView, getShareCardUI);
}
