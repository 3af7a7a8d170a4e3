import type { Hex } from '@nembra/primitives';
import type { OrderPreview } from '../types/account';

/** An order of which nobody knows yet what has become of it. It holds no signature, and lets nobody send one. */
export type UnsettledOrder = {
  orderId: Hex;
  /** In milliseconds. */
  sentAt: number;
  preview: Pick<
    OrderPreview,
    'fees' | 'marketId' | 'maxAmountSpent' | 'minAmountReceived' | 'outcomeTokenId' | 'side' | 'tickSize'
  >;
};

/** Where they are kept, by owner. The app can be killed at any time, and must not pay twice then. */
export type UnsettledOrders = {
  read(ownerAddress: string): UnsettledOrder | undefined;
  /** Resolves once it is on the disk. */
  write(ownerAddress: string, order: UnsettledOrder | undefined): Promise<void>;
};

/** What was filled of an order whose placement had been given up. */
export type LateOrder = {
  ownerAddress: Hex;
  preview: UnsettledOrder['preview'];
  spentAmount: number;
  receivedAmount: number;
};

/** Within this time a gateway may still hand on what it has swallowed. */
const LATE_MS = 60_000;
/** So long an order that is the same again is taken for a retry, while its maker has not heard what became of the first. */
const RETRY_MS = 300_000;

export const canStillComeIn = ({ sentAt }: UnsettledOrder): boolean => Math.abs(Date.now() - sentAt) < LATE_MS;

export const isRetryOf = (earlier: UnsettledOrder, preview: OrderPreview): boolean =>
  Math.abs(Date.now() - earlier.sentAt) < RETRY_MS &&
  (['outcomeTokenId', 'side', 'maxAmountSpent'] as const).every((name) => earlier.preview[name] === preview[name]);
