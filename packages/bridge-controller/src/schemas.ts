import {
  AddressSchema,
  AssetIdSchema,
  CaipChainIdSchema,
  ChainNumberSchema,
  DecimalsSchema,
  detail,
  type Hex,
  isHex,
  LabelSchema,
  readAmount,
} from '@nembra/primitives';
import * as v from 'valibot';
import {
  ActionTypes,
  BaseQuoteStatusUpdateErrorTypes,
  BatchSellTransactionType,
  FeatureId,
  IntentOrderStatus,
  QuoteStatusBackendValues,
  QuoteStatusUpdateBackendOnChainMismatchTypes,
  QuoteStreamCompleteReason,
  StatusTypes,
  TokenFeatureType,
} from './enums';

// The answers of the bridge API. The local back ends use the same formats.

const LONGEST_FIGURE = 400;
const LONGEST_DATA = 200_000;
const LONGEST_TEXT = 2_000;
const MOST_ENTRIES = 50;

const isDigits = (value: unknown): value is string => typeof value === 'string' && /^\d{1,78}$/.test(value);

/** A whole number in smallest units that fits a chain's integers. */
export const PositiveNumberStringSchema = v.custom<string>(
  (value) => isDigits(value) && readAmount(value) !== undefined,
  'NumberString',
);
export const TruthyDigitStringSchema = v.pipe(v.string(), v.maxLength(78), v.regex(/^\d+$/));
export const FloatStringSchema = v.custom<string>(isFloatString, 'FloatString');
export const StrictHexStruct = v.custom<Hex>((value) => isHex(value) && value.length <= LONGEST_DATA, 'StrictHex');

/** `FloatStringSchema` accepts strings that are not numbers. */
const FigureTextSchema = v.pipe(
  FloatStringSchema,
  v.check((text) => Number.isFinite(Number(text))),
);
const TextSchema = v.pipe(v.string(), v.maxLength(LONGEST_TEXT));
const IdSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(200));
const DataSchema = v.pipe(v.string(), v.maxLength(LONGEST_DATA));
const CallDataSchema = v.custom<Hex>(
  (value) =>
    typeof value === 'string' && value.length <= LONGEST_DATA && value.length % 2 === 0 && /^0x[\da-f]*$/i.test(value),
  'CallData',
);
const WeiSchema = v.custom<Hex>((value) => isHex(value) && readAmount(value) !== undefined, 'Wei');
const GasSchema = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(1_000_000_000));
const FeePerGasSchema = v.custom<string>((value) => readAmount(value) !== undefined, 'FeePerGas');
const SecondsSchema = v.pipe(v.number(), v.minValue(0), v.maxValue(31_536_000));

/** A chain in the bridge API's format: `formatChainIdToDec` returns its number. */
const BridgeChainIdSchema = ChainNumberSchema;

export const BridgeAssetSchema = v.looseObject({
  /** The zero address, like any `slip44` asset id, stands for the chain's native coin. */
  address: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  assetId: AssetIdSchema,
  chainId: BridgeChainIdSchema,
  symbol: LabelSchema,
  name: LabelSchema,
  decimals: DecimalsSchema,
  iconUrl: detail(v.nullable(TextSchema)),
});
export type BridgeAsset = v.InferOutput<typeof BridgeAssetSchema>;

const BridgeAssetV2Schema = v.looseObject({
  assetId: AssetIdSchema,
  symbol: LabelSchema,
  name: LabelSchema,
  decimals: DecimalsSchema,
  iconUrl: detail(v.nullable(TextSchema)),
});

export const AmountsAndAssetSchema = v.looseObject({
  amount: PositiveNumberStringSchema,
  asset: BridgeAssetV2Schema,
  normalizedAmount: v.optional(FloatStringSchema),
  usd: v.optional(v.union([FloatStringSchema, TextSchema])),
  valueInCurrency: v.optional(FloatStringSchema),
});
export type AmountsAndAsset = v.InferOutput<typeof AmountsAndAssetSchema>;

