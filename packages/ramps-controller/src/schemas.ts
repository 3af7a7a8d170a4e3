/*
 * Valibot schemas turn the untyped JSON of the on-ramp API into typed values or refuse it. Small
 * building blocks for numbers, ids and texts are combined into the exported schemas for whole
 * answers. Fields the app can do without are wrapped in `detail`, and many lists in
 * `usableEntries`, so that one bad value costs as little as possible. What stands unwrapped is
 * required, so wrapping or unwrapping a field decides which answers can be read at all.
 */
import {
  AssetIdSchema,
  DecimalAmountSchema,
  DecimalsSchema,
  detail,
  FigureSchema,
  LabelSchema,
  PriceSchema,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import { RampsOrderStatus } from './orders';

// Numbers arrive as numbers or as strings.
const NumberSchema = v.pipe(
  v.union([v.number(), v.pipe(v.string(), v.regex(/^-?\d{1,40}(\.\d{1,40})?$/), v.transform(Number))]),
  FigureSchema,
);
/**
 * Text becomes a number before PriceSchema sees it: "12.50" is read as 12.5. Text such as "",
 * "1e5" or ".5" fails the pattern, although Number would accept it and turn "" into 0.
 */
const MoneySchema = v.pipe(NumberSchema, PriceSchema);
/**
 * The first option that accepts the value gives the result. NumberSchema's conversion of text is
 * not applied here, unlike in MoneySchema.
 */
const WholeAmountSchema = v.union([PriceSchema, DecimalAmountSchema]);
/**
 * Holds 1 to 500 characters. A longer id fails instead of being cut, since a shortened id would
 * name something else.
 */
const IdSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(500));
const TextSchema = v.pipe(v.string(), v.maxLength(5000));
/**
 * A missing or non-boolean flag counts as not supported: `{ sell: true }` is read as `{ buy:
 * false, sell: true }`.
 */
const SupportSchema = v.object({ buy: v.fallback(v.boolean(), false), sell: v.fallback(v.boolean(), false) });
/**
 * The four values belong together: without a width, for example, the logos fail as a whole.
 */
const LogosSchema = v.object({ light: TextSchema, dark: TextSchema, height: v.number(), width: v.number() });
const LinksSchema = usableEntries(v.object({ name: LabelSchema, url: v.pipe(v.string(), v.url()) }));

const CountryStateSchema = v.object({
  id: detail(IdSchema),
  stateId: detail(IdSchema),
  name: detail(LabelSchema),
  supported: detail(SupportSchema),
});
/**
 * A country needs at least one of its two identifiers; `{ isoCode: 'US' }` passes without an id.
 * The check belongs to the single entry, not to the list.
 */
export const CountriesSchema = usableEntries(
  v.pipe(
    v.object({
      id: detail(IdSchema),
      isoCode: detail(IdSchema),
      name: detail(LabelSchema),
      flag: detail(LabelSchema),
      currency: detail(IdSchema),
      phone: detail(v.object({ prefix: detail(LabelSchema), template: detail(LabelSchema) })),
      supported: detail(SupportSchema),
      states: detail(usableEntries(CountryStateSchema)),
    }),
    v.check(({ id, isoCode }) => Boolean(id ?? isoCode)),
  ),
);

/**
 * Only the asset id is required, because it identifies the token. A token without a symbol or
 * decimals still passes, so readers must handle their absence.
 */
const TokensListSchema = usableEntries(
  v.object({
    assetId: AssetIdSchema,
    chainId: detail(IdSchema),
    symbol: detail(LabelSchema),
    name: detail(LabelSchema),
    decimals: detail(DecimalsSchema),
    iconUrl: detail(TextSchema),
    tokenSupported: detail(v.boolean()),
  }),
);
export const TokensSchema = v.object({ topTokens: TokensListSchema, allTokens: TokensListSchema });

/**
 * Two levels of keys lead to a pair of amounts. Nothing inside is wrapped in `detail`, so one pair
 * without a `maxAmount` makes the whole record fail.
 */
const LimitsSchema = v.record(
  v.string(),
  v.record(v.string(), v.object({ minAmount: NumberSchema, maxAmount: NumberSchema })),
);
/**
 * These are plain entries rather than a schema, so that they can be spread into both a listed
 * provider and the provider inside an order. A change here affects both.
 */
const providerDetails = {
  environmentType: detail(TextSchema),
  description: detail(TextSchema),
  hqAddress: detail(TextSchema),
  links: detail(LinksSchema),
  logos: detail(LogosSchema),
};
export const ProvidersSchema = v.object({
  providers: usableEntries(
    v.object({
      ...providerDetails,
      id: IdSchema,
      name: LabelSchema,
      type: detail(IdSchema),
      supportedCryptoCurrencies: detail(v.record(v.string(), v.boolean())),
      limits: detail(v.object({ fiat: detail(LimitsSchema) })),
    }),
  ),
});

