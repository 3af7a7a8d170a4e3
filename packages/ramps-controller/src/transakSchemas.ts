/*
 * Schemas for the answers of the native provider, from sign-in through identity checks and quotes
 * to orders. `wrapped` adds the `data` envelope around a schema. As in the on-ramp schemas,
 * `detail` marks what may be missing, and unwrapped fields are required. Orders are read with the
 * shared OrderSchema, so their statuses are mapped in one place.
 */
import { detail, PriceSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { OrderSchema } from './schemas';

const TextSchema = v.pipe(v.string(), v.maxLength(5000));
/**
 * Allows 5000 characters, more than the ids of the on-ramp API, and is also used for access
 * tokens.
 */
const IdSchema = v.pipe(TextSchema, v.nonEmpty());
// Missing names and numbers arrive as null.
const optionalText = detail(v.nullable(TextSchema));

/** The provider wraps each answer in `data`. */
export const wrapped = <Schema extends v.GenericSchema>(schema: Schema) => v.object({ data: schema });

export const StateTokenSchema = v.object({ stateToken: IdSchema });
/**
 * The lifetime is in seconds, above 0 and at most 315,360,000 (ten years of 365 days). `created`
 * becomes a Date first and is checked afterwards, because `new Date('abc')` does not throw but has
 * NaN as its time.
 */
export const AccessTokenSchema = v.object({
  accessToken: IdSchema,
  ttl: v.pipe(v.number(), v.gtValue(0), v.maxValue(10 * 365 * 86_400)),
  created: v.pipe(
    v.union([TextSchema, v.number()]),
    v.transform((created) => new Date(created)),
    v.check((created) => !Number.isNaN(created.getTime())),
  ),
});
/**
 * Null and absent both occur, and `kyc` and `address` can be null themselves, so readers must
 * check each level.
 */
export const UserDetailsSchema = v.object({
  id: IdSchema,
  email: detail(TextSchema),
  firstName: optionalText,
  lastName: optionalText,
  mobileNumber: optionalText,
  dob: optionalText,
  address: detail(v.nullable(v.record(v.string(), v.unknown()))),
  kyc: detail(v.nullable(v.object({ status: detail(TextSchema), type: optionalText }))),
  isKycApproved: detail(v.boolean()),
});
export const BuyQuoteSchema = v.object({
  quoteId: IdSchema,
  fiatAmount: PriceSchema,
  fiatCurrency: IdSchema,
  cryptoAmount: PriceSchema,
  cryptoCurrency: IdSchema,
  network: IdSchema,
  paymentMethod: IdSchema,
  conversionPrice: detail(PriceSchema),
  totalFee: detail(PriceSchema),
  feeBreakdown: detail(
    usableEntries(v.object({ id: detail(IdSchema), name: detail(TextSchema), value: detail(PriceSchema) })),
  ),
});
/**
 * The permission to order is required: a missing value is an error and is never taken as a yes or
 * a no.
 */
export const KycRequirementSchema = v.object({
  status: IdSchema,
  kycType: IdSchema,
  formsRequired: detail(usableEntries(v.object({ type: IdSchema }))),
  isAllowedToPlaceOrder: v.boolean(),
});
export const KycUrlSchema = v.object({ kycUrl: v.pipe(v.string(), v.url()) });
export const OttSchema = v.object({ ott: IdSchema });

/**
 * A field needs a name and a value, but the value may be empty text.
 */
const PaymentDetailsSchema = usableEntries(
  v.object({
    fiatCurrency: detail(IdSchema),
    paymentMethod: detail(IdSchema),
    fields: detail(usableEntries(v.object({ name: IdSchema, id: detail(IdSchema), value: TextSchema }))),
  }),
);
export const OrderDetailsSchema = v.object({ paymentDetails: detail(PaymentDetailsSchema) });
/**
 * The wallet address is required because a new order is accepted only after it was compared with
 * the requested address.
 */
export const NewOrderSchema = v.object({
  orderId: IdSchema,
  walletAddress: IdSchema,
  paymentDetails: detail(PaymentDetailsSchema),
});
/**
 * A strict array: one unreadable entry fails the answer, so an open order is not silently left out
 * of the list.
 */
export const ActiveOrdersSchema = v.array(v.object({ orderId: IdSchema }));
export const UserLimitsSchema = v.object({ remaining: detail(v.record(v.string(), v.number())) });
export const TranslationSchema = v.object({
  fiatCurrency: detail(IdSchema),
  cryptoCurrency: detail(IdSchema),
  network: detail(IdSchema),
  paymentMethod: detail(IdSchema),
});
export const WidgetUrlSchema = v.object({ widgetUrl: v.pipe(v.string(), v.url()) });
export { OrderSchema as DepositOrderSchema };
/**
 * Accepts any value and leaves it typed as unknown, so a caller has to narrow it before use.
 */
export const AnythingSchema = v.unknown();
