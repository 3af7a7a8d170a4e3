import type { Hex } from '@nembra/primitives';
import type { UnsettledOrder } from '../polymarket/unsettledOrders';
import type { ActiveBuyOrder, PredictPositionRecord, SelectedPaymentToken } from './account';

/**
 * `isUnknown` is set until the venue has answered, and when the check failed: the region is not known to be blocked
 * then.
 */
export type PredictEligibility = { eligible: boolean; country?: string; isUnknown?: boolean };

/** Records are keyed by account address; compare the keys ignoring case. */
export type PredictControllerState = {
  /** Not eligible until the venue has confirmed it. */
  eligibility: PredictEligibility;
  lastError: string | null;
  lastUpdateTimestamp: number;
  /** In dollars. */
  balances: Record<string, { balance: number; validUntil: number }>;
  claimablePositions: Record<string, PredictPositionRecord[]>;
  /** The outcomes of the latest claim. Others wait until they are resolved on chain. */
  claimedOutcomeIds: Record<string, string[]>;
  /** "pending", then the id of the batch. */
  pendingDeposits: Record<string, string>;
  pendingClaims: Record<string, string>;
  withdrawTransaction: { amount: number } | null;
  activeBuyOrders: Record<string, ActiveBuyOrder>;
  /** Null means paying from the balance at the venue. */
  selectedPaymentToken: SelectedPaymentToken | null;
  /** Orders that were sent, and whose result is not known yet. */
  unsettledOrders: Record<string, UnsettledOrder>;
  /** The wallet that holds an account's money and shares at the venue. */
  accountMeta: Record<string, { tradingWallet?: Hex }>;
};
