import { CErrorType } from '../../interface/CultivateInterface';
import { AuthorLog } from './AuthorLog';
import { SystemError } from './SystemError';
import { SystemErrorWatch } from './SystemErrorWatch';

/** Tells the author of a function or an event list that a script names and the work doesn't have. */
export function reportMissing(type: string, id: unknown): void {
  AuthorLog.tell(`未找到${type}`, id);
  const missing = { type, id: id as string | number };
  SystemErrorWatch.instance.throwError(new SystemError(CErrorType.FUNC_ERROR, missing));
}
