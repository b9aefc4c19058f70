import { charactersOf } from '../../../../root/textMarkup';
import type { NqNode } from '../../components/Nq';
import type { NqLabel } from '../../new_nq_ui/NqLabel';
import type { NqSprite } from '../../new_nq_ui/NqSprite';
import type { NqStoryLabel } from '../../new_nq_ui/NqStoryLabel';
import { RowItem } from '../RowItem';
import { RowType, type StoryRow } from './storyRow';

const SKINS: Record<number, string> = {
  [RowType.TALK]: 'story_back_item_talk',
  [RowType.CHOICE]: 'story_back_item_diff',
  [RowType.CAPTION]: 'story_back_item_cg',
  [RowType.END]: 'story_back_item_tag',
};

/** A line of the backlog. Its voice can be heard once more. */
export class StoryBackItem extends RowItem {
  override onAddToStage(): void {
    this.noticeLoadComplete();
  }

  /** Call it once: it builds the line. */
  renderData({ type, text, name, voice }: StoryRow): void {
    this.skinName = SKINS[type];
    const [first, speaker] = [
      this._part<NqLabel>('roleFirstNameLabel'),
      this._part<NqLabel>('roleNameLabel'),
    ];
    if (first) first.text = charactersOf(name)[0] ?? '';
    if (speaker) speaker.text = name;
    const words = this._part<NqStoryLabel>('talkValueLabel');
    const button = this._part<NqSprite>('voiceBtn');
    if (voice) button?.click(this.notifyClickItem, this);
    // A hidden one would still count for the size of the row.
    else button?.dispose();
    if (!words) return;
    if (voice && button) words.maxWidth -= button.width;
    words.text = text;
    words.showStory();
  }

  private _part<Part extends NqNode>(id: string): Part | undefined {
    return this.getItemDic()?.get(id) as Part | undefined;
  }
}
