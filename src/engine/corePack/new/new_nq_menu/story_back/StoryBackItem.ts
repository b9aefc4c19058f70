import { charactersOf } from '../../../../root/textMarkup';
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
export class StoryBackItem extends RowItem<StoryRow> {
  override onAddToStage(): void {
    this.noticeLoadComplete();
  }

  /** Call it once: it builds the line. */
  override renderData({ type, text, name, voice }: StoryRow): void {
    this.skinName = SKINS[type];
    this.writeParts({ roleFirstNameLabel: charactersOf(name)[0] ?? '', roleNameLabel: name });
    const words = this.part<NqStoryLabel>('talkValueLabel');
    const button = this.part('voiceBtn');
    if (voice) button?.click(this.notifyClickItem, this);
    // A hidden one would still count for the size of the row.
    else button?.dispose();
    if (!words) return;
    if (voice && button) words.maxWidth -= button.width;
    words.text = text;
    words.showStory();
  }
}
