import type { CaipAssetType, CaipChainId, Hex } from '@nembra/primitives';
import type { AmountsAndAsset, EvmTransactionData, FeeData, Quote, QuoteResponseV1 } from '../schemas';

/** Decimal texts: whole tokens, and their worth in the user's currency and in US dollars where it is known. */
export type TokenAmountValues = { amount?: string; valueInCurrency?: string; usd?: string };
export type FiatValues = Omit<TokenAmountValues, 'amount'>;

/** What one whole token costs. */
export type AssetExchangeRate = { exchangeRate?: string; usdExchangeRate?: string };

export type QuoteMetadata = {
  /** All that leaves the account for the trade, with the fees that are taken from it. */
  sentAmount: TokenAmountValues;
  toTokenAmount: TokenAmountValues;
  minToTokenAmount: TokenAmountValues;
  /** What one sent token brings. */
  swapRate?: string;
  gasFee: { total: TokenAmountValues };
  totalNetworkFee: TokenAmountValues;
  adjustedReturn: FiatValues;
  /** What is sent less what is received after fees. */
  cost: FiatValues;
  priceImpact?: FiatValues;
  relayerFee?: TokenAmountValues;
  includedTxFees?: TokenAmountValues;
};

/** A quote as the state, a submission and the history hold it. */
export type QuoteResponse = QuoteResponseV1 & {
  /** The source chain. */
  chainId?: CaipChainId;
  /** Takes back an allowance that stands in the way of the new one. */
  resetApproval?: EvmTransactionData;
  /** Who was chosen to receive. */
  destWalletAddress?: string;
  /** With which the network fee was estimated. */
  feePerGasInDecGwei?: string;
} & Partial<QuoteMetadata>;

/** An amount of an asset with its worth, as screens read it. */
export type ValuedAmount = Partial<AmountsAndAsset> &
  FiatValues & {
    minAmount?: string;
    minAmountNormalized?: string;
    minAmountValueInCurrency?: string;
    minAmountUsd?: string;
  };

/** A loose record without the keys that nobody has named. */
type Known<Loose> = { [Key in keyof Loose as string extends Key ? never : Key]: Loose[Key] };

/** A quote as screens read it. The one that it was made from is what gets submitted. */
export type BridgeQuote = Omit<Known<QuoteResponse>, 'quote'> & {
  quote: Omit<Known<Quote>, 'feeData' | 'priceData'> & {
    src: ValuedAmount;
    dest: ValuedAmount;
    feeData: { nembrabridge?: FeeData; network: ValuedAmount[]; relayer: ValuedAmount[]; txFee: ValuedAmount[] };
    /** `amount` is in percent, and absent where no price is known. */
    priceData: { priceImpact: { amount?: string } & FiatValues };
  };
  original: QuoteResponse;
};

/** Where prices are looked up. The first entry wins. */
export type RateState = {
  assetExchangeRates?: Record<string, AssetExchangeRate>;
  /** By the symbol of a chain's coin. */
  currencyRates?: Record<string, { conversionRate: number | null; usdConversionRate?: number | null }>;
  /** By hex chain id and token address, in units of the chain's coin. */
  marketData?: Record<Hex, Record<string, { price?: number; currency?: string }>>;
  /** Of assets outside the EVM, in the user's currency. */
  conversionRates?: Record<CaipAssetType, { rate: string | number }>;
};
