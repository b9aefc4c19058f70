import type { OrderedGoods, SceneInterfaceFunc } from '../SceneInterfaceFunc';
import { SALInterface } from '../sal/SALInterface';
import { askOwned, ReplyStatus } from './account';
import type { Gains } from './goods';

/** An order as the automatic save has it. */
export interface OrderRecord {
  /** When it was made, in milliseconds since 1970: no other one has the same. */
  time: number;
  /** The work's number on the platform. */
  work: string;
  goods: OrderedGoods;
  /** How many of them the reader had before. */
  owned: number;
  gains: Gains;
  /** Absent as long as nobody knows. */
  isPaid?: boolean;
}

const ATTEMPTS = 4;
/** Milliseconds between two of them. */
const PAUSE = 2000;

/**
 * An order, which goes out once. When its answer gets lost, the goods that the reader has tell whether it was taken:
 * nobody pays twice, and nobody pays for nothing.
 */
export class GoodsOrder {
  /** The answer may still come. */
  private _isUnderWay = false;

  /** `onSettled` runs once it's known whether the reader has paid, after whoever waits for that. */
  constructor(
    readonly record: OrderRecord,
    private readonly _requests: SceneInterfaceFunc,
    private readonly _onSettled: () => void,
  ) {}

  get isPaid(): boolean | undefined {
    return this.record.isPaid;
  }

  /** Calls back with the platform's status, or with success where only the reader's goods tell of it. */
  send(done: (status: number) => void): void {
    this._isUnderWay = true;
    this._requests.buyGoods(this.record.goods, ({ status }) => {
      // Some hosts answer again.
      if (!this._isUnderWay) return;
      this._isUnderWay = false;
      const { SUCCESS, NOT_LOGGED_IN } = ReplyStatus;
      if (status === SUCCESS || status === NOT_LOGGED_IN)
        this._settle(status === SUCCESS, () => done(status));
      else this.clarify(isPaid => done(isPaid ? SUCCESS : status));
    });
  }

  /** The page that has sent it is gone, and the order may have been on its way until then. */
  resume(): void {
    SALInterface.SAL_setTimeout(() => this.clarify(() => {}), PAUSE);
  }

  /** Says whether the reader has paid, or nothing as long as that can't be known. */
  clarify(done: (isPaid?: boolean) => void, attempts = ATTEMPTS): void {
    const tell = () => done(this.isPaid);
    if (this.isPaid !== undefined) {
      tell();
      return;
    }
    const { goods, owned: before } = this.record;
    askOwned(this._requests, goods.goods_id, owned => {
      if (this.isPaid !== undefined) tell();
      else if (owned === undefined) {
        if (attempts > 1) SALInterface.SAL_setTimeout(() => this.clarify(done, attempts - 1), PAUSE);
        else tell();
      } else if (owned > before) this._settle(true, tell);
      // What hasn't arrived yet may still be taken.
      else if (this._isUnderWay) tell();
      else this._settle(false, tell);
    });
  }

  private _settle(isPaid: boolean, tell: () => void): void {
    this._isUnderWay = false;
    this.record.isPaid = isPaid;
    tell();
    this._onSettled();
  }
}