export const StepSchema = v.looseObject({
  action: v.enum(ActionTypes),
  srcChainId: BridgeChainIdSchema,
  destChainId: v.optional(BridgeChainIdSchema),
  srcAsset: v.optional(BridgeAssetSchema),
  destAsset: v.optional(BridgeAssetSchema),
});
export const RefuelDataSchema = StepSchema;

const AssetOnlySchema = v.pick(AmountsAndAssetSchema, ['asset']);
export const StepSchemaV2 = v.looseObject({
  action: v.enum(ActionTypes),
  src: AssetOnlySchema,
  dest: AssetOnlySchema,
});

export const IntentOrderSchema = v.looseObject({
  sellToken: StrictHexStruct,
  buyToken: StrictHexStruct,
  receiver: v.optional(StrictHexStruct),
  /** In seconds since the epoch. */
  validTo: v.union([TruthyDigitStringSchema, v.number()]),
  appData: TextSchema,
  appDataHash: StrictHexStruct,
  feeAmount: TruthyDigitStringSchema,
  kind: v.picklist(['sell', 'buy']),
  partiallyFillable: v.boolean(),
  sellAmount: v.optional(TruthyDigitStringSchema),
  buyAmount: v.optional(TruthyDigitStringSchema),
  from: v.optional(StrictHexStruct),
});

export const IntentSchema = v.looseObject({
  protocol: TextSchema,
  order: IntentOrderSchema,
  settlementContract: v.optional(StrictHexStruct),
  typedData: v.looseObject({
    types: v.record(v.string(), v.array(v.object({ name: TextSchema, type: TextSchema }))),
    primaryType: TextSchema,
    domain: v.record(v.string(), v.any()),
    message: v.record(v.string(), v.any()),
  }),
});
export type Intent = v.InferOutput<typeof IntentSchema>;

/**
 * The only typed data that an order is signed with. `appData` is the order's `appDataHash`; the domain names the source
 * chain (`chainId`) and the settlement contract (`verifyingContract`).
 */
export const INTENT_ORDER_TYPES = {
  Order: [
    { name: 'sellToken', type: 'address' },
    { name: 'buyToken', type: 'address' },
    { name: 'receiver', type: 'address' },
    { name: 'sellAmount', type: 'uint256' },
    { name: 'buyAmount', type: 'uint256' },
    { name: 'validTo', type: 'uint32' },
    { name: 'appData', type: 'bytes32' },
    { name: 'feeAmount', type: 'uint256' },
    { name: 'kind', type: 'string' },
    { name: 'partiallyFillable', type: 'bool' },
  ],
} as const;

export const GaslessPropertiesSchema = v.looseObject({
  gasIncluded: v.optional(v.boolean()),
  gasIncluded7702: v.optional(v.boolean()),
  gasSponsored: v.optional(v.boolean()),
});

/** A fee that is already deducted from the requested or the received amount. */
const FeeDataSchema = v.looseObject({
  amount: PositiveNumberStringSchema,
  asset: BridgeAssetSchema,
  /** The product's own fee, in basis points. */
  quoteBpsFee: v.optional(v.number()),
  maxFeePerGas: v.optional(FeePerGasSchema),
  maxPriorityFeePerGas: v.optional(FeePerGasSchema),
});
export type FeeData = v.InferOutput<typeof FeeDataSchema>;

