import type { CaipAssetType, CaipChainId, Hex } from '@nembra/primitives';
import type { AmountsAndAsset, EvmTransactionData, FeeData, Quote, QuoteResponseV1 } from '../schemas';

/** Decimal strings: whole tokens, and their value in the user's currency and in US dollars if known. */
export type TokenAmountValues = { amount?: string; valueInCurrency?: string; usd?: string };
export type FiatValues = Omit<TokenAmountValues, 'amount'>;

/** The price of one whole token. */
export type AssetExchangeRate = { exchangeRate?: string; usdExchangeRate?: string };

export type QuoteMetadata = {
  /** Everything that leaves the account for the trade, including fees deducted from it. */
  sentAmount: TokenAmountValues;
  toTokenAmount: TokenAmountValues;
  minToTokenAmount: TokenAmountValues;
  /** How much one sent token returns. */
  swapRate?: string;
  gasFee: { total: TokenAmountValues };
  totalNetworkFee: TokenAmountValues;
  adjustedReturn: FiatValues;
  /** The sent value minus the received value after fees. */
  cost: FiatValues;
  priceImpact?: FiatValues;
  relayerFee?: TokenAmountValues;
  includedTxFees?: TokenAmountValues;
};

/** A quote as stored in the state, in submissions and in the history. */
export type QuoteResponse = QuoteResponseV1 & {
  /** The source chain. */
  chainId?: CaipChainId;
  /** Resets an old allowance that blocks the new approval. */
  resetApproval?: EvmTransactionData;
  /** The receiver that the user chose. */
  destWalletAddress?: string;
  /** The gas price that the network fee was estimated with. */
  feePerGasInDecGwei?: string;
} & Partial<QuoteMetadata>;

/** An amount of an asset with its value, in the format for screens. */
export type ValuedAmount = Partial<AmountsAndAsset> &
  FiatValues & {
    minAmount?: string;
    minAmountNormalized?: string;
    minAmountValueInCurrency?: string;
    minAmountUsd?: string;
  };

/** A loose record without its index signature. */
type Known<Loose> = { [Key in keyof Loose as string extends Key ? never : Key]: Loose[Key] };

/** A quote in the format for screens. Submit the original quote, not this one. */
export type BridgeQuote = Omit<Known<QuoteResponse>, 'quote'> & {
  quote: Omit<Known<Quote>, 'feeData' | 'priceData'> & {
    src: ValuedAmount;
    dest: ValuedAmount;
    feeData: { nembrabridge?: FeeData; network: ValuedAmount[]; relayer: ValuedAmount[]; txFee: ValuedAmount[] };
    /** `amount` is in percent, and absent without a known price. */
    priceData: { priceImpact: { amount?: string } & FiatValues };
  };
  original: QuoteResponse;
};

/** The sources for prices, in this order. */
export type RateState = {
  assetExchangeRates?: Record<string, AssetExchangeRate>;
  /** By the symbol of the chain's coin. */
  currencyRates?: Record<string, { conversionRate: number | null; usdConversionRate?: number | null }>;
  /** By hex chain id and token address, in the chain's coin. */
  marketData?: Record<Hex, Record<string, { price?: number; currency?: string }>>;
  /** Prices of non-EVM assets, in the user's currency. */
  conversionRates?: Record<CaipAssetType, { rate: string | number }>;
};
