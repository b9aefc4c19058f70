/*
 * Fills in the codes of a text, passes the result through materialSrc and stores it under the
 * target's index. An operand of another kind than LIBRARY_TEXT leaves the library as it is, but
 * the command finishes all the same.
 */
import { replaceVTX } from '../../../utils/textCodes';
import { DataStore } from '../../data/DataStore';
import { MOST_CHARACTERS } from '../../data/valueRoom';
import { BaseEvent } from './BaseEvent';
import { materialSrc } from './materialRef';
import { OperandSource, type Operation } from './operations';

/** Writes a text, or the address of a picture, into the story's string library. */
export class SetString extends BaseEvent {
  init(): void {
    const { var_operate: target, var_operated }: Operation = this.argv.data;
    if (var_operated.c_type === OperandSource.LIBRARY_TEXT) {
      const text = replaceVTX(String(var_operated.c_value ?? ''), null, true, MOST_CHARACTERS);
      DataStore.instance.setValue(DataStore.QUERYSTR, target.c_value ?? '', materialSrc(text));
    }
    this.finish = true;
  }
}
