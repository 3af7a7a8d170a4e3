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

/**
 * The wallet that the workflows belong to, and the programme's configuration. `contextKey` changes with the wallet,
 * the chain and the network.
 */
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

/** A payment of the current order. `isRefused` if the back end does not accept it. */
export type VornOrderPayment = StoredVornPayment & { isRefused?: boolean };

/** A payment that the back end has not settled, for an order that has ended or was set aside. */
export type VornPaymentToReview = {
  orderId: string;
  /** The order's status. Undefined if it could not be loaded. */
  status?: string;
  /** Whether the back end does not know the order. */
  isUnknown?: boolean;
  /** Whether the back end does not accept it as a payment of the order. */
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
  /** Undefined until the first load. */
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
  /** Whether the stored workflows were loaded once. Until then it is unknown what is in progress. */
  isLoaded: boolean;
  /** Whether the last load has failed, so that older data is shown. */
  isOld: boolean;

  hasPendingOrderTransaction: boolean;
  /** The payments that were sent for the current order, by asset in upper case. */
  orderPayments: Record<string, VornOrderPayment>;
  /** The leg that is being paid. */
  payingLeg?: { assetId: string; position: number; count: number };
  /** A payment that arrived too late for its order. The user has to see it before there is another order. */
  expiredOrderPaymentTxHash?: string;
  hasArchivedPendingOrderTransaction: boolean;
  paymentsToReview: VornPaymentToReview[];

  hasPendingRedemptionTransaction: boolean;
  /** Whether the VORN has arrived, but the back end does not accept it for the redemption. */
  isRedemptionPaymentRefused?: boolean;
  /** In the smallest unit of VORN. A signed redemption keeps its amount. */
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
