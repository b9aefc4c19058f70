import { type AlertText, CErrorType } from '../../interface/CultivateInterface';
import { upper } from '../../upper';

type MissingKind = (typeof CErrorType)[keyof typeof CErrorType];

/** What an author's scene lacks: `type` says what it is, `id` is its number in the work. */
interface Missing {
  type: string;
  id: string | number;
}

/** Shows authors, on the preview page, what their scenes lack. Scripts go on without waiting for the reader. */
export class SystemErrorWatch {
  private static _instance?: SystemErrorWatch;
  private _isOpen = false;

  static get instance(): SystemErrorWatch {
    SystemErrorWatch._instance ??= new SystemErrorWatch();
    return SystemErrorWatch._instance;
  }

  open(): void {
    this._isOpen = true;
  }

  close(): void {
    this._isOpen = false;
  }

  show(kind: MissingKind, missing: Missing): void {
    if (this._isOpen && upper.normalAlert) {
      upper.mainManager?.errAlert(upper.normalAlert, textOf(kind, missing));
    }
  }

  dispose(): void {
    SystemErrorWatch._instance = undefined;
  }
}

function textOf(kind: MissingKind, { type, id }: Missing): AlertText {
  return kind === CErrorType.CREATE_NODE_ERROR
    ? { title: `未找到${type}控件`, tipText: `控件编号${id}` }
    : { title: `未找到${type}`, tipText: `函数编号${id}` };
}
