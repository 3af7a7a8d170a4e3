import { isYoungerThan } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { OrderPreview } from '../types/account';

/** An order whose result is not known yet. It contains no signature, so nobody can send it again with this. */
export type UnsettledOrder = {
  orderId: Hex;
  /** In milliseconds. */
  sentAt: number;
  preview: Pick<
    OrderPreview,
    | 'agreedAmount'
    | 'fees'
    | 'marketId'
    | 'maxAmountSpent'
    | 'minAmountReceived'
    | 'outcomeTokenId'
    | 'side'
    | 'tickSize'
  >;
};

/** Stores unsettled orders by owner, so that an order is not paid twice after the app was killed. */
export type UnsettledOrders = {
  read(ownerAddress: string): UnsettledOrder | undefined;
  /** Resolves once the order is on the disk. */
  write(ownerAddress: string, order: UnsettledOrder | undefined): Promise<void>;
};

/** The result of an order that was sent before the app restarted. The amounts are zero if nothing was filled. */
export type LateOrder = {
  ownerAddress: Hex;
  preview: UnsettledOrder['preview'];
  spentAmount: number;
  receivedAmount: number;
};

/** For this long a gateway may still pass on an order that it did not answer. */
export const LATE_MS = 60_000;
/** For this long an identical order counts as a retry, while the result of the first is unknown. */
const RETRY_MS = 300_000;

export const canStillComeIn = ({ sentAt }: UnsettledOrder): boolean => isYoungerThan(LATE_MS, sentAt);

export const isRetryOf = (earlier: UnsettledOrder, preview: OrderPreview): boolean =>
  isYoungerThan(RETRY_MS, earlier.sentAt) &&
  (['outcomeTokenId', 'side'] as const).every((name) => earlier.preview[name] === preview[name]) &&
  readAgreedAmount(earlier.preview) === readAgreedAmount(preview);

export const readAgreedAmount = ({ agreedAmount, maxAmountSpent }: UnsettledOrder['preview']): number =>
  agreedAmount ?? maxAmountSpent;
