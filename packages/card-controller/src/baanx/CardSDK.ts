import { type CaipChainId, detail, isRecord, tryParseJson, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { CardApiError, CardError, CardErrorType, CardProviderError, CardProviderErrorCode } from '../errors';
import { type CardFeatureFlag, getSupportedTokensByChainId, type UsableFlagToken } from '../flags';
import { TIVRA_CAIP_CHAIN_ID } from '../networks';
import type { CardDelegationSettings, CardLocation, CardTokenSet } from '../records';
import { UserSchema } from './account';
import type { BaanxRequest, BaanxService } from './BaanxService';
import { validateDelegationSettings } from './delegation';

const text = detail(v.nullable(v.string()));

const StepSchema = v.object({ onboardingId: text, user: detail(v.nullable(UserSchema)) });
const ContactSchema = v.object({ contactVerificationId: v.string() });
const EmailSchema = v.object({ onboardingId: text, hasAccount: detail(v.nullable(v.boolean())) });
const SuccessSchema = v.object({ success: v.boolean() });
const VerificationSchema = v.object({ sessionUrl: v.string() });
const RegistrationSchema = v.object({ ...UserSchema.entries, phase: text });
const ConsentSchema = v.object({ consentSetId: v.string(), userId: text });
const OrderSchema = v.object({
  orderId: v.string(),
  status: v.string(),
  /** The settings that the payment page needs. */
  paymentConfig: detail(v.record(v.string(), v.unknown())),
});

const links = detail(v.record(v.string(), v.string()));
const byLocation = detail(v.object({ us: links, intl: links }));
const SettingsSchema = v.object({
  countries: usableEntries(
    v.object({
      iso3166alpha2: v.string(),
      name: v.string(),
      /** Digits without "+". */
      callingCode: text,
      canSignUp: detail(v.boolean()),
    }),
  ),
  usStates: v.fallback(
    usableEntries(v.object({ name: v.string(), postalAbbreviation: v.string(), canSignUp: detail(v.boolean()) })),
    [],
  ),
  links: byLocation,
  config: byLocation,
});

/** The countries where users can apply, with the issuer's links and addresses. */
export type CardRegistrationSettings = v.InferOutput<typeof SettingsSchema>;
/** The data of an application so far. */
export type CardRegistration = v.InferOutput<typeof RegistrationSchema>;
export type CardOrder = v.InferOutput<typeof OrderSchema>;

export type EmailVerification = {
  email: string;
  password: string;
  verificationCode: string;
  contactVerificationId: string;
  countryOfResidence: string;
  allowMarketing: boolean;
  allowSms: boolean;
};
export type PhoneNumber = { phoneCountryCode: string; phoneNumber: string; contactVerificationId: string };
export type PhoneVerification = PhoneNumber & { onboardingId: string; verificationCode: string };
export type PersonalDetails = {
  onboardingId: string;
  firstName: string;
  lastName: string;
  dateOfBirth: string;
  countryOfNationality: string;
  ssn?: string;
};
export type PhysicalAddress = {
  onboardingId: string;
  addressLine1: string;
  addressLine2?: string;
  city: string;
  zip: string;
  usState?: string;
};

export type CardSDKFailure = {
  operation: string;
  errorType: CardErrorType;
  /** The area of the card feature, for reports. */
  name: string;
  endpoint: string;
  httpStatus?: number;
};

export type CardSDKOptions = {
  service: BaanxService;
  getCardFeatureFlag(): CardFeatureFlag | undefined;
  /** The region where the user's account is, or will be. */
  getLocation(): CardLocation;
  callWithValidTokens<Result>(operation: (tokens: CardTokenSet) => Promise<Result>): Promise<Result>;
  /** Changes when the wallet is replaced. */
  getResetCount(): number;
  report(error: CardError, failure: CardSDKFailure): void;
};

type Call<Schema> = {
  operation: string;
  /** For reports: contains no ids. */
  endpoint: string;
  path: string;
  request?: Omit<BaanxRequest, 'location'>;
  location?: CardLocation;
  isAuthenticated?: boolean;
  schema: Schema;
  /** The message when there is no better one. */
  fallback: string;
  /** The text before the status if the answer has no message of its own. */
  prefix?: string;
};

/**
 * Applies for a card, orders one and reads where it can be used. Every failure is a `CardError`; its message is the
 * issuer's own if there is one, so that screens can match it.
 */
export class CardSDK {
  readonly #options: CardSDKOptions;

  constructor(options: CardSDKOptions) {
    this.#options = options;
  }

  async getDelegationSettings(network?: string): Promise<CardDelegationSettings> {
    const fallback = 'Failed to get delegation settings. Please try again.';
    const endpoint = 'delegation/chain/config';
    const operation = 'getDelegationSettings';
    try {
      const answer = await this.#send({
        operation,
        endpoint,
        path: `/v1/${endpoint}${network ? `?network=${encodeURIComponent(network)}` : ''}`,
        isAuthenticated: true,
      });
      return validateDelegationSettings(answer);
    } catch (error) {
      const hasAnswer = error instanceof CardApiError && error.statusCode !== 0 && error.statusCode !== 408;
      if (!hasAnswer) throw this.#toCardError(error, { operation, endpoint, fallback });
      throw this.#fail(CardErrorType.SERVER_ERROR, fallback, { operation, endpoint, httpStatus: error.statusCode });
    }
  }

  emailVerificationSend(request: { email: string }) {
    return this.#register('emailVerificationSend', 'email/send', request, ContactSchema, {
      fallback: 'Failed to send email verification',
      prefix: 'Email verification send failed',
    });
  }

  emailVerificationVerify(request: EmailVerification) {
    return this.#register('emailVerificationVerify', 'email/verify', request, EmailSchema, {
      fallback: 'Failed to verify email verification',
      prefix: 'Email verification verify failed',
    });
  }

  phoneVerificationSend(request: PhoneNumber) {
    return this.#register('phoneVerificationSend', 'phone/send', request, SuccessSchema, {
      fallback: 'Failed to send phone verification',
      prefix: 'Phone verification send failed',
    });
  }

  phoneVerificationVerify(request: PhoneVerification) {
    return this.#register('phoneVerificationVerify', 'phone/verify', request, StepSchema, {
      fallback: 'Failed to verify phone verification',
      prefix: 'Phone verification verify failed',
    });
  }

  /** Returns the page where the applicant's identity is checked. */
  startUserVerification(request: { onboardingId: string }) {
    return this.#register('startUserVerification', 'verification', request, VerificationSchema, {
      fallback: 'Failed to start user verification',
    });
  }

  registerPersonalDetails(request: PersonalDetails) {
    return this.#register('registerPersonalDetails', 'personal-details', request, StepSchema, {
      fallback: 'Failed to register personal details',
      prefix: 'Personal details registration failed',
    });
  }

  registerPhysicalAddress(request: PhysicalAddress) {
    return this.#register('registerPhysicalAddress', 'address', request, StepSchema, {
      fallback: 'Failed to register address',
      prefix: 'Address registration failed',
    });
  }

  getRegistrationSettings(): Promise<CardRegistrationSettings> {
    return this.#call({
      operation: 'getRegistrationSettings',
      endpoint: 'auth/settings',
      path: '/v1/auth/settings',
      schema: SettingsSchema,
      fallback: 'Failed to get registration settings',
    });
  }

  getRegistrationStatus(onboardingId: string, location?: CardLocation): Promise<CardRegistration> {
    return this.#call({
      operation: 'getRegistrationStatus',
      endpoint: 'auth/register',
      path: `/v1/auth/register?onboardingId=${encodeURIComponent(onboardingId)}`,
      location,
      schema: RegistrationSchema,
      fallback: 'Failed to get registration status',
    });
  }

  /** Null if the applicant has not consented to anything yet. */
  async getConsentSetByOnboardingId(onboardingId: string) {
    const operation = 'getConsentSetByOnboardingId';
    const endpoint = 'consent/onboarding';
    const fallback = 'Failed to get consent set by onboarding id';
    try {
      const path = `/v2/${endpoint}/${encodeURIComponent(onboardingId)}`;
      return v.parse(ConsentSchema, await this.#send({ operation, endpoint, path }));
    } catch (error) {
      const status = error instanceof CardApiError ? error.statusCode : undefined;
      if (status === 404) return null;
      if (!status || status < 400 || status === 408) throw this.#toCardError(error, { operation, endpoint, fallback });
      const type = status >= 500 ? CardErrorType.SERVER_ERROR : CardErrorType.CONFLICT_ERROR;
      throw this.#fail(type, fallback, { operation, endpoint, httpStatus: status });
    }
  }

  createOnboardingConsent(request: { onboardingId: string } & Record<string, unknown>) {
    const { apiKey } = this.#options.service;
    return this.#call({
      operation: 'createOnboardingConsent',
      endpoint: 'consent/onboarding',
      path: '/v2/consent/onboarding',
      request: { method: 'POST', body: { ...request, tenantId: apiKey }, headers: { 'x-secret-key': apiKey } },
      schema: ConsentSchema,
      fallback: 'Failed to create onboarding consent',
    });
  }

  linkUserToConsent(consentSetId: string, request: { userId: string }) {
    return this.#call({
      operation: 'linkUserToConsent',
      endpoint: 'consent/onboarding',
      path: `/v2/consent/onboarding/${encodeURIComponent(consentSetId)}`,
      request: { method: 'PATCH', body: request, headers: { 'x-secret-key': this.#options.service.apiKey } },
      schema: v.unknown(),
      fallback: 'Failed to link user to consent',
    });
  }

  /** Never retry this: an order may exist even if its answer was lost. */
  createOrder(): Promise<CardOrder> {
    const body = { productId: 'PREMIUM_SUBSCRIPTION', paymentMethod: 'CRYPTO_EXTERNAL_DAIMO' };
    return this.#call({
      operation: 'createOrder',
      endpoint: 'order',
      path: '/v1/order',
      request: { method: 'POST', body },
      isAuthenticated: true,
      schema: OrderSchema,
      fallback: 'Failed to create order',
    });
  }

  /** The only proof that an order is paid. */
  async getOrderStatus(orderId: string): Promise<CardOrder> {
    return this.#call({
      operation: 'getOrderStatus',
      endpoint: 'order',
      path: `/v1/order/${encodeURIComponent(orderId)}`,
      isAuthenticated: true,
      schema: OrderSchema,
      fallback: 'Failed to get order status',
      notFound: `Order not found: ${orderId}`,
    });
  }

  getSupportedTokensByChainId(caipChainId: CaipChainId = TIVRA_CAIP_CHAIN_ID): UsableFlagToken[] {
    return getSupportedTokensByChainId(this.#options.getCardFeatureFlag(), caipChainId);
  }

  #register<Schema extends v.GenericSchema>(
    operation: string,
    step: string,
    body: object,
    schema: Schema,
    words: { fallback: string; prefix?: string },
  ): Promise<v.InferOutput<Schema>> {
    const endpoint = `auth/register/${step}`;
    return this.#call({
      operation,
      endpoint,
      path: `/v1/${endpoint}`,
      request: { method: 'POST', body },
      schema,
      ...words,
    });
  }

  async #call<Schema extends v.GenericSchema>({
    schema,
    notFound,
    ...call
  }: Call<Schema> & { notFound?: string }): Promise<v.InferOutput<Schema>> {
    try {
      return v.parse(schema, await this.#send(call));
    } catch (error) {
      if (notFound && error instanceof CardApiError && error.statusCode === 404) {
        throw new CardError(CardErrorType.NOT_FOUND, notFound);
      }
      throw this.#toCardError(error, call);
    }
  }

  async #send({
    path,
    request = {},
    location,
    isAuthenticated,
  }: Omit<Call<unknown>, 'schema' | 'fallback'>): Promise<unknown> {
    const { service, getLocation, callWithValidTokens, getResetCount } = this.#options;
    if (!service.apiKey) throw new CardError(CardErrorType.API_KEY_MISSING, 'Card API key is not configured');
    if (isAuthenticated) return callWithValidTokens((tokens) => service.requestAs(tokens, path, request));
    const resets = getResetCount();
    const answer = await service.request(path, { ...request, location: location ?? getLocation() });
    // The wallet was reset meanwhile, so its user may not be the applicant.
    if (resets !== getResetCount()) throw new CardError(CardErrorType.UNKNOWN_ERROR, 'The application was forgotten');
    return answer;
  }

  #toCardError(
    error: unknown,
    {
      operation,
      endpoint,
      fallback,
      prefix = fallback,
    }: Pick<Call<unknown>, 'operation' | 'endpoint' | 'fallback' | 'prefix'>,
  ): CardError {
    const place = { operation, endpoint };
    if (error instanceof CardError) return error;
    if (error instanceof CardProviderError) {
      const type = PROVIDER_TYPES[error.code];
      if (type) return new CardError(type, WORDS[type] ?? error.message, { cause: error });
    }
    if (!(error instanceof CardApiError)) return this.#fail(CardErrorType.UNKNOWN_ERROR, fallback, place);
    const { statusCode: httpStatus, responseBody } = error;
    if (httpStatus === 0 || httpStatus === 408) {
      const type = httpStatus === 0 ? CardErrorType.NETWORK_ERROR : CardErrorType.TIMEOUT_ERROR;
      return new CardError(type, WORDS[type] ?? '', { cause: error });
    }
    if (httpStatus < 300) return this.#fail(CardErrorType.UNKNOWN_ERROR, fallback, { ...place, httpStatus });
    const answer = tryParseJson(responseBody);
    const words = isRecord(answer) && typeof answer.message === 'string' ? answer.message : '';
    return this.#fail(toErrorType(httpStatus), words || `${prefix}: ${httpStatus}`, { ...place, httpStatus });
  }

  /** The issuer's message can repeat the user's input: show it on the screen, but never put it into a report. */
  #fail(
    type: CardErrorType,
    message: string,
    { operation, endpoint, httpStatus }: Pick<CardSDKFailure, 'operation' | 'endpoint' | 'httpStatus'>,
  ): CardError {
    const name = getContextName(operation);
    const reported = new CardError(type, `${operation} failed`);
    this.#options.report(reported, { operation, errorType: type, name, endpoint, httpStatus });
    return new CardError(type, message);
  }
}

const WORDS: Partial<Record<CardErrorType, string>> = {
  [CardErrorType.TIMEOUT_ERROR]: 'Request timed out. Please check your connection.',
  [CardErrorType.NETWORK_ERROR]: 'Network error. Please check your connection.',
};

const PROVIDER_TYPES: Partial<Record<CardProviderErrorCode, CardErrorType>> = {
  [CardProviderErrorCode.InvalidCredentials]: CardErrorType.INVALID_CREDENTIALS,
  [CardProviderErrorCode.Network]: CardErrorType.NETWORK_ERROR,
  [CardProviderErrorCode.Timeout]: CardErrorType.TIMEOUT_ERROR,
  [CardProviderErrorCode.ServerError]: CardErrorType.SERVER_ERROR,
};

function toErrorType(status: number): CardErrorType {
  if (status === 401 || status === 403) return CardErrorType.INVALID_CREDENTIALS;
  return status < 500 ? CardErrorType.CONFLICT_ERROR : CardErrorType.SERVER_ERROR;
}

function getContextName(operation: string): string {
  if (/delegation/i.test(operation)) return 'card_delegation';
  return /verification|register|consent/i.test(operation) ? 'card_onboarding' : 'card_api_request';
}
