import { SALInterface } from '../sal/SALInterface';
import type { LDisplayObject } from './LDisplayObject';

/** The action that each node is in. */
const actions = new WeakMap<LDisplayObject, object>();

/**
 * Begins a fade, move or zoom in place of the one that was begun here before. Hosts may run both side by side, and the
 * longer one has the last word then. Of the old one nobody hears any more. Where it still runs, the node's other actions
 * end with it.
 */
export function actAnew(node: LDisplayObject, begin: (end: () => void) => void, done?: () => void): void {
  if (actions.has(node)) SALInterface.SAL_stopElementAction(node.container);
  const action = {};
  actions.set(node, action);
  begin(() => {
    // Some hosts call back for what was stopped, too.
    if (actions.get(node) !== action) return;
    actions.delete(node);
    done?.();
  });
}
