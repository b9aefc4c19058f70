import { type Change, ChangeCode, type Comparison, ComparisonCode } from '../../../../../codec/ValueCode';
import { SALInterface } from '../../../sal/SALInterface';
import { wallTime } from '../../../sal/wallTime';
import { isOnWorkPage } from '../../../sal/workPage';
import { upper } from '../../../upper';
import { numberOf } from '../../../utils/expression';
import { NPromise } from '../../../utils/NPromise';
import { request } from '../../../utils/request';
import type { StoryReader } from '../../data/BaseDataStore';
import { DataStore } from '../../data/DataStore';
import { OperandSource } from './operations';
import { type RemoteOperand, type RemoteSource, UrlConfig } from './UrlConfig';

const OPERATORS: Record<number, string | undefined> = {
  [ChangeCode.ADD]: '+=',
  [ChangeCode.TAKE]: '-=',
  [ChangeCode.TIMES]: '*=',
  [ChangeCode.DIVIDE]: '/=',
  [ChangeCode.SET]: '=',
  [ChangeCode.REMAINDER]: '%=',
  [ComparisonCode.ABOVE]: '>',
  [ComparisonCode.AT_LEAST]: '>=',
  [ComparisonCode.BELOW]: '<',
  [ComparisonCode.AT_MOST]: '<=',
  [ComparisonCode.IS]: '==',
  [ComparisonCode.BOTH]: '&&',
  [ComparisonCode.EITHER]: '||',
  [ComparisonCode.IS_NOT]: '!=',
} satisfies Record<Change | Comparison, string>;

/** What a value counts as when its request failed; the others have none then. */
const VALUE_AFTER_FAILURE: Record<number, unknown> = {
  [OperandSource.TIPPED_CRYSTALS]: 0,
  [OperandSource.IS_FAVOURITE]: false,
  [OperandSource.IS_SHARED]: false,
};

/** Milliseconds until an account that says nothing is asked again. */
const PATIENCE = 8000;
/** How often it's asked while the platform can be reached and the account can't. */
const ATTEMPTS = 3;

/** An operand as scripts and system scenes hand it over; see `Operand`. */
interface AnyOperand {
  c_type: unknown;
  c_value?: unknown;
  key?: string;
}

/** A time in milliseconds has at least so many digits; one with fewer is in seconds. */
const DIGITS_OF_MILLISECONDS = 13;

/** Finds out what the operands of value commands and conditions are worth. */
export class DataOperator {
  /** The operator of a code; empty for a code that names none. */
  static getDataType(type: number): string {
    return OPERATORS[type] ?? '';
  }

  /** The value of an operand. All but those that a server or the reader's account answers are there at once. */
  static getDataVar(operand: AnyOperand, store?: StoryReader | null): NPromise {
    const source = Number(operand.c_type);
    if (UrlConfig.has(source) && (source === OperandSource.NETWORK_TIME || isOnWorkPage())) {
      return askServer(source, operand.c_value);
    }
    if (source >= OperandSource.TOTAL_CURRENCY && source <= OperandSource.WORK_CURRENCY) {
      return new NPromise(resolve => askAccount(source, resolve));
    }
    return new NPromise(resolve => resolve(localValue(source, operand, store ?? DataStore.instance)));
  }

  /** Asks the server for a value; `extra` goes along with the request. */
  static handleRequest(source: RemoteSource, extra?: Record<string, unknown>): NPromise {
    const remote = UrlConfig.of(source);
    Object.assign(remote.params, extra);
    return new NPromise((resolve, reject) => {
      DataOperator.syncRequest(remote).then(reply => {
        let value: unknown;
        try {
          value = DataOperator.searchByKey(remote.valueKey, reply);
        } catch (error) {
          reject(error);
          return;
        }
        resolve(value);
      }, reject);
    });
  }

  /** Follows names into a record. The last one may be missing, a record on the way may not. */
  static searchByKey(keys: string | string[] | null | undefined, data: unknown): unknown {
    if (!keys?.length) return undefined;
    const names = typeof keys === 'string' ? keys.split('.') : keys;
    return names.reduce((record, name) => (record as Record<string, unknown>)[name], data);
  }

  /** Gives the whole reply, or fails with its message. */
  static syncRequest({ url, method, params }: RemoteOperand): NPromise {
    return new NPromise((resolve, reject) => {
      const answered = (status: number, reply?: { message?: string }) =>
        status === 200 ? resolve(reply) : reject(reply?.message);
      // An expired login has to be heard of too, or the story would wait for ever.
      request(url, method, 'json', answered, params, null, true);
    });
  }
}

/** The whole number that a value begins with, as its text; not a number when it begins with none. */
export function wholeNumber(value: unknown): number {
  const text = String(value);
  return Number.parseInt(text, /^\s*[+-]?0x/i.test(text) ? 16 : 10);
}