// This must not be an intersection: that would compare a trimmed name with the original one, and refuse the quote.
export const QuoteSchema = v.looseObject({
  requestId: IdSchema,
  bridgeId: IdSchema,
  bridges: v.pipe(v.array(IdSchema), v.maxLength(MOST_ENTRIES)),
  srcChainId: BridgeChainIdSchema,
  destChainId: BridgeChainIdSchema,
  srcAsset: BridgeAssetSchema,
  destAsset: BridgeAssetSchema,
  /** The traded amount after fees in the source token are deducted. Together they are the requested amount. */
  srcTokenAmount: PositiveNumberStringSchema,
  destTokenAmount: PositiveNumberStringSchema,
  minDestTokenAmount: PositiveNumberStringSchema,
  feeData: v.looseObject({
    nembrabridge: v.optional(FeeDataSchema),
    txFee: v.optional(FeeDataSchema),
  }),
  steps: v.pipe(v.array(StepSchema), v.maxLength(MOST_ENTRIES)),
  refuel: v.optional(RefuelDataSchema),
  priceData: v.optional(
    v.looseObject({
      /** In percent of the sent value; absent without a known price. */
      priceImpact: detail(v.union([v.pipe(v.number(), v.finite()), FigureTextSchema])),
    }),
  ),
  intent: v.optional(IntentSchema),
  ...GaslessPropertiesSchema.entries,
});
export type Quote = v.InferOutput<typeof QuoteSchema>;

const EvmTransactionDataSchema = v.looseObject({
  chainId: BridgeChainIdSchema,
  to: AddressSchema,
  from: AddressSchema,
  value: WeiSchema,
  data: CallDataSchema,
  gasLimit: v.nullish(GasSchema),
});
export type EvmTransactionData = v.InferOutput<typeof EvmTransactionDataSchema>;

const BitcoinTradeDataSchema = v.looseObject({
  unsignedPsbtBase64: v.pipe(DataSchema, v.nonEmpty()),
  inputsToSign: v.nullish(v.array(v.looseObject({}))),
});
const TronTradeDataSchema = v.looseObject({
  raw_data_hex: v.pipe(DataSchema, v.regex(/^[\da-f]+$/i)),
  visible: v.optional(v.boolean()),
  raw_data: v.nullish(v.looseObject({})),
});
const StellarTradeDataSchema = v.looseObject({ xdrBase64: v.pipe(DataSchema, v.nonEmpty()) });

/** One quote of "/getQuote", or of a "quote" event of "/getQuoteStream". */
export const QuoteResponseSchemaV1 = v.looseObject({
  featureId: v.optional(v.enum(FeatureId)),
  quoteId: v.optional(IdSchema),
  quote: QuoteSchema,
  estimatedProcessingTimeInSeconds: SecondsSchema,
  approval: v.optional(v.union([EvmTransactionDataSchema, TronTradeDataSchema])),
  /**
   * A string is a serialised Solana transaction. The trade of an intent is never sent; it only names the sender and the
   * settlement contract.
   */
  trade: v.union([
    EvmTransactionDataSchema,
    BitcoinTradeDataSchema,
    TronTradeDataSchema,
    StellarTradeDataSchema,
    DataSchema,
  ]),
  l1GasFeesInHexWei: v.optional(StrictHexStruct),
  nonEvmFeesInNative: v.optional(FigureTextSchema),
});
export type QuoteResponseV1 = v.InferOutput<typeof QuoteResponseSchemaV1>;

/** A "token_warning" event of the stream. */
export const TokenFeatureSchema = v.looseObject({
  feature_id: IdSchema,
  type: v.enum(TokenFeatureType),
  description: TextSchema,
});
export type TokenFeature = v.InferOutput<typeof TokenFeatureSchema>;

/** The "complete" event, the last one of every stream. */
export const QuoteStreamCompleteSchema = v.looseObject({
  quoteCount: v.number(),
  hasQuotes: v.boolean(),
  reason: v.optional(v.enum(QuoteStreamCompleteReason)),
  context: v.optional(v.record(v.string(), v.any())),
});
export type QuoteStreamComplete = v.InferOutput<typeof QuoteStreamCompleteSchema>;

/** The names of the stream's events; the data of each is JSON. */
export const QuoteStreamEvent = { QUOTE: 'quote', TOKEN_WARNING: 'token_warning', COMPLETE: 'complete' } as const;

