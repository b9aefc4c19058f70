import { rt } from '../runtime/globals';
import { higher } from '../runtime/higher';
import type { IMain } from './IMain';

/** The main story and those that it has called; only the last one runs. */
export class IStoryList {
  storyList: IMain[] = [];

  get length(): number {
    return this.storyList.length;
  }

  get currentStory(): IMain {
    return this.storyList[this.storyList.length - 1];
  }

  addStory(story: IMain): void {
    this.storyList.push(story);
  }

  /** One frame. A story that ends gives way to the one that called it at once. */
  update(): void {
    if (this.length) this.currentStory.update();
    // The step may have led back to the title, which has a stack of its own, or out of the player.
    while (rt.tv?.storyList === this) {
      if (this.length && !this.currentStory.isFinish()) return;
      this.storyList.pop();
      if (!this.length) {
        higher.backToMainMenu();
        return;
      }
      this.currentStory.update();
    }
  }

  /** Links each story to the one above it, so that the first can save them all. */
  saveData(): void {
    this.storyList.forEach((story, level) => {
      story.subStory = this.storyList[level + 1] ?? null;
    });
  }

  /** Takes the stories that hang on the main one, and ends their links. */
  loadData(): void {
    this.storyList = [];
    for (let story: IMain | null = rt.tv.inter; story; ) {
      const above: IMain | null = story.subStory;
      this.storyList.push(story);
      story.subStory = null;
      story = above;
    }
  }
}
