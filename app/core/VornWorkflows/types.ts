import type { Hex } from '@nembra/primitives';
import type {
  VornClaimOrder,
  VornClaimQuote,
  VornOrder,
  VornOrderQuote,
  VornPointsBalance,
  VornPosition,
  VornPositionRelease,
  VornPublicConfig,
  VornRedemptionOrder,
  VornRedemptionQuote,
} from '@nembra/vorn-protocol';
import type { StoredVornLegTerms, StoredVornPayment } from '~/util/vorn/workflow-store';

/** Whose workflows these are, and by which rules. The key changes with the wallet, the chain and the network. */
export type VornWorkflowContext = { config: VornPublicConfig; wallet: Hex; contextKey: string };

export type VornWorkflowAction =
  | 'quote-order'
  | 'pay-order'
  | 'resume-order'
  | 'cancel-order'
  | 'release-position'
  | 'quote-claim'
  | 'confirm-claim'
  | 'quote-redemption'
  | 'pay-redemption'
  | 'clear-settlement';

/** The part of the screen that an error or a notice belongs to. */
export type VornWorkflowScope = 'order' | 'release' | 'claim' | 'redemption';

/** A payment of the current order. `isRefused` when the back end does not take it for one. */
export type VornOrderPayment = StoredVornPayment & { isRefused?: boolean };

/** A payment that was sent and that the back end has not settled, of an order that is over or set aside. */
export type VornPaymentToReview = {
  orderId: string;
  /** The order's status; nothing when it could not be read. */
  status?: string;
  /** The back end does not know the order. */
  isUnknown?: boolean;
  /** The back end does not take it for a payment of the order. */
  isRefused?: boolean;
  txHash: string;
  terms?: StoredVornLegTerms;
};

export type VornWorkflowState = {
  order?: VornOrder;
  orderQuote?: VornOrderQuote;
  release?: VornPositionRelease;
  claim?: VornClaimOrder;
  claimQuote?: VornClaimQuote;
  redemption?: VornRedemptionOrder;
  redemptionQuote?: VornRedemptionQuote;
  /** Nothing until they have been read. */
  positions?: VornPosition[];
  points?: VornPointsBalance;

  action?: VornWorkflowAction;
  error?: Error;
  errorAction?: VornWorkflowAction;
  errorSource?: 'load' | 'action';
  errorScope?: VornWorkflowScope;
  notice?: string;
  noticeScope?: VornWorkflowScope;
  isLoading: boolean;
  isRefreshing: boolean;
  /** Whether the stored workflows have been read once: until then nobody knows what is under way. */
  isLoaded: boolean;
  /** The last look has failed: what is shown is what was known before. */
  isOld: boolean;

  hasPendingOrderTransaction: boolean;
  /** Payments of the current order that were sent, by asset in capitals. */
  orderPayments: Record<string, VornOrderPayment>;
  /** The leg whose payment is being made, as long as that may take. */
  payingLeg?: { assetId: string; position: number; count: number };
  /** A payment of an order that has ended without it. It is to be looked at before there is another order. */
  expiredOrderPaymentTxHash?: string;
  hasArchivedPendingOrderTransaction: boolean;
  paymentsToReview: VornPaymentToReview[];

  hasPendingRedemptionTransaction: boolean;
  /** The VORN has arrived, and the back end does not take it for the redemption's. */
  isRedemptionPaymentRefused?: boolean;
  /** In raw VORN: a signed redemption keeps its amount. */
  redemptionLockedAmount?: string;
  redemptionPaymentId?: string;
  redemptionPaymentTransactionId?: string;
  redemptionPaymentTxHash?: string;
};

export class VornWorkflowTimeoutError extends Error {
  override readonly name = 'VornWorkflowTimeoutError';

  constructor() {
    super('The VORN service has not answered in time');
  }
}
