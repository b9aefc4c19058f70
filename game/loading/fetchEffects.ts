import { fileListFato } from '../runtime/files';
import { rt } from '../runtime/globals';
import { host } from '../runtime/host';

/** Fetches sounds by their work paths, one after another, since the first is needed first. Nobody waits for them. */
export function fetchEffects([next, ...later]: string[]): void {
  const { tv } = rt;
  const goOn = () => {
    if (rt.tv === tv && later.length > 0) fetchEffects(later);
  };
  const address = fileListFato(next);
  if (address) host.SAL_preload(rt.g, [address], goOn, undefined, true);
  else goOn();
}
