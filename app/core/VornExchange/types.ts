import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig, VornWalletPurchase } from '@nembra/vorn-protocol';
import type { VornExchangeQuote } from '~/util/vorn/exchange';

export type VornExchangeContext = { config: VornPublicConfig; wallet: Hex };

export type VornExchangeState = {
  /** The exchange contract's quote for the last requested amount. */
  quote?: VornExchangeQuote;
  quoteError?: Error;
  isQuoting: boolean;
  /** Used when there is no exchange contract. */
  purchase?: VornWalletPurchase;
  action?: 'buy' | 'cancel';
  /** The current transaction of the purchase. */
  stage?: 'approval' | 'buy' | 'payment';
  error?: Error;
  /** A purchase that is on chain. */
  bought?: { vornRaw: string; txHash: string };
  /** The amount that the exchange may still take from the wallet, because it was approved and nothing was bought. */
  allowedRaw?: string;
  /** Whether a transaction was sent whose outcome is still unknown. */
  isPending: boolean;
};
