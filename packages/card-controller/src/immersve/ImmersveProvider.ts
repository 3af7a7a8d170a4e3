import { detail, type Hex, isValidHexAddress, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { readApprovedAmount } from '../approvalLogs';
import { CardApiError, CardProviderError, CardProviderErrorCode, isCardAuthTokenError, mapApiError } from '../errors';
import { mapAllowanceToFundingStatus } from '../fundingStatus';
import { judgeTokens } from '../judgeTokens';
import { listLimitAlerts } from '../limitAlerts';
import { findNode, readErc20AllowanceAndBalance } from '../node';
import type { CardProvider } from '../provider';
import { readAnswer } from '../readAnswer';
import {
  type CardAuthResult,
  type CardAuthSession,
  type CardCapabilities,
  type CardContactDetails,
  type CardCredentials,
  type CardDetails,
  type CardFundingSource,
  type CardHomeData,
  CardProviderIds,
  CardStatus,
  type CardTokenSet,
  type CardTokenVerdict,
  type CardTransactionPage,
  type CardTransactionQuery,
  CardType,
  type CreateCardRequest,
  emptyCardHomeData,
  type FundingAsset,
  FundingAssetStatus,
  type SpendingPrerequisiteOptions,
} from '../records';
import { decodeCardCursor, encodeCardCursor } from '../transactionCursor';
import {
  getImmersveFundingToken,
  type ImmersveConfig,
  type ImmersveFundingToken,
  type ImmersveProgramConfig,
} from './config';
import type { ImmersveService } from './ImmersveService';
import { decodeJwtExpiryMs, requireOwnSignIn } from './signIn';
import { ImmersveTransactionSchema, mapImmersveTransaction } from './transactions';

const CAPABILITIES: CardCapabilities = {
  authMethod: 'siwe',
  supportsOTP: false,
  supportsFundingApproval: true,
  supportsFundingLimits: false,
  fundingChains: ['eip155:8453', 'eip155:84532'],
  supportsFreeze: true,
  supportsPushProvisioning: false,
  onboarding: { type: 'webview', url: '' },
  supportsPinView: false,
  supportsPinSet: true,
  supportsCashback: false,
  supportsCredit: false,
  supportsSensitiveDetailsView: true,
  supportsTravel: false,
  supportsTransactionHistory: true,
  supportsMoneyAccountLinking: false,
};

/** Steps of the issuer's identity check that ask for data the wallet has already collected. */
const KYC_HIDDEN_STEPS = ['contact-details'];
const PAGE_SIZE = 50;

const Text = v.pipe(v.string(), v.nonEmpty());
const text = detail(v.nullable(v.string()));
const LoginStartSchema = v.object({ id: Text, signingChallenge: v.object({ message: Text }) });
const LoginEndSchema = v.object({ accessToken: Text, refreshToken: text, cardholderAccountId: Text });
const RenewalSchema = v.object({ accessToken: Text, refreshToken: text });
const FundingSourceSchema = v.object({
  id: Text,
  network: v.string(),
  balance: v.fallback(v.pipe(v.union([v.string(), v.number()]), v.transform(String)), ''),
  balanceCurrency: v.fallback(v.string(), ''),
  fundingChannelId: detail(v.string()),
});
const FundingSourceListSchema = v.object({ items: v.nullish(usableEntries(FundingSourceSchema), []) });
const SourceOfCardSchema = v.object({ network: v.string(), balanceCurrency: text, externalId: text });
const CardEntrySchema = v.object({ id: Text, status: v.string(), createdAt: text, regionCode: text });
const CardListSchema = v.object({ items: v.nullish(usableEntries(CardEntrySchema), []) });
const CardSchema = v.object({
  id: text,
  type: text,
  status: v.string(),
  panLast4: text,
  cardholderName: text,
  regionCode: text,
  cardProgramId: text,
  fundingSourceIds: v.fallback(v.nullish(v.array(v.string()), []), []),
});
const PageSchema = v.object({
  items: v.nullish(usableEntries(ImmersveTransactionSchema), []),
  pageInfo: detail(v.nullable(v.object({ nextCursor: text }))),
});
const CursorSchema = v.object({ c: v.string() });
const CallbackSchema = v.object({ callbackUrl: Text });
const CreatedSchema = v.object({ id: Text });

type ImmersveCard = v.InferOutput<typeof CardEntrySchema>;

const STATUSES: Record<string, CardStatus | undefined> = {
  active: CardStatus.ACTIVE,
  frozen: CardStatus.FROZEN,
  created: CardStatus.PENDING,
};

export type ImmersveProviderOptions = {
  service: ImmersveService;
  config: ImmersveConfig;
  getProgramConfig?(): ImmersveProgramConfig | undefined;
  /** The issuer's name for the chain that cards are paid from. */
  network: string;
  /** The nodes of each network, in the order in which they are tried. */
  nodeUrls: Readonly<Record<string, readonly string[] | undefined>>;
  report(error: unknown, operation: string, data?: Record<string, unknown>): void;
};

/** The card issuer Immersve. Its cardholders sign in with an account of the wallet. */
export class ImmersveProvider implements CardProvider {
  readonly id = CardProviderIds.Immersve;
  readonly capabilities = CAPABILITIES;
  readonly #options: ImmersveProviderOptions;
  readonly #service: ImmersveService;

  constructor(options: ImmersveProviderOptions) {
    this.#options = options;
    this.#service = options.service;
  }

  get programConfig(): ImmersveProgramConfig {
    return this.#options.getProgramConfig?.() ?? {};
  }

  initiateAuth(country: string, account?: { address: string }): Promise<CardAuthSession> {
    const { network, config } = this.#options;
    const { clientApplicationId, appUrl: url, baseUrl } = config;
    const address = account?.address;
    if (!address) return refuse('Immersve initiateAuth requires an account address');
    return this.#attempt('initiateAuth', { network, country }, async () => {
      const answer = await this.#service.post('/auth/login-init', {
        loginMethod: 'siwe',
        network,
        clientApplicationId,
        scopes: ['cardholder-partner'],
        address,
        url,
        autoSignup: true,
      });
      const { id, signingChallenge } = readAnswer(LoginStartSchema, answer, 'initiateAuth');
      const { message } = signingChallenge;
      requireOwnSignIn(message, { address, sites: [url, baseUrl] });
      return { id, currentStep: { type: 'siwe', message }, _metadata: { loginRequestId: id, address, country } };
    });
  }

  submitCredentials({ id, _metadata }: CardAuthSession, credentials: CardCredentials): Promise<CardAuthResult> {
    if (credentials.type !== 'siwe') return refuse(`Unsupported credential type: ${credentials.type}`);
    const { address, country } = _metadata;
    const { network } = this.#options;
    const place = { network, ...(typeof country === 'string' && { country }) };
    return this.#attempt('submitCredentials', place, async () => {
      const { signature } = credentials;
      const answer = await this.#service.post('/auth/login-complete', { loginRequestId: id, signature });
      const { cardholderAccountId, ...tokens } = readAnswer(LoginEndSchema, answer, 'submitCredentials');
      const tokenSet: CardTokenSet = {
        ...describeTokens(tokens),
        location: 'international',
        providerUserId: cardholderAccountId,
        cardholderAccountId,
        accountAddress: String(address),
      };
      return { done: true, tokenSet };
    });
  }

  async refreshTokens(old: CardTokenSet): Promise<CardTokenSet> {
    const { refreshToken, location, cardholderAccountId, accountAddress, keyringId } = old;
    const { InvalidCredentials } = CardProviderErrorCode;
    if (!refreshToken) throw new CardProviderError(InvalidCredentials, 'No refresh token available', 401);
    const { clientApplicationId, appUrl: origin } = this.#options.config;
    return this.#attempt('refreshTokens', {}, async () => {
      const answer = await this.#service
        .post('/auth/token', { refreshToken, clientApplicationId }, undefined, { origin })
        .catch((error) => {
          if (!(error instanceof CardApiError) || ![400, 401, 403].includes(error.statusCode)) throw error;
          throw new CardProviderError(InvalidCredentials, 'Refresh token rejected', error.statusCode);
        });
      const renewed = readAnswer(RenewalSchema, answer, 'refreshTokens');
      return {
        ...describeTokens({ ...renewed, refreshToken: renewed.refreshToken || refreshToken }),
        location,
        providerUserId: old.providerUserId ?? cardholderAccountId,
        cardholderAccountId,
        accountAddress,
        keyringId,
      };
    });
  }

  validateTokens(tokens: CardTokenSet): CardTokenVerdict {
    return judgeTokens(tokens);
  }

  async logout(tokens: CardTokenSet): Promise<void> {
    await this.#service.post('/auth/logout', { refreshToken: tokens.refreshToken }, tokens);
  }

  async createFundingSource(tokens: CardTokenSet): Promise<CardFundingSource> {
    const { cardholderAccountId: accountId, accountAddress: fundingAddress } = tokens;
    if (!accountId || !fundingAddress) {
      return refuse('createFundingSource: missing cardholder account id or address');
    }
    const fundingChannelId = this.#requireProgramValue('fundingChannelId');
    const { network } = this.#options;
    return this.#attempt('createFundingSource', { network }, async () => {
      const answer = await this.#service.post(
        '/api/funding-sources',
        { accountId, fundingChannelId, fundingAddress },
        tokens,
      );
      return readAnswer(FundingSourceSchema, answer, 'createFundingSource');
    });
  }

  getFundingSources(tokens: CardTokenSet): Promise<CardFundingSource[]> {
    const account = pathOfAccount(tokens);
    if (!account) return refuse('getFundingSources: missing cardholder account id');
    return this.#attempt('getFundingSources', {}, async () => {
      const answer = await this.#service.get(`${account}/funding-sources`, tokens);
      return readAnswer(FundingSourceListSchema, answer, 'getFundingSources').items ?? [];
    });
  }

  patchContactDetails({ email, phone }: CardContactDetails, tokens: CardTokenSet): Promise<void> {
    const account = pathOfAccount(tokens);
    if (!account) return refuse('patchContactDetails: missing cardholder account id');
    const body = {
      ...(email && { email: { emailAddress: email } }),
      ...(phone && { phone: { phoneNumber: phone } }),
    };
    return this.#attempt('patchContactDetails', {}, async () => {
      await this.#service.patch(`${account}/contact-details`, body, tokens);
    });
  }

  setExpectedSpend(monthlyAmount: string, tokens: CardTokenSet): Promise<void> {
    const account = pathOfAccount(tokens);
    if (!account) return refuse('setExpectedSpend: missing cardholder account id');
    return this.#attempt('setExpectedSpend', {}, async () => {
      await this.#service.patch(`${account}/expected-spend`, { monthlyAmount, currency: 'USD' }, tokens);
    });
  }

  getSpendingPrerequisites(
    fundingSourceId: string,
    { kycRedirectUrl, kycRegion }: SpendingPrerequisiteOptions,
    tokens: CardTokenSet,
  ): Promise<unknown> {
    const body = {
      cardProgramId: this.#requireProgramValue('cardProgramId'),
      fundingSourceId,
      spendableAmount: '1',
      spendableCurrency: 'USD',
      kycType: 'immersve-conducted',
      kycRedirectUrl,
      kycRegion,
      kycHiddenSteps: KYC_HIDDEN_STEPS,
    };
    return this.#attempt('getSpendingPrerequisites', { fundingSourceId, kycRegion }, () =>
      this.#service.post('/api/spending-prerequisites', body, tokens),
    );
  }

  /** Creates a card for a user who has met all prerequisites. */
  createCard({ fundingSourceId }: CreateCardRequest, tokens: CardTokenSet): Promise<CardDetails> {
    const { cardholderAccountId: accountId } = tokens;
    const cardProgramId = this.#requireProgramValue('cardProgramId');
    return this.#attempt('createCard', {}, async () => {
      const body = { accountId, cardProgramId, fundingSourceIds: [fundingSourceId], type: 'virtual' };
      const { id } = readAnswer(CreatedSchema, await this.#service.post('/api/cards', body, tokens), 'createCard');
      return mapImmersveCard(id, await this.#readCard(id, tokens));
    });
  }

  /** The data needed to continue an application that already has its card. */
  async getResumeCardInfo(tokens: CardTokenSet) {
    const current = await this.resolveCurrentCard(tokens);
    if (!current) return null;
    return this.#attempt('getResumeCardInfo', {}, async () => {
      const { cardProgramId, fundingSourceIds } = await this.#readCard(current.id, tokens);
      return { cardProgramId, fundingSourceIds: fundingSourceIds ?? [] };
    });
  }

  async resolveCurrentCard(tokens: CardTokenSet): Promise<ImmersveCard | null> {
    const account = pathOfAccount(tokens);
    if (!account) return refuse('resolveCurrentCard: missing cardholder account id');
    const answer = await this.#service.get(`${account}/cards?excludeExpired=true`, tokens);
    return pickCurrentCard(readAnswer(CardListSchema, answer, 'resolveCurrentCard').items ?? []);
  }

  getCardHomeData(_address: string, tokens: CardTokenSet): Promise<CardHomeData> {
    return this.#attempt('getCardHomeData', {}, async () => {
      const current = await this.resolveCurrentCard(tokens);
      if (!current) return { ...emptyCardHomeData(), actions: [{ type: 'enable_card' }] };
      if (isBeingMade(current)) {
        return { ...emptyCardHomeData(), alerts: [{ type: 'card_provisioning', dismissable: false }] };
      }
      const issued = await this.#readCard(current.id, tokens);
      const card = mapImmersveCard(current.id, issued, current.regionCode);
      const fundingAssets = await this.#fetchFundingAssets(issued.fundingSourceIds ?? [], tokens);
      const primaryFundingAsset = fundingAssets[0] ?? null;
      return {
        ...emptyCardHomeData(),
        card,
        primaryFundingAsset,
        fundingAssets,
        availableFundingAssets: fundingAssets,
        alerts: listLimitAlerts(primaryFundingAsset, card),
        actions: card.status === CardStatus.ACTIVE && primaryFundingAsset ? [{ type: 'add_funds', enabled: true }] : [],
      };
    });
  }

  async getCardDetails(tokens: CardTokenSet): Promise<CardDetails> {
    const { id, regionCode } = await this.#requireCurrentCard(tokens);
    return this.#attempt('getCardDetails', {}, async () =>
      mapImmersveCard(id, await this.#readCard(id, tokens), regionCode),
    );
  }

  freezeCard(cardId: string, tokens: CardTokenSet): Promise<void> {
    return this.#changeCard('freezeCard', `${pathOfCard(cardId)}/freeze`, {}, tokens);
  }

  unfreezeCard(cardId: string, tokens: CardTokenSet): Promise<void> {
    return this.#changeCard('unfreezeCard', `${pathOfCard(cardId)}/unfreeze`, {}, tokens);
  }

  setCardPin(cardId: string, pin: string, tokens: CardTokenSet): Promise<void> {
    return this.#changeCard('setCardPin', `${pathOfCard(cardId)}/pin`, { pin }, tokens);
  }

  async getCardSensitiveDetails(tokens: CardTokenSet): Promise<unknown> {
    const { id } = await this.#requireCurrentCard(tokens);
    return this.#attempt('getCardSensitiveDetails', {}, async () => {
      const answer = await this.#service.post(`${pathOfCard(id)}/pan-token`, {}, tokens);
      const { callbackUrl } = readAnswer(CallbackSchema, answer, 'getCardSensitiveDetails');
      if (!callbackUrl.startsWith('https://') && !callbackUrl.startsWith(`${this.#options.config.baseUrl}/`)) {
        throw new CardProviderError(CardProviderErrorCode.ServerError, 'The card number would come over an open line');
      }
      return this.#service.get(callbackUrl);
    });
  }

  async listTransactions(query: CardTransactionQuery, tokens: CardTokenSet): Promise<CardTransactionPage> {
    const { limit = PAGE_SIZE, cursor, fromDate, toDate } = query;
    const account = pathOfAccount(tokens);
    if (!account) return refuse('listTransactions: missing cardholder account id');
    const place = v.safeParse(CursorSchema, cursor && decodeCardCursor(cursor, this.id));
    const search = new URLSearchParams({
      statuses: 'all',
      limit: String(limit),
      ...(place.success && { cursor: place.output.c }),
      ...(fromDate !== undefined && { fromUTC: new Date(fromDate).toISOString() }),
      ...(toDate !== undefined && { toUTC: new Date(toDate).toISOString() }),
    });
    try {
      const answer = await this.#service.get(`${account}/transactions?${search}`, tokens);
      const { items, pageInfo } = readAnswer(PageSchema, answer, 'listTransactions');
      const next = pageInfo?.nextCursor;
      return {
        items: (items ?? []).map(mapImmersveTransaction),
        ...(next && { nextCursor: encodeCardCursor(this.id, { c: next }) }),
      };
    } catch (error) {
      throw mapApiError(error, 'listTransactions');
    }
  }

  async #readCard(cardId: string, tokens: CardTokenSet) {
    return readAnswer(CardSchema, await this.#service.get(pathOfCard(cardId), tokens), 'readCard');
  }

  async #requireCurrentCard(tokens: CardTokenSet): Promise<ImmersveCard> {
    const card = await this.resolveCurrentCard(tokens);
    if (card) return card;
    throw new CardProviderError(CardProviderErrorCode.NoCard, 'User has no card', 404);
  }

  #changeCard(operation: string, path: string, body: object, tokens: CardTokenSet): Promise<void> {
    return this.#attempt(operation, {}, async () => {
      await this.#service.post(path, body, tokens);
    });
  }

  /**
   * Sources that the issuer no longer knows are left out. Any other failure is thrown, so that the list is never
   * incomplete.
   */
  async #fetchFundingAssets(ids: readonly string[], tokens: CardTokenSet): Promise<FundingAsset[]> {
    const assets = await Promise.all(
      ids.map(async (fundingSourceId) => {
        try {
          const path = `/api/funding-source/${encodeURIComponent(fundingSourceId)}`;
          const source = readAnswer(SourceOfCardSchema, await this.#service.get(path, tokens), 'fetchFundingAssets');
          return await this.#mapFundingSource(source, tokens);
        } catch (error) {
          const isGone = error instanceof CardApiError && error.statusCode === 404;
          if (!isGone) throw error;
          this.#options.report(error, 'fetchFundingAssets', { fundingSourceId });
          return undefined;
        }
      }),
    );
    return assets.filter((asset) => asset !== undefined);
  }

  async #mapFundingSource(
    { network, balanceCurrency, externalId }: v.InferOutput<typeof SourceOfCardSchema>,
    { accountAddress }: CardTokenSet,
  ): Promise<FundingAsset | undefined> {
    let token: ImmersveFundingToken;
    try {
      token = getImmersveFundingToken(network);
    } catch (error) {
      this.#options.report(error, 'mapFundingSource', { network });
      return undefined;
    }
    const walletAddress = accountAddress || externalId || '';
    const symbol = balanceCurrency || token.symbol;
    const onChain = await this.#resolveOnChainSpendableBalance(walletAddress, token, network);
    const { spendingCap } = onChain;
    // A used-up limit still counts as a limit.
    const isLimited =
      spendingCap !== '' && mapAllowanceToFundingStatus(Number(spendingCap)) !== FundingAssetStatus.Active;
    return {
      symbol,
      name: symbol,
      address: token.address,
      walletAddress,
      decimals: token.decimals,
      chainId: token.chainId,
      ...onChain,
      priority: 0,
      status: isLimited ? FundingAssetStatus.Limited : FundingAssetStatus.Active,
      delegationContract: this.programConfig.spenderAddress,
      assumeUsdParity: USD_COINS.includes(symbol.toUpperCase()),
    };
  }

  /** Both values are empty if the chain could not be read. */
  async #resolveOnChainSpendableBalance(owner: string, { address, decimals }: ImmersveFundingToken, network: string) {
    const unread = { spendableBalance: '', spendingCap: '' };
    const { spenderAddress } = this.programConfig;
    if (!spenderAddress || !isValidHexAddress(owner)) return unread;
    try {
      const node = await findNode(this.#options.nodeUrls[network] ?? []);
      const approval = { token: address as Hex, owner: owner as Hex, spender: spenderAddress as Hex, decimals };
      const [{ spendableBalance, allowance }, originalSpendingCap] = await Promise.all([
        readErc20AllowanceAndBalance(node, approval),
        readApprovedAmount(node, approval).catch((error) => {
          this.#options.report(error, 'readApprovedAmount', { network });
          return undefined;
        }),
      ]);
      return { spendableBalance, spendingCap: allowance, ...(originalSpendingCap && { originalSpendingCap }) };
    } catch (error) {
      this.#options.report(error, 'resolveOnChainSpendableBalance', { network, token: address });
      return unread;
    }
  }

  #requireProgramValue(key: keyof ImmersveProgramConfig): string {
    const value = this.programConfig[key];
    if (value) return value;
    throw new CardProviderError(CardProviderErrorCode.Unknown, `The card programme has no ${key}`);
  }

  /**
   * Reports and converts a failure. Session errors are passed on unchanged, so that the caller can renew the session.
   */
  async #attempt<Result>(
    operation: string,
    data: Record<string, unknown>,
    run: () => Promise<Result>,
  ): Promise<Result> {
    try {
      return await run();
    } catch (error) {
      if (!isCardAuthTokenError(error)) {
        const { statusCode: httpStatus, errorCode } = error instanceof CardApiError ? error : {};
        this.#options.report(error, operation, { ...data, httpStatus, errorCode });
      }
      throw mapApiError(error, operation);
    }
  }
}

