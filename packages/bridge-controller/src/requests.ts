import type { Hex } from '@nembra/primitives';
import type { QuoteStatusBackendValues } from './enums';
import type { Intent, QuoteResponseV1 } from './schemas';

// What the wallet asks the bridge API. In a query, booleans are "true" or "false" and a list is joined with ",".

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
  /** The account may run a batch of calls as one transaction. */
  gasIncluded7702: boolean;
  /** A relay may send the transactions, which then need no coin. */
  gasIncluded: boolean;
};

/** "GET /getTxStatus" */
export type TxStatusQuery = {
  bridgeId: string;
  srcChainId: string;
  destChainId: string;
  srcTxHash: string;
  /** The `requestId` of the quote. */
  requestId: string;
};

/** "POST /submitOrder". A second post of one order changes nothing and gives its status. */
export type SubmitOrderRequest = {
  id: Hex;
  srcChainId: number;
  requestId: string;
  protocol: string;
  userAddress: string;
  order: Intent['order'];
  signature: string;
};

/** "GET /getOrderStatus". An order that nobody knows is answered with status 404. */
export type OrderStatusQuery = { id: string; srcChainId: string; protocol: string };

/** "POST /updateQuoteStatus" */
export type QuoteStatusUpdateRequest = {
  /** The `quoteId` of the quote response, or the quote's `requestId` where it has none. */
  quoteId: string;
  status: QuoteStatusBackendValues;
  srcChainId: number;
  srcTxHash?: string;
};
