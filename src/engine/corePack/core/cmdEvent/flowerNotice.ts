import { CoreObserver } from '../../CoreObserver';
import { OperandSource, type Operation } from './operations';

const TOAST_TIME = 800;

/** Flowers are given on the reading platform only: conditions that ask for them tell the reader where. */
export function noticeFlowers(conditions?: Operation[] | null): void {
  const asks = conditions?.some(({ var_operate, var_operated }) =>
    [var_operate, var_operated].some(operand => operand?.c_type === OperandSource.FLOWERS),
  );
  if (asks) CoreObserver.instance.toast('请在Pelora平台使用鲜花', TOAST_TIME, 'center');
}
