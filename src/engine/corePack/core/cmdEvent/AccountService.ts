/** An answer about the reader's account; `data` is there when `status` is 1. */
interface AccountAnswer<T> {
  status: number;
  /** A failure for want of a connection. */
  isLost?: boolean;
  data?: T;
}

type AccountRequest<T> = (request: object, callback: (answer: AccountAnswer<T>) => void) => void;

/** The reader's currency, in hundredths of a flower. */
export interface AccountService {
  /** All of it. */
  getMyTotalConsumeMoney: AccountRequest<{ coin2: { coin_count: number } }>;
  /** What the reader gave to this work. */
  getMyAccountAllMoney: AccountRequest<{ num: number }>;
  /** What is set apart for this work. */
  getMyAccountMoney: AccountRequest<{ coin_count: number }>;
}
