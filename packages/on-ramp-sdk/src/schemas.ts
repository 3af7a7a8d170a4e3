/*
 * Checks the answers of the on-ramp service at run time and turns them into typed records.
 * parseAnswer runs one of the schemas over unknown data and returns its output or throws, and the
 * record types of the package are inferred from the same schemas, so a changed field changes both.
 * Small schemas are nested in larger ones: an order contains a whole provider, two currencies and
 * a payment method. Lists go through usableEntries, which leaves out malformed records instead of
 * failing the whole list.
 */
import {
  AddressSchema,
  DecimalsSchema,
  detail,
  isDecimalAmount,
  isPrice,
  isSafeChainId,
  LabelSchema,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import {
  OrderOrderTypeEnum,
  OrderStatusEnum,
  ProviderBuyFeatureBrowserEnum,
  ProviderBuyFeatureOrderCustomIdEnum,
} from './enums';

/** A path on the service that owns the record. Providers choose the characters in their order ids. */
const IdSchema = v.pipe(v.string(), v.regex(/^(?!.*\/\.)\/[^\s?#\\]{1,300}$/));
/** A number, or a decimal string when every digit counts. */
const QuantitySchema = v.custom<number | string>((value) => isPrice(value) || isDecimalAmount(value));
/**
 * Numbers and strings both come out as strings, so 1 and '1' give '1' and 'eip155:1' stays as it
 * is. Compare chain ids as strings after parsing; a comparison with a number never matches.
 */
const ChainIdSchema = v.pipe(
  v.custom<string | number>((value) => isSafeChainId(value) || (typeof value === 'string' && /^[\w:-]+$/.test(value))),
  v.transform(String),
);

export const FiatCurrencySchema = v.looseObject({
  id: IdSchema,
  symbol: LabelSchema,
  name: detail(LabelSchema),
  denomSymbol: detail(LabelSchema),
  decimals: detail(DecimalsSchema),
});

/**
 * Decimals and the chain id are required here, while a fiat currency wraps its decimals in detail.
 * A coin without them is malformed: a list loses that coin, but an order that contains it fails as
 * a whole.
 */
export const CryptoCurrencySchema = v.looseObject({
  id: IdSchema,
  symbol: LabelSchema,
  name: detail(LabelSchema),
  decimals: DecimalsSchema,
  /** The native coin has the zero address. */
  address: detail(AddressSchema),
  network: v.looseObject({ chainId: ChainIdSchema, shortName: detail(LabelSchema) }),
});

export const PaymentMethodSchema = v.looseObject({
  id: IdSchema,
  name: detail(LabelSchema),
  /** The fastest and the slowest delivery time, in minutes. */
  delay: detail(v.tuple([v.number(), v.number()])),
  customAction: detail(v.boolean()),
  sellEnabled: detail(v.boolean()),
});

const LimitSchema = v.looseObject({ minAmount: detail(v.number()), maxAmount: detail(v.number()) });
/**
 * Maps a string key to its own limits. In the union for sales below, it is tried first: {
 * minAmount: 10, maxAmount: 500 } fails here because 10 is not an object, and is then read as a
 * single LimitSchema.
 */
const LimitsByPaymentSchema = v.record(v.string(), LimitSchema);

/**
 * Unlike the loose objects around them, entries of links keep just name and url. An id expiration
 * must lie between 0 and 1,000,000, both included.
 */
export const ProviderSchema = v.looseObject({
  id: IdSchema,
  name: detail(LabelSchema),
  description: detail(v.string()),
  logos: detail(v.record(v.string(), v.unknown())),
  links: detail(usableEntries(v.object({ name: v.string(), url: v.string() }))),
  features: detail(
    v.looseObject({
      buy: detail(
        v.looseObject({
          redirection: v.optional(v.string()),
          browser: detail(v.enum(ProviderBuyFeatureBrowserEnum)),
          orderCustomId: detail(v.enum(ProviderBuyFeatureOrderCustomIdEnum)),
          orderCustomIdSeparator: detail(v.string()),
          orderCustomIdExpiration: detail(v.pipe(v.number(), v.minValue(0), v.maxValue(1_000_000))),
        }),
      ),
    }),
  ),
  supportedPaymentMethods: detail(
    usableEntries(v.looseObject({ id: IdSchema, supportedCurrency: detail(v.array(v.string())) })),
  ),
  supportedFiatCurrencies: detail(
    usableEntries(
      v.looseObject({
        id: IdSchema,
        excludedPaymentMethods: detail(v.array(v.string())),
        limits: detail(LimitsByPaymentSchema),
      }),
    ),
  ),
  supportedCryptoCurrencies: detail(
    usableEntries(
      v.looseObject({
        id: IdSchema,
        excludedFiat: detail(v.array(v.string())),
        excludedFiatAndPaymentMethods: detail(
          v.array(v.looseObject({ excludedFiat: v.string(), excludedPaymentMethod: v.string() })),
        ),
        limits: detail(
          v.looseObject({
            ...LimitSchema.entries,
            payments: detail(usableEntries(v.looseObject({ payment: v.string(), ...LimitSchema.entries }))),
          }),
        ),
        sell: detail(v.looseObject({ limits: detail(v.union([LimitsByPaymentSchema, LimitSchema])) })),
        translation: detail(v.string()),
      }),
    ),
  ),
});

const SupportSchema = detail(v.looseObject({ buy: detail(v.boolean()), sell: detail(v.boolean()) }));
/**
 * A malformed state is left out of its country's list, and the country itself remains.
 */
const StateSchema = v.looseObject({ id: IdSchema, name: detail(LabelSchema), support: SupportSchema });
export const CountrySchema = v.looseObject({
  id: IdSchema,
  name: detail(LabelSchema),
  emoji: detail(v.string()),
  support: SupportSchema,
  currencies: detail(v.array(v.string())),
  states: detail(usableEntries(StateSchema)),
});

/** The options for one selection. */
export const RegionLightSchema = v.object({
  limits: detail(
    v.looseObject({
      minAmount: v.number(),
      maxAmount: v.number(),
      feeDynamicRate: v.optional(v.number(), 0),
      feeFixedRate: v.optional(v.number(), 0),
    }),
  ),
  fiatCurrencies: usableEntries(FiatCurrencySchema),
  cryptoCurrencies: usableEntries(CryptoCurrencySchema),
  payments: usableEntries(PaymentMethodSchema),
  providers: usableEntries(ProviderSchema),
  parameters: v.optional(v.looseObject({ defaultOrderCustomIdSeparator: detail(v.string()) }), {}),
});

/**
 * The currencies in a quote pass through as unknown, so code that reads them must check them
 * first. Both amounts are required, and can be numbers or decimal strings.
 */
export const ProviderQuoteSchema = v.looseObject({
  quote: v.looseObject({
    crypto: v.unknown(),
    cryptoTranslation: v.unknown(),
    fiat: v.unknown(),
    networkFee: detail(QuantitySchema),
    providerFee: detail(QuantitySchema),
    extraFee: detail(QuantitySchema),
    amountIn: QuantitySchema,
    amountOut: QuantitySchema,
    paymentMethod: v.string(),
    receiver: detail(v.string()),
    isCustomAction: detail(v.boolean()),
  }),
  metadata: detail(v.looseObject({ tags: v.unknown() })),
  nativeApplePay: detail(v.looseObject({ supported: detail(v.boolean()), merchantId: detail(v.string()) })),
});

/**
 * The fields of ProviderQuoteSchema are spread into each success entry because they stand beside
 * the provider there, not below it. One malformed quote disappears without affecting the others,
 * so ids in sorted can name a quote that is not in success.
 */
export const QuotesSchema = v.object({
  success: usableEntries(
    v.looseObject({ provider: IdSchema, providerInfo: ProviderSchema, ...ProviderQuoteSchema.entries }),
  ),
  error: usableEntries(v.looseObject({ providerInfo: detail(ProviderSchema), err: v.unknown() })),
  sorted: usableEntries(v.looseObject({ sortBy: v.string(), ids: v.array(v.string()) })),
  customActions: usableEntries(
    v.looseObject({ buy: v.looseObject({ providerId: v.string(), provider: detail(ProviderSchema) }) }),
  ),
});

/**
 * A status outside the enum, such as 'REFUNDED', becomes UNKNOWN, so the order stays readable. The
 * order type has no such fallback: an unfamiliar one rejects the order. The polling interval must
 * lie between 0 and 86,400 seconds.
 */
export const OrderSchema = v.looseObject({
  id: IdSchema,
  provider: ProviderSchema,
  status: v.fallback(v.enum(OrderStatusEnum), OrderStatusEnum.Unknown),
  orderType: v.enum(OrderOrderTypeEnum),
  createdAt: TimeMsSchema,
  walletAddress: v.string(),
  fiatAmount: QuantitySchema,
  totalFeesFiat: QuantitySchema,
  cryptoAmount: QuantitySchema,
  fiatAmountInUsd: detail(QuantitySchema),
  fiatCurrency: FiatCurrencySchema,
  cryptoCurrency: CryptoCurrencySchema,
  paymentMethod: PaymentMethodSchema,
  txHash: detail(v.string()),
  /** The address to which the user sends the crypto of a sale. */
  depositWallet: detail(v.string()),
  providerOrderLink: detail(v.string()),
  statusDescription: detail(v.string()),
  timeDescriptionPending: detail(v.string()),
  pollingSecondsMinimum: detail(v.pipe(v.number(), v.minValue(0), v.maxValue(86_400))),
  excludeFromPurchases: detail(v.boolean()),
});

/**
 * A missing flag counts as true. The default replaces undefined but not null, so a null flag makes
 * the network malformed.
 */
export const NetworkSchema = v.looseObject({
  chainId: ChainIdSchema,
  chainName: detail(LabelSchema),
  shortName: detail(LabelSchema),
  active: v.optional(v.boolean(), true),
  nativeTokenSupported: v.optional(v.boolean(), true),
});

/** The error names the invalid field but not its value, which may be private. */
export function parseAnswer<Output>(schema: v.GenericSchema<unknown, Output>, answer: unknown): Output {
  // Valibot's own messages can quote the received value, so the issues are collected here rather
  // than thrown. The output can differ from the answer: it contains the defaults, fallbacks and
  // converted chain ids.
  const read = v.safeParse(schema, answer);
  if (read.success) return read.output;
  // An issue in a nested field gives a path such as 'quote.amountIn'. There is no path when the
  // answer itself has the wrong type, for example text instead of an object.
  const places = read.issues.map((issue) => v.getDotPath(issue) ?? 'all of it');
  throw new Error(`The on-ramp service gave a malformed answer (${places.slice(0, 3).join(', ')})`);
}