export const PaymentMethodsSchema = v.object({
  payments: usableEntries(
    v.object({
      id: IdSchema,
      name: LabelSchema,
      paymentType: detail(IdSchema),
      delay: detail(v.array(v.number())),
      disclaimer: detail(TextSchema),
      score: detail(v.number()),
      icon: detail(TextSchema),
    }),
  ),
});

/**
 * The URL is optional here, while BuyWidgetSchema requires it. An `orderId` of null is valid and
 * stays distinct from an absent one.
 */
const WidgetSchema = v.object({
  url: detail(TextSchema),
  browser: detail(IdSchema),
  orderId: detail(v.nullable(IdSchema)),
});
/**
 * A quote is unusable without its provider, payment method and both amounts. Fees and provider
 * information may be absent, so a missing fee must not be read as zero.
 */
const QuoteSchema = v.object({
  provider: IdSchema,
  quote: v.object({
    paymentMethod: IdSchema,
    amountIn: MoneySchema,
    amountOut: WholeAmountSchema,
    buyURL: detail(TextSchema),
    buyWidget: detail(WidgetSchema),
    isCustomAction: detail(v.boolean()),
    totalFees: detail(MoneySchema),
    providerFee: detail(MoneySchema),
    networkFee: detail(MoneySchema),
    cryptoTranslation: detail(v.object({ symbol: detail(LabelSchema), chainId: detail(IdSchema) })),
  }),
  providerInfo: detail(
    v.object({
      id: detail(IdSchema),
      name: detail(LabelSchema),
      type: detail(IdSchema),
      features: detail(v.object({ buy: detail(v.object({ userAgent: detail(TextSchema) })) })),
    }),
  ),
  metadata: detail(
    v.object({
      tags: detail(v.object({ isBestRate: detail(v.boolean()), isMostReliable: detail(v.boolean()) })),
      reliability: detail(v.number()),
    }),
  ),
});
/**
 * Custom actions must be an array, but their entries stay unchecked and typed as unknown. In
 * `sorted`, one invalid id fails that ranking as a whole, because the `ids` array is strict.
 */
export const QuotesSchema = v.object({
  success: usableEntries(QuoteSchema),
  sorted: usableEntries(v.object({ sortBy: IdSchema, ids: v.array(IdSchema) })),
  error: usableEntries(v.object({ provider: detail(IdSchema), error: detail(TextSchema) })),
  customActions: v.array(v.unknown()),
});

export const BuyWidgetSchema = v.object({
  url: v.pipe(v.string(), v.nonEmpty()),
  browser: detail(IdSchema),
  orderId: detail(v.nullable(IdSchema)),
});

export const CallbackSchema = v.object({ id: IdSchema });

const CurrencySchema = v.object({
  assetId: detail(IdSchema),
  symbol: detail(LabelSchema),
  name: detail(LabelSchema),
  decimals: detail(DecimalsSchema),
});
/**
 * The wider element type lets `includes` take any text. The list is built from the enum, so a
 * status added there is recognised by OrderSchema without a change here.
 */
const STATUSES: readonly string[] = Object.values(RampsOrderStatus);

/** An invalid optional field must not make the whole order unreadable. Only the status is required. */
export const OrderSchema = v.object({
  id: detail(IdSchema),
  providerOrderId: detail(IdSchema),
  provider: detail(v.object({ ...providerDetails, id: IdSchema, name: v.fallback(LabelSchema, '') })),
  walletAddress: detail(TextSchema),
  // Statuses that this version does not know are read as Unknown.
  status: v.pipe(
    v.string(),
    v.nonEmpty(),
    v.transform((status) => (STATUSES.includes(status) ? (status as RampsOrderStatus) : RampsOrderStatus.Unknown)),
  ),
  statusDescription: detail(TextSchema),
  orderType: detail(IdSchema),
  createdAt: detail(TimeMsSchema),
  isOnlyLink: detail(v.boolean()),
  success: detail(v.boolean()),
  cryptoAmount: detail(WholeAmountSchema),
  fiatAmount: detail(MoneySchema),
  cryptoCurrency: detail(CurrencySchema),
  fiatCurrency: detail(CurrencySchema),
  exchangeRate: detail(MoneySchema),
  networkFees: detail(MoneySchema),
  partnerFees: detail(MoneySchema),
  totalFeesFiat: detail(MoneySchema),
  paymentMethod: detail(v.object({ id: IdSchema, name: detail(LabelSchema) })),
  providerOrderLink: detail(TextSchema),
  // The hash becomes part of a block explorer's URL.
  txHash: detail(v.pipe(v.string(), v.regex(/^\w{0,200}$/))),
  network: detail(v.object({ chainId: v.fallback(v.string(), ''), name: v.fallback(v.string(), '') })),
  canBeUpdated: detail(v.boolean()),
  idHasExpired: detail(v.boolean()),
  excludeFromPurchases: detail(v.boolean()),
  timeDescriptionPending: detail(TextSchema),
  pollingSecondsMinimum: detail(v.pipe(v.number(), v.minValue(0), v.maxValue(86_400))),
  region: detail(IdSchema),
});
