import { expect, it } from 'vitest';
import { NqOneWayLinkList } from './NqOneWayLinkList';

it('items leave in the order in which they came, also after the queue was empty', () => {
  const queue = new NqOneWayLinkList<string>();
  const left: string[] = [];
  queue.push('a');
  queue.push('b');
  left.push(queue.shift());
  queue.push('c');
  while (queue.count > 0) left.push(queue.shift());
  queue.push('d');
  left.push(queue.shift());
  expect([left.join(''), queue.count]).toEqual(['abcd', 0]);
});
