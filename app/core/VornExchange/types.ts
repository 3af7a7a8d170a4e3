import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig, VornWalletPurchase } from '@nembra/vorn-protocol';
import type { VornExchangeQuote } from '~/util/vorn/exchange';

export type VornExchangeContext = { config: VornPublicConfig; wallet: Hex };

export type VornExchangeState = {
  /** Of the exchange contract, for the amount that was asked for last. */
  quote?: VornExchangeQuote;
  quoteError?: Error;
  isQuoting: boolean;
  /** Where there is no exchange contract. */
  purchase?: VornWalletPurchase;
  action?: 'buy' | 'cancel';
  /** Which of its transactions the purchase is at. */
  stage?: 'approval' | 'buy' | 'payment';
  error?: Error;
  /** A purchase that is in the chain. */
  bought?: { vornRaw: string; txHash: string };
  /** What the exchange may still take from the wallet: it was allowed, and nothing was bought. */
  allowedRaw?: string;
  /** A transaction was sent whose outcome nobody knows yet. */
  isPending: boolean;
};
