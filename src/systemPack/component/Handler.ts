import { type Callback, Handler as EngineHandler } from '../../engine/utils/Handler';

/** A callback with its receiver and, if wanted, an argument of its own. */
export class Handler extends EngineHandler {
  static cerate(caller: unknown, callBack: Callback | null, args?: unknown, once?: boolean): Handler {
    return new Handler(caller, callBack, args, once);
  }
}
