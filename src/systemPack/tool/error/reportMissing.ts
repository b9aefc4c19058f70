import { CErrorType } from '../../interface/CultivateInterface';
import { AuthorLog } from './AuthorLog';
import { SystemErrorWatch } from './SystemErrorWatch';

/** Tells the author of a function or an event list that a script names and the work doesn't have. */
export function reportMissing(type: string, id: unknown): void {
  AuthorLog.tell(`未找到${type}`, id);
  SystemErrorWatch.instance.show(CErrorType.FUNC_ERROR, { type, id: id as string | number });
}
