import { type Element, ParentElement } from '../../host/scene/Element';
import { SpriteElement } from '../../host/scene/SpriteElement';
import { TextElement } from '../../host/scene/TextElement';
import { elementsAt } from '../../host/touch/elementsAt';
import { placeOf } from './seenElements';

/** Longer texts are cut off. */
const ENOUGH = 40;

/**
 * What a press at a point reaches, topmost first: the class of the player that listens, or the kind of element, then
 * what it shows and where it lies, such as `ExButton "Open it" (40, 900 to 1040, 1020)`.
 */
export const touchedAt = (canvas: Element, x: number, y: number): string[] =>
  elementsAt(canvas, x, y).map(element => {
    const { left, top, right, bottom } = placeOf(element, element.touchWidth, element.touchHeight);
    const [from, to] = [
      `${Math.round(left)}, ${Math.round(top)}`,
      `${Math.round(right)}, ${Math.round(bottom)}`,
    ];
    return `${[listenerOf(element), shownIn(element)].filter(Boolean).join(' ')} (${from} to ${to})`;
  });

function listenerOf({ kind, listeners }: Element): string {
  const { _list } = listeners as unknown as { _list: { caller: unknown }[] };
  const classes = _list
    .map(({ caller }) => caller?.constructor?.name)
    .filter(name => name && name !== 'Object');
  return classes[0] ?? kind;
}

/** Its text, else the file of its lowest picture. */
function shownIn(element: Element): string {
  const shown = withChildren(element);
  const text = shown.map(each => (each instanceof TextElement ? each.text : '')).join('');
  if (text) return `"${text.length > ENOUGH ? `${text.slice(0, ENOUGH)}…` : text}"`;
  const picture = shown.find(each => each instanceof SpriteElement && each.url);
  return picture ? (picture as SpriteElement).url.split('/').at(-1)! : '';
}

function withChildren(element: Element): Element[] {
  if (!element.visible) return [];
  return element instanceof ParentElement ? [element, ...element.children.flatMap(withChildren)] : [element];
}
