import { HTTPURL } from '../../../config/HTTPURL';
import { Wish } from '../../../sal/Wish';
import type { RequestCallback } from '../../../utils/ErrorRequest';
import { askInPassing } from '../../../utils/request';
import { UNREACHED } from '../../../utils/requestStatus';
import { ProjectMgr } from '../../data/ProjectMgr';
import { UserMgr } from '../../data/UserMgr';
import type { ExButton } from './ExButton';

/** The code of an answer that has what was asked for. */
const ANSWERED = 2000;

/** How many readers chose an option, as the platform tells it. Numbers may come as texts. */
interface ShareEntry {
  i_id: number | string;
  /** 1: this reader has chosen the option before. */
  status: number | string;
  percentage: number | string;
}

export interface SharesReply {
  message?: { code?: number | string };
  data?: ShareEntry[];
}

type TakeShares = (reply: SharesReply | null | undefined) => void;

/** How many readers took which option of a choice: the platform counts them. */
export class ReaderShares {
  private _wish?: Wish;

  /** The node that holds the choice. */
  constructor(private readonly _sid: string) {}

  /**
   * Asks for the shares. The first request lets an expired login be found out before it counts. Options don't wait long
   * for them: what comes later is for `late`, until the reader chooses.
   */
  ask(done: TakeShares, late?: TakeShares): void {
    this.end();
    const probe = `${HTTPURL.GET_CRYSTAL}?token=${encodeURIComponent(UserMgr.token)}`;
    const answer = firstOf(
      (_status, reply) => done(reply),
      (_status, reply) => late?.(reply),
    );
    const ask = () =>
      askInPassing(
        HTTPURL.GET_OPUS_OPTION_PERCENTAGE,
        'post',
        (...reply) => {
          if (late && this._wish === wish) this._follow(reply[0]);
          answer(...reply);
        },
        this._form,
      );
    const wish = new Wish(ask);
    this._wish = wish;
    askInPassing(probe, 'get', firstOf(ask));
  }

  /** Nobody is to see them any more. */
  end(): void {
    this._wish?.end();
    this._wish = undefined;
  }

  /** Counts the reader's choice. */
  count({ exData }: ExButton, done: () => void): void {
    const form = { ...this._form, i_id: exData.i_id };
    askInPassing(HTTPURL.ADD_OPUS_OPTION_PERCENTAGE, 'post', firstOf(done), form);
  }

  /** Gives the options their shares; an answer without any changes nothing. */
  static apply(reply: SharesReply | null | undefined, buttons: readonly ExButton[]): void {
    if (Number(reply?.message?.code) !== ANSWERED) return;
    for (const button of buttons) {
      const entry = reply?.data?.find(({ i_id }) => String(i_id) === String(button.exData.i_id));
      if (!entry) continue;
      if (Number.parseInt(String(entry.status), 10) === 1) button.isSelected = true;
      button.progress = Number.parseInt(String(entry.percentage), 10) || 0;
    }
  }

  private _follow(status: number): void {
    if (status === UNREACHED) this._wish?.lose();
    else {
      this._wish?.come();
      // The answer may be a late one, while the next request is on its way: nobody needs that any more.
      this._wish = undefined;
    }
  }

  private get _form(): { token: string; gindex: string; s_id: string } {
    return { token: UserMgr.token, gindex: ProjectMgr.wIndex, s_id: this._sid };
  }
}

/** Those who ask in passing may hear twice. */
function firstOf(first: RequestCallback, others?: RequestCallback): RequestCallback {
  let isFirst = true;
  return (...answer) => {
    const act = isFirst ? first : others;
    isFirst = false;
    act?.(...answer);
  };
}