function localValue(source: number, { c_value: value, key }: AnyOperand, store: StoryReader): unknown {
  const index = value as number;
  switch (source) {
    case OperandSource.NONE:
      return '';
    case OperandSource.SYSTEM:
    case OperandSource.SYSTEM_TEXT:
    case OperandSource.VALUE_BAR:
      return store.getValue('sysvar', index);
    case OperandSource.NUMBER:
      return store.getValue('var', index);
    case OperandSource.STRING:
      return store.getValue('string', index);
    case OperandSource.LIBRARY_TEXT:
      return String(store.getValue('queryString', index));
    case OperandSource.KEPT_NUMBER:
      return store.getValue('PlusVar', index);
    case OperandSource.PATH:
      // The values of an earlier moment have no paths.
      return DataStore.instance.getVal(key ?? '');
    case OperandSource.FIXED:
      return value;
    case OperandSource.WHOLE_NUMBER:
      return wholeNumber(value);
    case OperandSource.RANDOM:
      return randomNumber(String(value));
    case OperandSource.DEVICE_TIME:
      return partOfTime(wallTime(), value);
    case OperandSource.TIPPED_CRYSTALS:
    case OperandSource.ENDINGS_REACHED:
    case OperandSource.FLOWERS:
      return 0;
    case OperandSource.IS_FAVOURITE:
    case OperandSource.IS_SHARED:
      return false;
    case OperandSource.IS_ENDING_REACHED:
      return 'false';
  }
}

function randomNumber(range: string): number {
  const bounds = range.split('|').map(wholeNumber);
  const smallest = Math.min(...bounds);
  return smallest + Math.floor(Math.random() * (Math.max(...bounds) - smallest + 1));
}

/** A part of a time in milliseconds, in the device's time zone. */
function partOfTime(time: number, part: unknown): number | undefined {
  const date = new Date(time);
  switch (wholeNumber(part)) {
    case 0:
      return date.getFullYear();
    case 1:
      return date.getMonth() + 1;
    case 2:
      // Sunday is the seventh day.
      return date.getDay() || 7;
    case 3:
      return date.getDate();
    case 4:
      return date.getHours();
    case 5:
      return date.getMinutes();
    case 6:
      return date.getSeconds();
    case 7:
      return time;
    case 8:
      return date.getMilliseconds();
  }
}

function askServer(source: RemoteSource, value: unknown): NPromise {
  const extra = source === OperandSource.IS_ENDING_REACHED ? { node: value } : undefined;
  return new NPromise((resolve, reject) => {
    const fail = () => reject(VALUE_AFTER_FAILURE[source]);
    DataOperator.handleRequest(source, extra).then(answer => {
      if (source !== OperandSource.NETWORK_TIME) resolve(answer);
      else if (answer == null) fail();
      else resolve(partOfTime(inMilliseconds(answer), value));
    }, fail);
  });
}

function inMilliseconds(networkTime: unknown): number {
  return numberOf(networkTime) * (String(networkTime).length < DIGITS_OF_MILLISECONDS ? 1000 : 1);
}

/**
 * Finds out what the reader has. Without a connection the story waits, as it does for the server. An account that says
 * nothing, or can't be reached while the platform can, may never answer: asked a few times, it counts as empty.
 */
function askAccount(source: number, done: (balance?: number) => void): void {
  let isKnown = false;
  const take = (balance?: number) => {
    if (isKnown) return;
    isKnown = true;
    done(balance);
  };
  const ask = (attempts: number) => {
    let isGivenUp = false;
    const giveUp = () => {
      if (isKnown || isGivenUp) return;
      isGivenUp = true;
      if (attempts === 1) take(0);
      else
        whenConnected(() => {
          if (!isKnown) ask(attempts - 1);
        });
    };
    const timer = SALInterface.SAL_setTimeout(giveUp, PATIENCE);
    // What comes late counts all the same.
    readBalance(source, (balance, isLost) => {
      SALInterface.SAL_clearTimeout(timer);
      if (isLost) giveUp();
      else take(balance);
    });
  };
  ask(ATTEMPTS);
}

/** The platform's answer to anything does; until it comes the reader sees that the connection is lost. */
function whenConnected(goOn: () => void): void {
  DataOperator.handleRequest(OperandSource.NETWORK_TIME).then(goOn, goOn);
}

/** The reader's currency: all of it, what went to this work, or what is set apart for it; 0 unless the account says so. */
function readBalance(source: number, done: (balance: number, isLost?: boolean) => void): void {
  const account = upper.systemInterface;
  if (source === OperandSource.WORK_CURRENCY && isClientPreview()) done(0);
  else if (source === OperandSource.TOTAL_CURRENCY) {
    account.getMyTotalConsumeMoney({}, ({ status, data, isLost }) =>
      done(status === 1 ? data!.coin2.coin_count : 0, isLost),
    );
  } else if (source === OperandSource.GIVEN_CURRENCY) {
    account.getMyAccountAllMoney({}, ({ status, data, isLost }) =>
      done(status === 1 ? data!.num : 0, isLost),
    );
  } else {
    account.getMyAccountMoney({}, ({ status, data, isLost }) =>
      done(status === 1 ? data!.coin_count : 0, isLost),
    );
  }
}

function isClientPreview(): boolean {
  const source = upper.scriptDataMgr;
  return source !== undefined && source.CURRENT_PLAT === source.PLAT_CLIENTPREVIEW;
}