export const SimulatedGasFeeLimitsSchema = v.looseObject({
  maxFeePerGas: StrictHexStruct,
  maxPriorityFeePerGas: StrictHexStruct,
});

/** The answer of "/obtainGaslessBatch". */
export const BatchSellTradesResponseSchema = v.looseObject({
  transactions: v.pipe(
    v.array(
      v.looseObject({
        ...EvmTransactionDataSchema.entries,
        ...SimulatedGasFeeLimitsSchema.entries,
        type: v.enum(BatchSellTransactionType),
      }),
    ),
    v.maxLength(MOST_ENTRIES),
  ),
  fee: v.optional(v.looseObject({ asset: BridgeAssetSchema, amount: PositiveNumberStringSchema })),
  ...GaslessPropertiesSchema.entries,
});
export type BatchSellTradesResponse = v.InferOutput<typeof BatchSellTradesResponseSchema>;

/** The answer of "/getTxStatus": the status of a transfer on both chains. */
export const StatusResponseSchema = v.looseObject({
  status: v.enum(StatusTypes),
  srcChain: v.looseObject({
    chainId: v.union([BridgeChainIdSchema, CaipChainIdSchema]),
    txHash: v.optional(IdSchema),
  }),
  destChain: v.optional(
    v.looseObject({
      chainId: v.union([BridgeChainIdSchema, CaipChainIdSchema]),
      txHash: v.optional(IdSchema),
      /** The received amount, in the destination token's smallest unit. */
      amount: v.optional(PositiveNumberStringSchema),
    }),
  ),
  /** The transaction that returned the money on the source chain. */
  refund: v.fallback(v.optional(v.looseObject({ txHash: v.optional(IdSchema) })), undefined),
});
export type StatusResponse = v.InferOutput<typeof StatusResponseSchema>;

/**
 * The answer of "/submitOrder" and "/getOrderStatus". An order's id is its EIP-712 digest, so the wallet knows it
 * before posting, and can request the status after a lost answer.
 */
export const IntentOrderStatusSchema = v.looseObject({
  id: StrictHexStruct,
  status: v.enum(IntentOrderStatus),
  /** The transaction that filled the order, on the source chain. */
  txHash: v.optional(StrictHexStruct),
  /** The received amount, in the bought token's smallest unit. */
  amount: v.optional(PositiveNumberStringSchema),
});
export type IntentOrderStatusResponse = v.InferOutput<typeof IntentOrderStatusSchema>;

const ErrorSchema = { statusCode: v.number(), message: TextSchema };
/** The refusal of "/updateQuoteStatus". A success has status 204 and no body. */
export const QuoteStatusUpdateResponseSchema = v.union([
  v.looseObject({
    ...ErrorSchema,
    type: v.enum(QuoteStatusUpdateBackendOnChainMismatchTypes),
    currentStatus: v.enum(QuoteStatusBackendValues),
    newStatus: v.enum(QuoteStatusBackendValues),
  }),
  v.looseObject({ ...ErrorSchema, type: v.enum(BaseQuoteStatusUpdateErrorTypes) }),
]);
export type QuoteStatusUpdateResponse = v.InferOutput<typeof QuoteStatusUpdateResponseSchema>;

/** The answer of "/getQuoteStatus". */
export const QuoteStatusGetResponseSchema = v.looseObject({ submittedTx: v.optional(StatusResponseSchema) });
export type QuoteStatusGetResponse = v.InferOutput<typeof QuoteStatusGetResponseSchema>;

function isFloatString(value: unknown): boolean {
  // Two simple patterns: a single one would backtrack heavily on a long string.
  if (typeof value !== 'string' || value.length > LONGEST_FIGURE) return false;
  return /^-*\d*(?:\.+\d+)?$/.test(value) && /\d$/.test(value);
}
