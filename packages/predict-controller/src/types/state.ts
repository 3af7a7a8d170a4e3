import type { UnsettledOrder } from '../polymarket/unsettledOrders';
import type { ActiveBuyOrder, PredictPositionRecord, SelectedPaymentToken } from './account';

/** `isUnknown` until the venue has answered, and where the check itself has failed: neither says anything about the region. */
export type PredictEligibility = { eligible: boolean; country?: string; isUnknown?: boolean };

/** Records are keyed by the address of the account; compare them ignoring case. */
export type PredictControllerState = {
  /** Not eligible until the venue has said so. */
  eligibility: PredictEligibility;
  lastError: string | null;
  lastUpdateTimestamp: number;
  /** In dollars. */
  balances: Record<string, { balance: number; validUntil: number }>;
  claimablePositions: Record<string, PredictPositionRecord[]>;
  /** The questions of the latest claim. Others wait until the chain, too, has heard how they have ended. */
  claimedOutcomeIds: Record<string, string[]>;
  /** "pending", then the id of the batch. */
  pendingDeposits: Record<string, string>;
  pendingClaims: Record<string, string>;
  withdrawTransaction: { amount: number } | null;
  activeBuyOrders: Record<string, ActiveBuyOrder>;
  /** The balance at the venue pays where it is null. */
  selectedPaymentToken: SelectedPaymentToken | null;
  /** Orders that were sent, and of whose end nobody has heard. */
  unsettledOrders: Record<string, UnsettledOrder>;
  accountMeta: Record<string, Record<string, never>>;
};
