import { type AlertText, CErrorType } from '../../interface/CultivateInterface';
import { upper } from '../../upper';
import type { SystemError } from './SystemError';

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

  throwError(error: SystemError): void {
    const text = this._isOpen && textOf(error);
    if (text && upper.normalAlert) upper.mainManager?.errAlert(upper.normalAlert, text);
    error.clear();
  }

  dispose(): void {
    SystemErrorWatch._instance = undefined;
  }
}

function textOf({ type, data }: SystemError): AlertText | undefined {
  switch (type) {
    case CErrorType.CREATE_NODE_ERROR:
      return { title: `未找到${data?.type}控件`, tipText: `控件编号${data?.id}` };
    case CErrorType.FUNC_ERROR:
      return { title: `未找到${data?.type}`, tipText: `函数编号${data?.id}` };
  }
}
