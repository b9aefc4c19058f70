import type { OwnedGoods, SceneInterfaceFunc } from '../SceneInterfaceFunc';

/** What the platform says of a request; anything else is a failure. */
export const ReplyStatus = { SUCCESS: 1, FAILED: 0, NOT_LOGGED_IN: -2 } as const;

/** Amounts are absent when the platform gives none; the status says why. */
export type OnAmount = (amount: number | undefined, status: number) => void;

/** What the reader can spend in this work. */
export function askWorkBalance(requests: SceneInterfaceFunc, done: OnAmount): void {
  requests.getMyAccountMoney({}, ({ status, data }) => {
    done(status === ReplyStatus.SUCCESS ? Number(data!.coin_count) : undefined, status);
  });
}

/** What he can spend beside that. */
export function askGeneralBalance(requests: SceneInterfaceFunc, done: OnAmount): void {
  requests.getMyTotalConsumeMoney({}, ({ status, data }) => {
    done(status === ReplyStatus.SUCCESS ? Number(data!.coin2.coin_count) : undefined, status);
  });
}

/** How many units of goods he has. */
export function askOwned(requests: SceneInterfaceFunc, goods_id: unknown, done: OnAmount): void {
  requests.getUserHavePropNum({ goods_id }, ({ status, data }) => {
    done(status === ReplyStatus.SUCCESS ? unitsIn(data) : undefined, status);
  });
}

/** The platform lists nothing of which the reader has none. */
function unitsIn(owned?: OwnedGoods[]): number {
  return Number(Array.isArray(owned) ? owned[0]?.using_num : 0) || 0;
}
