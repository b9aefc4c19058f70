import { rt } from '../runtime/globals';
import { host } from '../runtime/host';

/** Begins a new game. Answers whether the first story is on its way; a work may lack it. */
export function startFirstStory(begun: () => void): boolean {
  const { data, storyList } = rt.tv;
  const { StartStoryId } = data.System;
  if (!data.hasStory(StartStoryId)) {
    host.SAL_alert('资源加载失败!');
    return false;
  }
  storyList.currentStory.jumpStory(StartStoryId, begun);
  return true;
}
