import type { Host } from '../Host';
import type { HostApi } from '../HostApi';
import { Element } from '../scene/Element';

export type TimeApi = Pick<
  HostApi,
  | 'SALAction'
  | 'SAL_runAction'
  | 'SAL_stopElementAction'
  | 'SAL_setTimeout'
  | 'SAL_setInterval'
  | 'SAL_clearTimeout'
  | 'SAL_clearInterval'
  | 'SAL_wallTime'
>;

/** Actions and timers. */
export function timeApi(host: Host): TimeApi {
  const { actions } = host;
  const { clock } = host.machine;
  const clear = (id?: number | null) => {
    if (id) clock.clear(id);
  };
  return {
    // A copy: callers may go on writing to their record.
    SALAction: description => ({ description: { ...description } }),
    SAL_runAction(element, action, onDone) {
      if (element instanceof Element && !element.destroyed) actions.run(element, action, clock.now(), onDone);
    },
    SAL_stopElementAction(element) {
      if (element instanceof Element) actions.stop(element);
    },
    SAL_setTimeout: (callback, delay = 0) => clock.setTimeout(() => callback?.(), delay),
    SAL_setInterval: (callback, period) => clock.setInterval(() => callback?.(), period),
    SAL_clearTimeout: clear,
    SAL_clearInterval: clear,
    SAL_wallTime: () => clock.wallTime(),
  };
}