const USD_COINS = ['USDC', 'USDT', 'DAI', 'USD'];

const refuse = (message: string): Promise<never> =>
  Promise.reject(new CardProviderError(CardProviderErrorCode.Unknown, message));

const isBeingMade = ({ status }: ImmersveCard) => status === 'created';
const pathOfCard = (cardId: string) => `/api/cards/${encodeURIComponent(cardId)}`;
const pathOfAccount = ({ cardholderAccountId }: CardTokenSet) =>
  cardholderAccountId && `/api/accounts/${encodeURIComponent(cardholderAccountId)}`;

/** Active cards come first, then the newest. */
export function pickCurrentCard(cards: readonly ImmersveCard[]): ImmersveCard | null {
  const rank = ({ status }: ImmersveCard) => (status === 'active' ? 0 : 1);
  const age = ({ createdAt }: ImmersveCard) => Date.parse(createdAt ?? '') || 0;
  const [first] = cards
    .filter(({ status }) => status !== 'cancelled')
    .sort((left, right) => rank(left) - rank(right) || age(right) - age(left));
  return first ?? null;
}

function describeTokens({ accessToken, refreshToken }: v.InferOutput<typeof RenewalSchema>) {
  const refreshTokenExpiresAt = refreshToken ? decodeJwtExpiryMs(refreshToken) : null;
  return {
    accessToken,
    ...(refreshToken && { refreshToken }),
    accessTokenExpiresAt: decodeJwtExpiryMs(accessToken) ?? 0,
    ...(refreshTokenExpiresAt && { refreshTokenExpiresAt }),
  };
}

function mapImmersveCard(id: string, card: v.InferOutput<typeof CardSchema>, regionCode?: string | null): CardDetails {
  const status = STATUSES[card.status] ?? CardStatus.BLOCKED;
  return {
    id,
    status,
    type: card.type === 'virtual' ? CardType.VIRTUAL : CardType.PHYSICAL,
    lastFour: card.panLast4 ?? '',
    holderName: card.cardholderName ?? '',
    isFreezable: status === CardStatus.ACTIVE || status === CardStatus.FROZEN,
    regionCode: card.regionCode ?? regionCode ?? undefined,
    hasPin: true,
  };
}
