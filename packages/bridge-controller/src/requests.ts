import type { Hex } from '@nembra/primitives';
import type { QuoteStatusBackendValues } from './enums';
import type { Intent, QuoteResponseV1 } from './schemas';

// The requests to the bridge API. In a query, booleans are "true" or "false", and lists are joined with ",".

/** "GET /getQuote" and "GET /getQuoteStream" (server-sent events). */
export type QuoteQuery = {
  walletAddress: string;
  destWalletAddress: string;
  srcChainId: string;
  destChainId: string;
  srcTokenAddress: string;
  destTokenAddress: string;
  srcTokenAmount: string;
  insufficientBal: string;
  resetApproval: string;
  gasIncluded: string;
  gasIncluded7702: string;
  slippage?: string;
  fee?: string;
  aggIds?: string;
  bridgeIds?: string;
};

/** "POST /obtainGaslessBatch" */
export type BatchSellTradesRequest = {
  walletAddress: string;
  quotes: Pick<QuoteResponseV1, 'quoteId' | 'quote' | 'approval' | 'trade'>[];
  /** The account can run a batch of calls as one EIP-7702 transaction. */
  gasIncluded7702: boolean;
  /** A relay may send the transactions, which then need no coins for gas. */
  gasIncluded: boolean;
};

/** "GET /getTxStatus" */
export type TxStatusQuery = {
  bridgeId: string;
  srcChainId: string;
  destChainId: string;
  srcTxHash: string;
  /** The quote's `requestId`. */
  requestId: string;
};

/** "POST /submitOrder". Posting the same order again changes nothing and returns its status. */
export type SubmitOrderRequest = {
  id: Hex;
  srcChainId: number;
  requestId: string;
  protocol: string;
  userAddress: string;
  order: Intent['order'];
  signature: string;
};

/** "GET /getOrderStatus". An unknown order returns status 404. */
export type OrderStatusQuery = { id: string; srcChainId: string; protocol: string };

/** "POST /updateQuoteStatus" */
export type QuoteStatusUpdateRequest = {
  /** The response's `quoteId`, or else the quote's `requestId`. */
  quoteId: string;
  status: QuoteStatusBackendValues;
  srcChainId: number;
  srcTxHash?: string;
};
