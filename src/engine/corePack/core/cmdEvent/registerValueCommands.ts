/*
 * Connects script codes with the classes that carry them out, by entering them into the shared
 * command registry. Nothing is entered on import; the exported function has to run before a script
 * with these commands is read. Whoever runs a command looks up its class by code, builds it with
 * the code and arguments, and calls init.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { Addiction } from './Addiction';
import { BreakEvent } from './BreakEvent';
import { CallFunction } from './CallFunction';
import { ClearList } from './ClearList';
import { CommentEvent } from './CommentEvent';
import { CompareIf } from './CompareIf';
import { commandRegistry } from './commandRegistry';
import { ListInsert } from './ListInsert';
import { ListLen } from './ListLen';
import { ListPop } from './ListPop';
import { ListPush } from './ListPush';
import { SetList } from './SetList';
import { SetMoney } from './SetMoney';
import { SetObj } from './SetObj';
import { SetString } from './SetString';
import { SetVar } from './SetVar';
import { WhileEvent } from './WhileEvent';

/** The commands that change values, and those that steer the story by them. */
export function registerValueCommands(): void {
  // The codes are distinct, so the order of the entries has no effect. A new value command needs
  // its line here to be found.
  commandRegistry
    .set(ScriptCode.SET_VAR, SetVar)
    .set(ScriptCode.SET_STRING, SetString)
    .set(ScriptCode.SET_MONEY, SetMoney)
    .set(ScriptCode.SET_OBJ, SetObj)
    .set(ScriptCode.SET_LIST, SetList)
    .set(ScriptCode.LIST_PUSH, ListPush)
    .set(ScriptCode.LIST_POP, ListPop)
    .set(ScriptCode.LIST_INSERT, ListInsert)
    .set(ScriptCode.LIST_LEN, ListLen)
    .set(ScriptCode.LIST_CLEAR, ClearList)
    .set(ScriptCode.COMPARE_IF, CompareIf)
    .set(ScriptCode.WHILE_EVENT, WhileEvent)
    .set(ScriptCode.BREAK_EVENT, BreakEvent)
    .set(ScriptCode.CALL_FUNCTION, CallFunction)
    .set(ScriptCode.COMMENT, CommentEvent)
    .set(ScriptCode.Addiction, Addiction);
}
