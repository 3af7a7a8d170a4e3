/*
 * Turns the app's card operations into requests to one issuer's API, and the answers into the
 * shared card records. Methods that act for a signed-in user get the tokens as an argument, and
 * the class has no field for them. Sign-in, the transaction list and the on-chain view are handed
 * to helpers. Requests made through #get and #post have their errors mapped by mapApiError, while
 * logout, updateAssetPriority and approveFunding pass on what the service throws. Loading the
 * card's home is the widest path: it joins four parallel requests and then reads one value from a
 * blockchain node.
 */
import {
  type CaipChainId,
  DecimalAmountSchema,
  detail,
  type Hex,
  isRecord,
  toErrorMessage,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import { readApprovedAmount } from '../approvalLogs';
import { CardApiError, CardError, CardProviderError, CardProviderErrorCode, mapApiError } from '../errors';
import type { CardFeatureFlag } from '../flags';
import { judgeTokens } from '../judgeTokens';
import { type CardNetworkName, caipChainIdToNetwork, SPENDING_LIMIT_UNSUPPORTED_TOKENS } from '../networks';
import { findNode } from '../node';
import { isSameFundingAsset, pickPrimaryAsset } from '../orderAssets';
import type { CardProvider } from '../provider';
import { readAnswer } from '../readAnswer';
import {
  type ApplePayProvisioning,
  type CardAuthResult,
  type CardAuthSession,
  type CardCapabilities,
  type CardCredentials,
  type CardCreditWallet,
  type CardDelegationSettings,
  type CardDetails,
  type CardHomeData,
  type CardOnboardingStepType,
  type CardPicture,
  type CardPictureOptions,
  CardProviderIds,
  type CardRewardWallet,
  type CardTokenSet,
  type CardTokenVerdict,
  type CardTransactionPage,
  type CardTransactionQuery,
  type CardWithdrawal,
  type CardWithdrawEstimation,
  type CardWithdrawRequest,
  type DelegationChallenge,
  type DelegationChallengeRequest,
  type DelegationMessageRequest,
  type FundingApproval,
  type FundingAsset,
  type GoogleWalletProvisioning,
} from '../records';
import {
  buildActions,
  buildAlerts,
  CardStatusSchema,
  type CardUser,
  mapAccountStatus,
  mapCardDetails,
  UserSchema,
} from './account';
import { type BaanxService, mapCountryToLocation, unwrapData } from './BaanxService';
import {
  buildDelegationMessage,
  buildFundingOptions,
  buildSupportedTokens,
  chainOfSettings,
  validateDelegationSettings,
} from './delegation';
import { getOnChainAssets } from './onChainAssets';
import { BaanxSignIn } from './signIn';
import { listTransactions } from './transactions';
import { fetchWalletDetails, mapWalletDetailsToAssets } from './wallets';

/**
 * One object shared by all instances, so it must not be changed at run time. The onboarding steps
 * are the type names that submitOnboardingStep accepts and looks up in STEP_PATHS.
 */
const CAPABILITIES: CardCapabilities = {
  authMethod: 'email_password',
  supportsOTP: true,
  supportsFundingApproval: true,
  supportsFundingLimits: true,
  fundingChains: ['eip155:59144', 'eip155:8453'],
  supportsFreeze: true,
  supportsPushProvisioning: true,
  onboarding: {
    type: 'steps',
    steps: [
      'email_verification',
      'phone_verification',
      'identity_verification',
      'personal_details',
      'physical_address',
      'consent',
    ],
    kycProvider: 'veriff',
  },
  supportsPinView: true,
  supportsPinSet: false,
  supportsCashback: true,
  supportsCredit: true,
  supportsSensitiveDetailsView: false,
  supportsTravel: true,
  supportsTransactionHistory: true,
  supportsMoneyAccountLinking: true,
};

/**
 * The expiry is accepted as text or as a number, and fetchDelegationChallenge does not convert it
 * to one form.
 */
const ChallengeSchema = v.object({
  token: v.string(),
  nonce: v.string(),
  expiresAt: detail(v.union([v.string(), v.number()])),
});
const PictureSchema = v.object({ imageUrl: v.string() });
const RewardWalletSchema = v.object({
  id: v.string(),
  balance: v.string(),
  currency: v.string(),
  isWithdrawable: v.boolean(),
});
/**
 * Spreads the entries of the reward wallet, so a field that is added there is demanded of the
 * credit wallet too.
 */
const CreditWalletSchema = v.object({
  ...RewardWalletSchema.entries,
  moneyAccountAmount: detail(v.string()),
  refundAmount: detail(v.string()),
});
const EstimationSchema = v.object({
  // The wallet subtracts the fee from the balance: a negative one would promise the user money that never comes.
  fee: DecimalAmountSchema,
  minimumAmount: detail(DecimalAmountSchema),
  network: detail(v.string()),
});
const WithdrawalSchema = v.object({ id: v.string(), txHash: detail(v.string()) });
/**
 * Describes the answer with its data wrapper, whereas the Apple schema describes what is left
 * after unwrapData. In both, an empty string counts as a missing field, so the wallet app is never
 * handed an empty payload.
 */
const GoogleSchema = v.object({ data: v.object({ opaquePaymentCard: v.pipe(v.string(), v.minLength(1)) }) });
const AppleSchema = v.object({
  encryptedPassData: v.pipe(v.string(), v.minLength(1)),
  activationData: v.pipe(v.string(), v.minLength(1)),
  ephemeralPublicKey: v.pipe(v.string(), v.minLength(1)),
});
const CountriesSchema = v.object({
  countries: usableEntries(v.object({ iso3166alpha2: v.string(), canSignUp: detail(v.boolean()) })),
});

/**
 * Holds only the steps whose path differs from their type. The check at the end rejects a key that
 * is not a known step type, while the wider declared type allows a lookup with any string, which
 * may give undefined.
 */
const STEP_PATHS: Record<string, string | undefined> = {
  email_verification: 'email/verify',
  phone_verification: 'phone/verify',
  identity_verification: 'verification',
  personal_details: 'personal-details',
  physical_address: 'address',
} satisfies Partial<Record<CardOnboardingStepType, string>>;

export type CardRegistrationStatus = {
  status: string;
  verificationState?: string;
  data: Record<string, unknown>;
};
export type CardOnboardingSubmission = { type: string; data: unknown; country: string };
/**
 * The success flag decides which other field exists, so a caller has to test it before reading
 * data or error.
 */
export type CardOnboardingStepResult = { success: true; data: unknown } | { success: false; error: string };

export type BaanxProviderOptions = {
  service: BaanxService;
  /**
   * Read at each load, so a changed flag takes effect with the next getCardHomeData or
   * getOnChainAssets, without a new provider.
   */
  getCardFeatureFlag(): CardFeatureFlag | undefined;
  redirectUrl: string;
  /** The host that the user signs an address proof for. */
  appHost: string;
  /** The nodes of a card network, in the order in which they are tried. */
  nodeUrls: Partial<Record<CardNetworkName, readonly string[]>>;
  /**
   * Also receives failures that the caller never sees as an exception: a refused onboarding step,
   * invalid delegation settings and a spending cap that could not be read.
   */
  report(error: unknown, operation: string): void;
};

/** The card issuer Baanx. */
export class BaanxProvider implements CardProvider {
  /**
   * CardSession stores and looks up tokens under this id. With another value, tokens saved earlier
   * would no longer be found.
   */
  readonly id = CardProviderIds.Baanx;
  readonly capabilities = CAPABILITIES;
  readonly #options: BaanxProviderOptions;
  readonly #service: BaanxService;
  readonly #signIn: BaanxSignIn;

  constructor(options: BaanxProviderOptions) {
    this.#options = options;
    this.#service = options.service;
    this.#signIn = new BaanxSignIn(options.service, options.redirectUrl);
  }

  initiateAuth(country: string): Promise<CardAuthSession> {
    return this.#signIn.initiateAuth(country);
  }

  /**
   * Any credential type other than email and password rejects before a request is made.
   */
  async submitCredentials(session: CardAuthSession, credentials: CardCredentials): Promise<CardAuthResult> {
    if (credentials.type === 'email_password') return this.#signIn.handleEmailPassword(session, credentials);
    throw new CardProviderError(CardProviderErrorCode.Unknown, `Unsupported credential type: ${credentials.type}`);
  }

  /**
   * CardSession maps an error from here: InvalidCredentials ends the session and removes the
   * tokens, while any other code keeps them and counts as an issuer that could not be reached.
   */
  refreshTokens(tokens: CardTokenSet): Promise<CardTokenSet> {
    return this.#signIn.refreshTokens(tokens);
  }

  /**
   * The verdict steers CardSession.read: "valid" uses the tokens, "needs_refresh" leads to
   * refreshTokens, and anything else closes the session.
   */
  validateTokens(tokens: CardTokenSet): CardTokenVerdict {
    return judgeTokens(tokens);
  }

  /**
   * Tells only the issuer. The tokens stored on the phone are removed by CardSession.close.
   */
  async logout(tokens: CardTokenSet): Promise<void> {
    const { refreshToken } = tokens;
    await this.#service.requestAs(tokens, '/v1/auth/logout', { method: 'POST', body: { refreshToken } });
  }

  /**
   * Needs no tokens, so it can be asked before sign-in. A country that is not in the list gives
   * false, but a failed request throws, so that an outage is not mistaken for a refusal.
   */
  async servesCountry(country: string): Promise<boolean> {
    // The location is fixed here, unlike in the registration calls, which derive it from the
    // country.
    const answer = await this.#service
      .request('/v1/auth/settings', { location: 'international' })
      .catch((error) => Promise.reject(mapApiError(error, 'servesCountry')));
    const { countries } = readAnswer(CountriesSchema, answer, 'servesCountry');
    const code = country.toUpperCase();
    // Both codes are compared in upper case, so "de" finds "DE". Only an explicit false closes a
    // country: an entry without canSignUp counts as open.
    return countries.some(
      ({ iso3166alpha2, canSignUp }) => iso3166alpha2.toUpperCase() === code && canSignUp !== false,
    );
  }

  /**
   * The address is ignored, because the tokens identify the user. If one of the four parallel
   * loads rejects, the whole call rejects. Two cases are softened to null instead: a user without
   * a card, and delegation settings that arrive but are invalid.
   */
  async getCardHomeData(_address: string, tokens: CardTokenSet): Promise<CardHomeData> {
    const { service, getCardFeatureFlag, report } = this.#options;
    const [details, card, user, delegationSettings] = await Promise.all([
      fetchWalletDetails(tokens, { service, flag: getCardFeatureFlag(), report }),
      this.getCardDetails(tokens).catch((error) => {
        // Having no card is a normal state of the home, so the rest is still built. Other errors
        // must go on, or an outage would look like a missing card.
        if (error instanceof CardProviderError && error.code === CardProviderErrorCode.NoCard) return null;
        throw error;
      }),
      this.#get(tokens, '/v1/user', UserSchema, 'getCardHomeData'),
      this.#getDelegationSettings(tokens),
    ]);
    const held = buildSupportedTokens(mapWalletDetailsToAssets(details), delegationSettings);
    // Drops the options that the user already holds. Both lists are joined in
    // availableFundingAssets, where such a token would otherwise appear twice.
    const options = buildFundingOptions(delegationSettings).filter(
      (option) => !held.some((asset) => isSameToken(asset, option)),
    );
    const first = pickPrimaryAsset(held);
    // Has to wait for the requests above, since it needs both the picked asset and the settings.
    // If no asset was picked, no node is asked.
    const originalSpendingCap = first && (await this.#fetchOriginalSpendingCap(first, delegationSettings));
    // Makes a copy, so the held asset stays unchanged. Without a cap the key is left out
    // altogether, but a cap of "0" is a non-empty string and is kept.
    const primaryFundingAsset = first && { ...first, ...(originalSpendingCap && { originalSpendingCap }) };
    const account = mapAccountStatus(user, card);
    // In fundingAssets the copy with the cap takes the place of the picked asset. The match is by
    // identity, so pickPrimaryAsset has to return an element of held itself, not a copy.
    return {
      primaryFundingAsset,
      fundingAssets: held.map((asset) => (asset === first && primaryFundingAsset ? primaryFundingAsset : asset)),
      availableFundingAssets: [...held, ...options],
      card,
      account,
      alerts: buildAlerts(primaryFundingAsset, card, account),
      actions: buildActions(primaryFundingAsset, card, account),
      delegationSettings,
    };
  }

  /**
   * Works from an address alone, without a session. If no nodes are configured, the helper gets an
   * empty list.
   */
  getOnChainAssets(owner: string): Promise<CardHomeData> {
    const { getCardFeatureFlag, nodeUrls, report } = this.#options;
    return getOnChainAssets({ owner, flag: getCardFeatureFlag(), nodeUrls: nodeUrls.tivra ?? [], report });
  }

  async getCardDetails(tokens: CardTokenSet): Promise<CardDetails> {
    try {
      const answer = await this.#service.requestAs(tokens, '/v1/card/status');
      return mapCardDetails(readAnswer(CardStatusSchema, answer, 'getCardDetails'));
    } catch (error) {
      // Must come before the general mapping: getCardHomeData recognises the NoCard code and shows
      // the home without a card.
      if (error instanceof CardApiError && error.statusCode === 404) {
        throw new CardProviderError(CardProviderErrorCode.NoCard, 'User has no card', 404);
      }
      // Covers a failed request as well as an answer that could not be read, since both happen
      // inside the try.
      throw mapApiError(error, 'getCardDetails');
    }
  }

  async freezeCard(cardId: string, tokens: CardTokenSet): Promise<void> {
    await this.#post(tokens, '/v1/card/freeze', { cardId }, 'freezeCard');
  }

  async unfreezeCard(cardId: string, tokens: CardTokenSet): Promise<void> {
    await this.#post(tokens, '/v1/card/unfreeze', { cardId }, 'unfreezeCard');
  }

  getCardDetailsView(tokens: CardTokenSet, options: CardPictureOptions): Promise<CardPicture> {
    return this.#requestPicture(tokens, '/v1/card/details/token', options, 'getCardDetailsView');
  }

  getCardPinView(tokens: CardTokenSet, options: CardPictureOptions): Promise<CardPicture> {
    return this.#requestPicture(tokens, '/v1/card/pin/token', options, 'getCardPinView');
  }

  async updateAssetPriority(
    chosen: FundingAsset,
    assets: readonly FundingAsset[],
    tokens: CardTokenSet,
  ): Promise<void> {
    // The filter creates a new array, so sorting does not reorder the caller's list. A missing or
    // zero priority counts as Infinity and goes last. Two of these give NaN, which sort treats as
    // equal, so they keep their order.
    const ranked = assets
      .filter(({ externalId }) => externalId !== undefined)
      .sort((left, right) => (left.priority || Infinity) - (right.priority || Infinity));
    // If the chosen asset is missing, the issuer would reorder the others without choosing any.
    if (!ranked.some((asset) => isSameFundingAsset(asset, chosen))) {
      throw new CardProviderError(CardProviderErrorCode.Unknown, 'No wallet IDs available for priority update');
    }
    // The chosen asset gets 1 and the others count up from 2 in their old order. With A at 1, B at
    // 2 and C without a priority, choosing B sends A as 2, B as 1 and C as 3.
    let next = 2;
    const wallets = ranked.map((asset) => ({
      id: asset.externalId,
      priority: isSameFundingAsset(asset, chosen) ? 1 : next++,
    }));
    await this.#service.requestAs(tokens, '/v1/wallet/external/priority', { method: 'PUT', body: { wallets } });
  }

  async fetchDelegationChallenge(
    { network, address, faucet }: DelegationChallengeRequest,
    tokens: CardTokenSet,
  ): Promise<DelegationChallenge> {
    // The faucet parameter is added only when it is wanted; otherwise the query holds just the
    // network and the address.
    const query = new URLSearchParams({ network, address, ...(faucet && { faucet: 'true' }) });
    const answer = await this.#service.requestAs(tokens, `/v1/delegation/token?${query}`);
    const { token, nonce, expiresAt } = readAnswer(ChallengeSchema, answer, 'fetchDelegationChallenge');
    return { delegationToken: token, nonce, expiresAt };
  }

  /**
   * Only builds the text to be signed, and sends nothing.
   */
  generateCardDelegationSignatureMessage(request: DelegationMessageRequest): string {
    return buildDelegationMessage(request, this.#options.appHost);
  }

  async approveFunding(approval: FundingApproval, tokens: CardTokenSet): Promise<void> {
    const { address, network, currency, amount, txHash, sigHash, sigMessage, token } = approval;
    // Checked before the request, so an approval that lacks one of its proofs, or has an empty
    // one, never reaches the issuer.
    if (!txHash || !sigHash || !sigMessage || !token) {
      const message = 'approveFunding requires txHash, sigHash, sigMessage, and delegation token';
      throw new CardProviderError(CardProviderErrorCode.Unknown, message);
    }
    // Only the exact name "solana" has a path of its own; every other network goes to
    // /v1/delegation/evm/post-approval.
    const path = `/v1/delegation/${network === 'solana' ? 'solana' : 'evm'}/post-approval`;
    const body = { address, network, currency: currency.toLowerCase(), amount, txHash, sigHash, sigMessage, token };
    await this.#service.requestAs(tokens, path, { method: 'POST', body });
  }

  getUser(tokens: CardTokenSet): Promise<CardUser> {
    return this.#get(tokens, '/v1/user', UserSchema, 'getUser');
  }

  async createGoogleWalletProvisioningRequest(tokens: CardTokenSet): Promise<GoogleWalletProvisioning> {
    const path = '/v1/card/wallet/provision/google';
    const answer = await this.#service.requestAs(tokens, path, { method: 'POST', body: {} });
    // Parsed without throwing, so that an unusable answer ends in a ServerError with a message
    // that names the missing field.
    const result = v.safeParse(GoogleSchema, answer);
    if (result.success) return result.output.data;
    const message = 'Google Wallet provisioning response missing opaquePaymentCard';
    throw new CardProviderError(CardProviderErrorCode.ServerError, message);
  }

  async createApplePayProvisioningRequest(
    request: Record<string, unknown>,
    tokens: CardTokenSet,
  ): Promise<ApplePayProvisioning> {
    const path = '/v1/card/wallet/provision/apple';
    const answer = await this.#service.requestAs(tokens, path, { method: 'POST', body: request });
    const result = v.safeParse(AppleSchema, unwrapData(answer));
    if (result.success) return result.output;
    const message = 'Apple Pay provisioning response missing required fields';
    throw new CardProviderError(CardProviderErrorCode.ServerError, message);
  }

  getCashbackWallet(tokens: CardTokenSet): Promise<CardRewardWallet> {
    return this.#get(tokens, '/v1/wallet/cashback', RewardWalletSchema, 'getCashbackWallet');
  }

  getCashbackWithdrawEstimation(tokens: CardTokenSet): Promise<CardWithdrawEstimation> {
    const path = '/v1/wallet/cashback/withdrawal-estimate';
    return this.#get(tokens, path, EstimationSchema, 'getCashbackWithdrawEstimation');
  }

  withdrawCashback({ amount }: CardWithdrawRequest, tokens: CardTokenSet): Promise<CardWithdrawal> {
    return this.#withdraw(tokens, '/v1/wallet/cashback/withdrawals', amount, 'withdrawCashback');
  }

  getCreditWallet(tokens: CardTokenSet): Promise<CardCreditWallet> {
    return this.#get(tokens, '/v1/wallet/credit', CreditWalletSchema, 'getCreditWallet');
  }

  getCreditWithdrawEstimation(tokens: CardTokenSet): Promise<CardWithdrawEstimation> {
    const path = '/v1/wallet/credit/withdrawal-estimate';
    return this.#get(tokens, path, EstimationSchema, 'getCreditWithdrawEstimation');
  }

  withdrawCredit({ amount }: CardWithdrawRequest, tokens: CardTokenSet): Promise<CardWithdrawal> {
    return this.#withdraw(tokens, '/v1/wallet/credit/withdrawals', amount, 'withdrawCredit');
  }

  listTransactions(query: CardTransactionQuery, tokens: CardTokenSet): Promise<CardTransactionPage> {
    return listTransactions(this.#service, query, tokens);
  }

  /** The progress of a card application. */
  async getRegistrationStatus(onboardingId: string, country: string): Promise<CardRegistrationStatus> {
    const path = `/v1/auth/register/status/${encodeURIComponent(onboardingId)}`;
    // Registration calls carry no tokens, so the country decides the location that the request is
    // sent for.
    const answer = await this.#service.request(path, { location: mapCountryToLocation(country) });
    // An answer that is not a record becomes an empty one, which leads to the status "UNKNOWN"
    // instead of an exception.
    const data = isRecord(answer) ? answer : {};
    const verificationState = typeof data.verificationState === 'string' ? data.verificationState : undefined;
    // An empty state also counts as unknown: "" gives the status "UNKNOWN", while
    // verificationState stays "". The full answer is passed along in data.
    return { status: verificationState || 'UNKNOWN', verificationState, data };
  }

  /** Sends one step of an application unchanged. A refusal is returned with its message. */
  async submitOnboardingStep({ type, data, country }: CardOnboardingSubmission): Promise<CardOnboardingStepResult> {
    // For example, "physical_address" goes to register/address, while "consent" has no entry and
    // goes to register/consent under its own name.
    const step = STEP_PATHS[type] ?? encodeURIComponent(type);
    try {
      const request = { method: 'POST', body: data, location: mapCountryToLocation(country) } as const;
      // The await has to stay inside the try. Without it, data would be a promise and a refusal
      // would escape the catch.
      return { success: true, data: await this.#service.request(`/v1/auth/register/${step}`, request) };
    } catch (error) {
      this.#options.report(error, 'submitOnboardingStep');
      return { success: false, error: toErrorMessage(error) };
    }
  }

  /**
   * The request and the check share one try, so a failed request and an answer that does not fit
   * the schema both leave through mapApiError. The result type follows from the schema that is
   * passed in.
   */
  async #get<Schema extends v.GenericSchema>(
    tokens: CardTokenSet,
    path: string,
    schema: Schema,
    operation: string,
  ): Promise<v.InferOutput<Schema>> {
    try {
      return readAnswer(schema, await this.#service.requestAs(tokens, path), operation);
    } catch (error) {
      throw mapApiError(error, operation);
    }
  }

  /**
   * Returns the answer unchecked: freezing and unfreezing ignore it, while #withdraw and
   * #requestPicture check it themselves.
   */
  async #post(tokens: CardTokenSet, path: string, body: unknown, operation: string): Promise<unknown> {
    try {
      // Awaited here because a promise that is returned directly would reject outside this try,
      // and its error would not be mapped.
      return await this.#service.requestAs(tokens, path, { method: 'POST', body });
    } catch (error) {
      throw mapApiError(error, operation);
    }
  }

  /**
   * The answer is checked only after the issuer has accepted the request. An error from that check
   * therefore does not mean that nothing was withdrawn, and a blind retry could withdraw twice.
   */
  async #withdraw(tokens: CardTokenSet, path: string, amount: string, operation: string): Promise<CardWithdrawal> {
    return readAnswer(WithdrawalSchema, await this.#post(tokens, path, { amount }, operation), operation);
  }

  /**
   * The issuer answers with the URL of a picture instead of the card's details or PIN, and
   * customCss is sent along for its look.
   */
  async #requestPicture(
    tokens: CardTokenSet,
    path: string,
    { customCss }: CardPictureOptions,
    operation: string,
  ): Promise<CardPicture> {
    const { imageUrl } = readAnswer(PictureSchema, await this.#post(tokens, path, { customCss }, operation), operation);
    // The URL is handed on only if the service recognises it as its own. Any other one ends in an
    // error, so the app does not load it.
    if (this.#service.isOwnUrl(imageUrl)) return { url: imageUrl };
    throw new CardProviderError(CardProviderErrorCode.ServerError, 'The picture would come over an open line');
  }

  /** Invalid settings hide the assets that could be enabled, but not the card. */
  async #getDelegationSettings(tokens: CardTokenSet): Promise<CardDelegationSettings | null> {
    // Stays outside the try below, because a failed request must fail the load. Only settings that
    // arrive and do not pass validation become null.
    const answer = await this.#service
      .requestAs(tokens, '/v1/delegation/chain/config')
      .catch((error) => Promise.reject(mapApiError(error, 'getDelegationSettings')));
    try {
      return validateDelegationSettings(answer);
    } catch (error) {
      // Any other error, such as a TypeError, is passed on, so that a programming mistake does not
      // look like invalid settings.
      if (!(error instanceof CardError)) throw error;
      this.#options.report(error, 'getDelegationSettings');
      return null;
    }
  }

  /** The last approved limit for an asset, read from the chain. */
  async #fetchOriginalSpendingCap(
    asset: FundingAsset,
    settings: CardDelegationSettings | null,
  ): Promise<string | undefined> {
    const { chainId, symbol, decimals, walletAddress } = asset;
    const network = caipChainIdToNetwork[chainId];
    const urls = network && this.#options.nodeUrls[network];
    // The spender is the issuer's contract on the asset's own chain. Without settings, or if they
    // do not list that chain, there is none and no cap is read.
    const spender = settings?.networks.find((entry) => chainOfSettings(entry) === chainId)?.delegationContract;
    // The staging address wins if there is one. An empty string counts as missing in both places.
    const token = asset.stagingTokenAddress || asset.address;
    const isTracked = isEvm(chainId) && !SPENDING_LIMIT_UNSUPPORTED_TOKENS.includes(symbol.toUpperCase());
    // Decimals are compared with undefined because 0 is a valid number of decimals. The narrowing
    // also lets the lines below use these values without further checks.
    if (!isTracked || !urls || !spender || !token || decimals === undefined) return undefined;
    try {
      const approval = { owner: walletAddress as Hex, token: token as Hex, spender: spender as Hex, decimals };
      // With 6 decimals, a last approval of 2500000 gives "2.5". If no approval is found, the
      // result is undefined, the same as for an asset that is not tracked.
      return await readApprovedAmount(await findNode(urls), approval);
    } catch (error) {
      // The cap is only an addition to the home, so a failing node costs this one value and not
      // the whole load.
      this.#options.report(error, 'fetchOriginalSpendingCap');
      return undefined;
    }
  }
}

/**
 * The part before the colon names the family of chains: "eip155:8453" passes, an id that starts
 * with "solana:" does not. The approval events behind the spending cap exist only on EVM chains.
 */
const isEvm = (chainId: CaipChainId) => chainId.startsWith('eip155:');
/**
 * The order of the arguments matters: both addresses of the left asset are tried, but only the
 * main one of the right. Case is ignored, because the same EVM address may be written with or
 * without checksum capitals.
 */
const isSameToken = (left: FundingAsset, right: FundingAsset) =>
  left.chainId === right.chainId &&
  [left.address, left.stagingTokenAddress].some((address) => address?.toLowerCase() === right.address.toLowerCase());
