import { SALInterface } from '../../../sal/SALInterface';
import { ReplayViewData } from '../../data/ReplayViewData';
import type { BaseCmdMgr } from '../BaseCmdMgr';
import type { BaseEvent } from '../cmdEvent/BaseEvent';
import type { PlayVoiceVl } from '../cmdEvent/PlayVoiceVl';
import type { ShowAside } from '../cmdEvent/ShowAside';
import type { ShowCG } from '../cmdEvent/ShowCG';
import type { ShowText } from '../cmdEvent/ShowText';
import type { ShowTextMiddle } from '../cmdEvent/ShowTextMiddle';
import { endAtOnce } from './endAtOnce';
import { playVoice } from './sounds';
import { fillText } from './storyText';

/** The voice waits until the speech box has come in; in milliseconds. */
const VOICE_DELAY = 500;

/** A text that may have a voice: it can't be finished while its `voiceEventFinish` isn't. */
interface VoicedText extends BaseEvent {
  text: string;
  voiceEvent?: PlayVoiceVl | null;
  voiceEventFinish: { finish: boolean };
}

export function showLine(mgr: BaseCmdMgr, line: ShowText, isRead: boolean): void {
  const view = mgr.viewMgr;
  fillText(line);
  if (line.voiceEvent) {
    if (!line.isNullShow) releaseBlank(line);
    startVoiceLater(mgr, line.voiceEvent);
  }
  if (!view.show_text) {
    endAtOnce(line);
    return;
  }
  if (line.isNullShow) {
    view.clear_diff?.(line, isRead);
    endAtOnce(line);
    return;
  }
  // First: a view that ends the line at once saves the story with it.
  if (!isRead) ReplayViewData.instance.addReplayItem(line.text, line);
  view.show_text(line, isRead);
}

export function showMiddleLine(mgr: BaseCmdMgr, line: ShowTextMiddle, isRead: boolean): void {
  const view = mgr.viewMgr;
  fillText(line);
  startVoice(mgr, line);
  if (!view.show_text_middle) {
    line.finish = true;
    return;
  }
  view.show_text_middle(line, isRead);
  if (!isRead) ReplayViewData.instance.addReplayItem(line.text, line);
}

export function showIllustration(mgr: BaseCmdMgr, picture: ShowCG, isRead: boolean): unknown {
  const isShown = prepareBand(mgr, picture, isRead, Boolean(mgr.viewMgr.show_cg));
  return isShown ? mgr.viewMgr.show_cg?.(picture) : undefined;
}

export function showAside(mgr: BaseCmdMgr, aside: ShowAside, isRead: boolean): unknown {
  const isShown = prepareBand(mgr, aside, isRead, Boolean(mgr.viewMgr.show_aside));
  return isShown ? mgr.viewMgr.show_aside?.(aside) : undefined;
}

/** An earlier message that a chat pulls in. */
export function addHistory(mgr: BaseCmdMgr, message: BaseEvent & { text: string }): void {
  if (!mgr.viewMgr.addHistory) {
    message.finish = true;
    return;
  }
  fillText(message);
  mgr.viewMgr.addHistory(message);
}

/** Narrations and illustrations: false when the view isn't to show the text. */
function prepareBand(mgr: BaseCmdMgr, band: VoicedText, isRead: boolean, hasView: boolean): boolean {
  fillText(band);
  startVoice(mgr, band);
  if (!hasView) {
    band.finish = true;
    return false;
  }
  if (!isRead) ReplayViewData.instance.addReplayItem(band.text, band);
  return true;
}

function startVoice(mgr: BaseCmdMgr, event: VoicedText): void {
  if (!event.voiceEvent) return;
  releaseBlank(event);
  playVoice(mgr, event.voiceEvent, true);
}

function startVoiceLater(mgr: BaseCmdMgr, voice: PlayVoiceVl): void {
  mgr.voiceTimeOut = SALInterface.SAL_setTimeout(() => playVoice(mgr, voice, true), VOICE_DELAY);
}

/** Nobody waits for the voice of an empty text. */
function releaseBlank(event: VoicedText): void {
  if (!event.text.trim()) event.voiceEventFinish.finish = true;
}
