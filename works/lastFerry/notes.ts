/*
 * Builds a modal scene that shows a question over a column of cards and notes which card the
 * reader taps. Each card is built first with the actions that store the choice, and once all cards
 * exist it gets more, which clear the others away and play the page's exit.
 */
import { pause } from '../writer/flow';
import type { Scene } from '../writer/Scene';
import { sound } from '../writer/scenery';
import type { NumberValue } from '../writer/values';
import type { Work } from '../writer/Work';
import { group, label, picture } from '../writer/widgets';
import { type AppFrame, AppScreen } from './AppScreen';

export const NOTES_GROUND = '#d9a441';

/**
 * One numeral for each place, so there can be seven drafts at most.
 */
const ORDINALS = '一二三四五六七';

/** Her notes: the reader takes one of the drafts along. `taken` becomes its place, from 1. */
export function notesApp(
  work: Work,
  frame: AppFrame,
  question: string,
  drafts: readonly string[],
  taken: NumberValue,
): Scene {
  const scene = work.scene('备忘录', { isModal: true });
  const note = work.illustration('note.svg');
  const cards = drafts.map((draft, at) => {
    const card = group(
      { x: 50, y: 460 + at * 222, w: 1000, h: 200 },
      picture(note),
      label(`第${ORDINALS[at]}版`, { x: 44, y: 28, w: 900, size: 32, ink: '#a08a54' }),
      label(draft, { x: 44, y: 88, w: 912, size: 42, ink: '#262140' }),
    );
    return card.whenTapped(sound(frame.tap), taken.set(at + 1), card.zoomTo(1, 260, { from: 0.94 }));
  });
  const page = new AppScreen(
    scene,
    frame,
    { title: '备忘录', ground: NOTES_GROUND },
    label(question, { x: 60, y: 310, w: 980, size: 60 }),
    ...cards,
  );
  // A second pass, because every card needs to know the others, and they don't all exist during
  // the first.
  cards.forEach((card, at) => {
    const others = cards.filter((_other, place) => place !== at);
    card.whenTapped(
      ...others.map(other => other.fadeTo(0, 240)),
      card.moveTo({ y: 900 }, 420),
      pause(0.7),
      ...page.goes,
    );
  });
  return scene.begins(...page.comes);
}
