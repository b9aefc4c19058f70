import { ScriptCode } from '../../../../codec/ScriptCode';
import { upper } from '../../upper';
import { findLastIndex } from '../../utils/lists';
import { replaceEffectText, replaceVTX } from '../../utils/textCodes';
import type { BaseEvent } from '../core/cmdEvent/BaseEvent';
import type { PlayVoiceVl } from '../core/cmdEvent/PlayVoiceVl';
import type { CommandArguments } from '../createScript/chapterScript';
import { UploadExData } from './UploadExData';

const KEPT_LINES = 50;
/** The arguments that a kept line needs to be shown with its speaker. */
const KEPT_ARGUMENTS = ['text', 'image_bean_id', 'image_id', 'role_id'] as const;

/** A line that the reader was shown; saves carry the last ones. */
export interface BacklogItem {
  /** As it was shown, with the values of that moment. */
  text: string;
  roleName?: string;
  evt: { code: number; argv: CommandArguments };
  chapterId: string;
  /** Which line of this reading it is; absent in older saves. */
  number?: number;
  /** The address of what was heard with the line. */
  voice?: string;
}

type Speaker = BaseEvent & { roleImageName?: string; voiceEvent?: PlayVoiceVl | null };

/** The backlog: the last lines that the reader was shown, and the earlier messages that a chat has pulled in. */
export class ReplayViewData {
  private static _instance?: ReplayViewData;
  /** The lines, oldest first. A restored save puts its own list here. */
  replayList: BacklogItem[] = [];
  private readonly _history: BacklogItem[] = [];

  static get instance(): ReplayViewData {
    ReplayViewData._instance ??= new ReplayViewData();
    return ReplayViewData._instance;
  }

  /** Adds a line as it's shown; blank ones don't count, nor do those of views of earlier moments and of a story that was left. */
  addReplayItem(text: string | null | undefined, command: Speaker): void {
    if (!text?.trim() || command.core?.isStory === false || command.core?.isLeft) return;
    UploadExData.instance.plusAddReadWord(text);
    const item = itemOf(text, command, command.core?.chapterId ?? '', this.told + 1);
    if (this.replayList.length >= KEPT_LINES) this._letFirstGo();
    this.replayList.push(item);
  }

  /** The number of the last line. */
  get told(): number {
    return this.replayList.at(-1)?.number ?? 0;
  }

  /** Lines that aren't in the list any more, but will be once the reader goes back to a choice. */
  get letGo(): BacklogItem[] {
    const begin = this.replayList[0]?.number ?? 0;
    // Where he has just gone back, the snapshot still has some that are in the list again.
    return upper.gloablData.lastChoice?.letGo?.filter(({ number = 0 }) => number < begin) ?? [];
  }

  /** The lines before a choice of a chapter between these options; the last one of so many may be the reader's answer. */
  linesBefore(
    told = Number.POSITIVE_INFINITY,
    options: readonly string[] = [],
    chapterId?: string,
  ): BacklogItem[] {
    const lines = [...this.letGo, ...this.replayList].filter(({ number = 0 }) => number <= told);
    return (isAnswer(lines.at(-1), options, chapterId) ? lines.slice(0, -1) : lines).slice(-KEPT_LINES);
  }

  /** A choice of a chapter between these options is asked again: it takes its answer back, if that was told. */
  askAgain(options: readonly string[], chapterId: string): void {
    if (isAnswer(this.replayList.at(-1), options, chapterId)) this.replayList.pop();
  }

  /** Adds an earlier message of a chat before those that were added before. */
  addHistory(text: string, command: Speaker, chapterId: string): void {
    this._history.unshift(itemOf(replaceVTX(text), command, chapterId));
  }

  /** The chat that had pulled them in isn't there any more, or begins anew. */
  clearHistory(): void {
    this._history.length = 0;
  }

  /** All lines, oldest first. What the reader was told in an earlier chapter stands once, even if a chat has it too. */
  getAllData(): BacklogItem[] {
    const told = [...this.replayList];
    const isAnother = (message: BacklogItem) => {
      const at = findLastIndex(told, line => isSameLine(line, message));
      if (at >= 0) told.splice(at, 1);
      return at < 0;
    };
    return [...[...this._history].reverse().filter(isAnother).reverse(), ...this.replayList];
  }

  clearAllReplayInfo(): void {
    this.replayList = [];
    this.clearHistory();
  }

  /** Speaker and text of the last line; only lines of dialogue have a speaker. */
  get lastNameWord(): { name: string; word: string } {
    const last = this.replayList.at(-1);
    if (!last?.evt) return { name: '', word: '' };
    const isDialogue = last.evt.code === ScriptCode.SHOW_TEXT;
    return { name: isDialogue ? speakerOf(last) : '', word: last.text };
  }

  /** Drops the oldest line. The last choice keeps it if the reader had been told it by then. */
  private _letFirstGo(): void {
    const { letGo } = this;
    const line = this.replayList.shift()!;
    const choice = upper.gloablData.lastChoice;
    if (choice && (line.number ?? 0) <= (choice.told ?? 0)) choice.letGo = [...letGo, line];
  }
}

function itemOf(text: string, command: Speaker, chapterId: string, number?: number): BacklogItem {
  const argv: CommandArguments = {};
  for (const name of KEPT_ARGUMENTS) {
    const value = command.argv?.[name];
    if (value !== undefined) argv[name] = value;
  }
  const item: BacklogItem = {
    text,
    roleName: command.roleImageName,
    evt: { code: command.code, argv },
    chapterId,
    number,
  };
  const voice = command.voiceEvent?.voice_url;
  if (voice) item.voice = voice;
  return item;
}

function isAnswer(line: BacklogItem | undefined, options: readonly string[], chapterId?: string): boolean {
  const isOfChoice = line?.evt?.code === ScriptCode.SHOW_TEXT_DIFF;
  return isOfChoice && String(line.chapterId) === String(chapterId) && options.includes(line.text);
}

/** Whether a line of another chapter is what a chat shows as an earlier message. */
function isSameLine(line: BacklogItem, message: BacklogItem): boolean {
  const { code, argv } = message.evt;
  const { evt: told, chapterId } = line;
  if (String(chapterId) === message.chapterId || told?.code !== code) return false;
  return told.argv.text === argv.text && String(told.argv.role_id) === String(argv.role_id);
}

/** Who says a line of dialogue; empty when nobody knows any more. */
export function speakerOf({ roleName, evt: { argv } }: BacklogItem): string {
  if (roleName) return roleName;
  return replaceEffectText(upper.roleList?.getImageNameByImageBeanId(argv.role_id, argv.image_bean_id));
}
