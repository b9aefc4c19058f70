import { AudioMgr } from '../../../../root/AudioMgr';
import type { AudioItem } from '../../../../root/LAudioSource';
import { upper } from '../../../../upper';
import { ReplayViewData } from '../../../data/ReplayViewData';
import { NqEvent } from '../../common/NqEvent';
import type { NqInfiniteList } from '../../new_nq_ui/NqInfiniteList';
import type { NqScrollView } from '../../new_nq_ui/NqScrollView';
import type { NqSprite } from '../../new_nq_ui/NqSprite';
import { MenuPageScript } from '../MenuPageScript';
import { RowType, type StoryRow, storyRow } from './storyRow';

const { LOAD_COMPLETE, SELECT_ITEM } = NqEvent.UIEVENT;

/** A longer list tells where it ends. */
const SHORT_LIST = 10;
/** Room below the lines in which the end mark would be lost, in design pixels. */
const FREE_ROOM = 100;

/** The backlog: what the reader was shown, opened at the newest line. */
export class StoryBackScript extends MenuPageScript {
  storyData: StoryRow[] = [];
  /** The voice that was asked for last. */
  private _voice?: AudioItem | null;

  override onDestory(): void {
    this.storyData = [];
    const channel = AudioMgr.getInstance().audioList[AudioMgr.VOICE1];
    // By now the story may be speaking there again.
    if (this._voice && channel.currentAudio === this._voice) channel.stop();
  }

  getFileList(): NqInfiniteList | undefined {
    return this.part<NqInfiniteList>('fileList');
  }

  getStoryBackSV(): NqScrollView | undefined {
    return this.part<NqScrollView>('storyBackSV');
  }

  getStoryOverIcon(): NqSprite | undefined {
    return this.part('storyOverIcon');
  }

  override initView(): void {
    const list = this.getFileList();
    if (!list) return;
    list.once(LOAD_COMPLETE, () => {
      this.getStoryBackSV()?.moveToBottom();
      // A plain list doesn't move by itself.
      list.moveToBottom?.();
    });
    list.once('render', () => {
      const [area, mark] = [this.getStoryBackSV(), this.getStoryOverIcon()];
      if (area && mark) mark.visible = area.height - list.height < FREE_ROOM;
    });
    this.fillRows(list, row => this.storyData[row]);
    this.refreshData();
  }

  override registEvents(): void {
    super.registEvents();
    this.getFileList()?.addEventListener(SELECT_ITEM, this.playVoice, this);
  }

  refreshData(): void {
    const rows = ReplayViewData.instance.getAllData().map(storyRow);
    this.storyData = rows.filter(row => row !== null);
    this.owner.showParts({ emptyLabel: this.storyData.length === 0 });
    if (this.storyData.length > SHORT_LIST) this.storyData.push({ type: RowType.END, text: '', name: '' });
    this.getFileList()!.numItems = this.storyData.length;
  }

  /** Lets a line be heard once more. Whatever speaks still is cut, and its line waits no longer. */
  playVoice(row: number): void {
    const { voice } = this.storyData[row] ?? {};
    if (!voice) return;
    const audio = AudioMgr.getInstance();
    const channel = audio.audioList[AudioMgr.VOICE1];
    channel.over();
    audio.play(AudioMgr.VOICE1, upper.fileMap?.findSound(voice) ?? voice, 1, false, true);
    this._voice = channel.currentAudio;
  }
}
