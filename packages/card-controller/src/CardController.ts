import { BaseController, fetchJson, type StateMetadata } from '@nembra/controller-host';
import { isEvmAccountType, isSameAddress } from '@nembra/primitives';
import { CardHome } from './CardHome';
import type { CardService, SupportedRegions } from './CardService';
import { CardSession } from './CardSession';
import type { CardOnboardingStore, CardTokenStore } from './createSecretStore';
import { CardApiError, CardProviderError, CardProviderErrorCode, isAnswerLost } from './errors';
import { type CardFeatureFlag, readCardFeatureFlag } from './flags';
import { lowerSpendingCap } from './fundingStatus';
import { type FundingIdentity, isSameFundingAsset, pickPrimaryAsset, reorderAssets } from './orderAssets';
import type { CardProvider } from './provider';
import {
  type CardAuthResult,
  type CardAuthSession,
  type CardCapabilities,
  type CardCredentials,
  type CardDetails,
  type CardHomeData,
  type CardPicture,
  type CardPictureOptions,
  type CardProviderId,
  CardProviderIds,
  CardStatus,
  type CardTokenSet,
  type CardTransaction,
  type CardTransactionPage,
  type CardTransactionQuery,
  type DelegationMessageRequest,
  emptyCardHomeData,
  type FundingAsset,
} from './records';
import {
  CARD_CONTROLLER_NAME,
  type CardControllerMessenger,
  type CardControllerMethods,
  type CardControllerState,
  type CardProviderData,
  type OpenCardOrder,
  type OpenCardPayout,
  type OpenCardPayouts,
  type PendingFunding,
} from './types';

export const DEFAULT_CARD_PROVIDER_ID = CardProviderIds.Baanx;

const CARDHOLDER_CHECK_DELAY_MS = 50;
/** How long a change may take to reach the issuer after the wallet has given up waiting for the answer. */
const LATE_CHANGE_MS = 15_000;
const CARDHOLDER_BATCH_SIZE = 50;
const CARDHOLDER_BATCHES_AT_ONCE = 3;

export type CardFailure = {
  /** The operation that failed. */
  method: string;
  provider?: CardProviderId;
  data?: Record<string, unknown>;
};

export type CardPlatform = {
  /** Whether outside services may be called without an action of the user. */
  mayAskUnbidden(): boolean;
  reportError(error: unknown, failure: CardFailure): void;
  /** Measures how long the card's home data takes to load. */
  traceHomeFetch<Result>(isAuthenticated: boolean, read: () => Promise<Result>): Promise<Result>;
  /** Clears fetched data, so that it is not shown to the next user. */
  forgetServerData(): void;
  /** Clears what screens store about a card application. */
  resetCardState(): void;
};

export type CardControllerOptions = {
  messenger: CardControllerMessenger;
  state?: Partial<CardControllerState>;
  platform: CardPlatform;
  /** Creates each issuer's provider when it is first needed. */
  createProvider: Partial<Record<CardProviderId, () => CardProvider>>;
  createCardService(): CardService;
  tokenStore: CardTokenStore;
  onboardingStore: CardOnboardingStore;
};

export const getDefaultCardControllerState = (): CardControllerState => ({
  selectedCountry: null,
  activeProviderId: null,
  cardholderAccounts: [],
  isAuthenticated: false,
  providerUserId: null,
  lastUnauthenticatedReason: null,
  cardHomeData: null,
  cardHomeDataAddress: null,
  cardHomeDataStatus: 'idle',
  cardHomeDataReadAt: null,
  cardHomeDataFetchedThisSession: false,
  providerData: {},
});

// The user's card data and spending are private, so they are left out of logs and snapshots.
const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata: StateMetadata<CardControllerState> = {
  selectedCountry: kept,
  activeProviderId: { ...kept, includeInStateLogs: true, includeInDebugSnapshot: true },
  cardholderAccounts: kept,
  isAuthenticated: { ...kept, includeInStateLogs: true, includeInDebugSnapshot: true },
  providerUserId: kept,
  lastUnauthenticatedReason: { ...kept, includeInStateLogs: true },
  cardHomeData: { ...kept, toStored: withoutPersonalData },
  cardHomeDataAddress: kept,
  cardHomeDataStatus: { ...kept, includeInStateLogs: true },
  cardHomeDataReadAt: kept,
  cardHomeDataFetchedThisSession: { ...kept, persist: false },
  providerData: kept,
};

/** The user's payment card, from any issuer. Session tokens never enter the state. */
export class CardController
  extends BaseController<typeof CARD_CONTROLLER_NAME, CardControllerState, CardControllerMessenger>
  implements CardControllerMethods
{
  /** The progress of a card application, so that it can continue after the app was closed. */
  readonly onboardingStore: CardOnboardingStore;
  readonly #options: CardControllerOptions;
  readonly #session: CardSession;
  readonly #home: CardHome;
  readonly #providers = new Map<CardProviderId, CardProvider>();
  #cardService: CardService | undefined;
  #signIn: SignIn | undefined;
  #cardholderCheckTimer: ReturnType<typeof setTimeout> | undefined;
  #lateChangeTimer: ReturnType<typeof setTimeout> | undefined;
  #resetInProgress = false;
  #resetCount = 0;

  constructor(options: CardControllerOptions) {
    const { messenger, state, tokenStore } = options;
    super({
      name: CARD_CONTROLLER_NAME,
      metadata,
      messenger,
      state: {
        ...getDefaultCardControllerState(),
        ...state,
        // Nulls may be missing in stored data, but the card's home needs them to tell "no card" from "not known".
        ...(state?.cardHomeData && { cardHomeData: { ...emptyCardHomeData(), ...state.cardHomeData } }),
        // The app was closed while the data loaded.
        ...(state?.cardHomeDataStatus === 'loading' && { cardHomeDataStatus: 'idle' }),
      },
    });
    this.#options = options;
    this.onboardingStore = options.onboardingStore;
    this.#session = new CardSession({
      tokenStore,
      getActiveProvider: () => this.#findProvider(this.state.activeProviderId),
      isShownAsOpen: () => this.state.isAuthenticated,
      onAlive: (providerId, tokens) =>
        this.#change({ isAuthenticated: true, ...this.#describeUser(providerId, tokens) }),
      // After signing in again the user can still complete an approval that is already on chain.
      onEnded: (reason) => this.#forgetUser(reason, { keepsFunding: true }),
      report: (error, method, provider) => this.#report(error, { method, provider }),
    });
    this.#home = new CardHome({
      getState: () => this.state,
      update: (change) => this.#change(change),
      resolveAddress: () => this.#resolveCardHomeDataAddress(),
      read: (address) =>
        options.platform.traceHomeFetch(this.state.isAuthenticated, () => this.getCardHomeData(address)),
      report: (error, method) => this.#report(error, { method }),
    });
    messenger.registerMethodActionHandlers(this, ['fetchCardHomeData', 'listTransactions']);
    this.#subscribeToEvents();
  }

  async resolveProviderIdForCountry(country: string): Promise<CardProviderId | null> {
    // Existing cardholders choose "international" instead of a country.
    if (country === 'international') return CardProviderIds.Baanx;
    let failure: unknown;
    if (this.#options.createProvider[CardProviderIds.Immersve]) {
      const { regions } = await this.getSupportedRegions(CardProviderIds.Immersve).catch((error) => {
        failure = error;
        return { regions: [] };
      });
      if (regions.some(({ code }) => code.toUpperCase() === country.toUpperCase())) return CardProviderIds.Immersve;
    }
    const baanx = this.#findProvider(CardProviderIds.Baanx);
    if (await baanx?.servesCountry?.(country)) return CardProviderIds.Baanx;
    // The country may be on the list that could not be fetched, so it cannot be called unserved.
    if (failure) throw failure;
    return null;
  }

  async setSelectedCountry(country: string, knownProviderId?: CardProviderId): Promise<void> {
    this.#change({ selectedCountry: country });
    const providerId =
      knownProviderId ??
      (await this.resolveProviderIdForCountry(country).catch((error) => {
        this.#report(error, { method: 'setSelectedCountry' });
        return null;
      }));
    // The user has chosen another country meanwhile.
    if (providerId && this.state.selectedCountry === country) this.#activate(providerId);
  }

  /** The issuer of the session or sign-in; without one, the default issuer. */
  getActiveProvider(): CardProvider {
    const provider = this.#findProvider(this.state.activeProviderId) ?? this.#findProvider(DEFAULT_CARD_PROVIDER_ID);
    if (!provider) throw new Error('The card has no issuer');
    return provider;
  }

  getCapabilities(): CardCapabilities {
    return this.getActiveProvider().capabilities;
  }

  async initiateAuth({
    country,
    account,
  }: {
    country: string;
    account?: { address: string };
  }): Promise<CardAuthSession> {
    const provider = this.getActiveProvider();
    this.#activate(provider.id);
    const signIn: SignIn = { provider };
    this.#signIn = signIn;
    const session = await provider.initiateAuth(country, account);
    // The user has left the sign-in, or started a new one.
    if (this.#signIn !== signIn) throw signInEnded();
    this.#signIn = { provider, session };
    return session;
  }

  async submitCredentials(credentials: CardCredentials): Promise<CardAuthResult> {
    const signIn = this.#signIn;
    if (!signIn?.session) throw unknownError('submitCredentials: no active auth session');
    const { provider, session } = signIn;
    const result = await provider.submitCredentials(session, credentials);
    const { done, nextStep, tokenSet } = result;
    if (this.#signIn !== signIn) {
      // The user has left: without a logout, a session that the app does not know would stay open at the issuer.
      if (tokenSet) this.#endAtIssuer(provider, tokenSet);
      throw signInEnded();
    }
    this.#signIn = nextStep && { provider, session: { ...session, currentStep: nextStep } };
    if (done && tokenSet) await this.#startSession(provider, tokenSet);
    return result;
  }

  /** Cancels the current sign-in. */
  cancelAuth(): void {
    this.#signIn = undefined;
  }

  async getValidTokens(): Promise<CardTokenSet | null> {
    const reading = await this.#session.read();
    return reading.kind === 'open' ? reading.tokens : null;
  }

  /**
   * Runs a screen's request to an issuer with the session's tokens. Throws if another issuer is active, as the tokens
   * are not meant for this one.
   */
  callWithValidTokens<Result>(
    providerId: CardProviderId,
    operation: (tokens: CardTokenSet) => Promise<Result>,
  ): Promise<Result> {
    return this.#session.run((provider, tokens) => {
      if (provider.id !== providerId) throw unknownError('Another card issuer is active');
      return operation(tokens);
    });
  }

  async validateAndRefreshSession(): Promise<{ isAuthenticated: boolean }> {
    await this.#session.read();
    return { isAuthenticated: this.state.isAuthenticated };
  }

  async logout(): Promise<void> {
    if (!this.state.activeProviderId) return;
    await this.#endAllSessions('logout');
  }

  /** Counts the resets of the card: answers to requests from before a reset must be ignored. */
  get resetCount(): number {
    return this.#resetCount;
  }

  /** Deletes the user and all card data. It never throws. */
  async resetAll(): Promise<void> {
    this.#resetCount += 1;
    clearTimeout(this.#cardholderCheckTimer);
    await this.#endAllSessions('resetAll/providerLogout');
    for (const id of Object.values(CardProviderIds)) {
      await this.onboardingStore
        .remove(id)
        .catch((error) => this.#report(error, { method: 'resetAll/providerCleanup', provider: id }));
    }
    try {
      this.#home.invalidate();
      this.update(() => getDefaultCardControllerState());
      this.#options.platform.resetCardState();
    } catch (error) {
      this.#report(error, { method: 'resetAll' });
    }
  }

  /** While the wallet is being replaced, its events must not start any card requests. */
  setResetInProgress(isInProgress: boolean): void {
    this.#resetInProgress = isInProgress;
  }

  invalidateFetch(): void {
    this.#home.invalidate();
  }

  fetchCardHomeData(options?: { force?: boolean }): Promise<void> {
    return this.#home.fetch(options);
  }

  async getCardHomeData(address: string): Promise<CardHomeData> {
    const reading = await this.#session.read();
    if (reading.kind !== 'signed-out') {
      return this.#session.runIn(reading, (provider, tokens) => provider.getCardHomeData(address, tokens));
    }
    const provider = this.getActiveProvider();
    const reader = provider.getOnChainAssets ? provider : this.#findProvider(DEFAULT_CARD_PROVIDER_ID);
    return (await reader?.getOnChainAssets?.(address)) ?? emptyCardHomeData();
  }

  getCardDetails(): Promise<CardDetails> {
    return this.#session.run((provider, tokens) => provider.getCardDetails(tokens));
  }

  freezeCard(cardId: string): Promise<void> {
    return this.#setCardStatus(CardStatus.FROZEN, 'freezeCard', (provider, tokens) =>
      provider.freezeCard(cardId, tokens),
    );
  }

  unfreezeCard(cardId: string): Promise<void> {
    return this.#setCardStatus(CardStatus.ACTIVE, 'unfreezeCard', (provider, tokens) =>
      provider.unfreezeCard(cardId, tokens),
    );
  }

  async updateAssetPriority(chosen: FundingAsset, assets: readonly FundingAsset[]): Promise<void> {
    const before = this.state.cardHomeData;
    const fundingAssets = reorderAssets(chosen, assets);
    if (before) {
      this.#changeHome({
        fundingAssets,
        primaryFundingAsset: pickPrimaryAsset(fundingAssets),
        availableFundingAssets: reorderAssets(chosen, before.availableFundingAssets),
      });
    }
    const shown = this.state.cardHomeData;
    const { generation } = this.#session;
    try {
      await this.#call('updateAssetPriority', 'Asset priority not supported', (update, tokens) =>
        update(chosen, assets, tokens),
      );
    } catch (error) {
      const isOurs =
        generation === this.#session.generation && this.state.cardHomeData?.fundingAssets === shown?.fundingAssets;
      if (before && isOurs) {
        const { fundingAssets, primaryFundingAsset, availableFundingAssets } = before;
        this.#changeHome({ fundingAssets, primaryFundingAsset, availableFundingAssets });
      }
      // The issuer may have changed the order all the same, or the last answer may have lacked its ids of the tokens.
      this.#home.invalidate();
      const reading = this.fetchCardHomeData({ force: true });
      if (!isAnswerLost(error)) {
        reading.catch((problem) => this.#report(problem, { method: 'updateAssetPriority' }));
        throw error;
      }
      await reading;
      const first = this.state.cardHomeData?.fundingAssets[0];
      if (first && isSameFundingAsset(first, chosen)) return;
      throw error;
    }
    // A request sent before the change would bring the old order back.
    this.#home.invalidate();
    this.fetchCardHomeData({ force: true }).catch((error) => this.#report(error, { method: 'updateAssetPriority' }));
  }

  noteAllowance(funding: FundingIdentity, allowance: string): void {
    const { cardHomeData: home } = this.state;
    if (!home) return;
    const lower = (asset: FundingAsset) =>
      isSameFundingAsset(asset, funding) ? lowerSpendingCap(asset, allowance) : asset;
    const fundingAssets = home.fundingAssets.map(lower);
    this.#changeHome({
      fundingAssets,
      primaryFundingAsset: pickPrimaryAsset(fundingAssets),
      availableFundingAssets: home.availableFundingAssets.map(lower),
    });
    this.#home.restart();
  }

  getCardDetailsView(options: CardPictureOptions): Promise<CardPicture> {
    return this.#call('getCardDetailsView', 'Card details view not supported', (view, tokens) => view(tokens, options));
  }

  getCardPinView(options: CardPictureOptions): Promise<CardPicture> {
    return this.#call('getCardPinView', 'Card PIN view not supported', (view, tokens) => view(tokens, options));
  }

  readonly setCardPin = this.#passOn('setCardPin', 'Card PIN set not supported');
  readonly getCardSensitiveDetails = this.#passOn('getCardSensitiveDetails', 'Card sensitive details not supported');
  readonly createFundingSource = this.#passOn('createFundingSource', 'Funding source creation not supported');
  readonly getFundingSources = this.#passOn('getFundingSources', 'Listing funding sources not supported');
  readonly getSpendingPrerequisites = this.#passOn('getSpendingPrerequisites', 'Spending prerequisites not supported');
  readonly createCard = this.#passOn('createCard', 'Card creation not supported');
  readonly patchContactDetails = this.#passOn('patchContactDetails', 'Contact details update not supported');
  readonly setExpectedSpend = this.#passOn('setExpectedSpend', 'Expected spend not supported');
  readonly approveFunding = this.#passOn('approveFunding', 'Funding approval not supported');
  readonly fetchDelegationChallenge = this.#passOn('fetchDelegationChallenge', 'Delegation challenge not supported');
  readonly getUser = this.#passOn('getUser', 'User details not supported');
  readonly createGoogleWalletProvisioningRequest = this.#passOn(
    'createGoogleWalletProvisioningRequest',
    'Google Wallet provisioning not supported',
  );
  readonly createApplePayProvisioningRequest = this.#passOn(
    'createApplePayProvisioningRequest',
    'Apple Pay provisioning not supported',
  );
  readonly getCashbackWallet = this.#passOn('getCashbackWallet', 'Cashback not supported');
  readonly getCashbackWithdrawEstimation = this.#passOn('getCashbackWithdrawEstimation', 'Cashback not supported');
  readonly withdrawCashback = this.#passOn('withdrawCashback', 'Cashback withdrawal not supported');
  readonly getCreditWallet = this.#passOn('getCreditWallet', 'Credit not supported');
  readonly getCreditWithdrawEstimation = this.#passOn('getCreditWithdrawEstimation', 'Credit not supported');
  readonly withdrawCredit = this.#passOn('withdrawCredit', 'Credit withdrawal not supported');

  /** The user's approval that has not been reported to the issuer yet. */
  get pendingFunding(): PendingFunding | undefined {
    return this.#getOwnData()?.pendingFunding;
  }

  setPendingFunding(pending: Omit<PendingFunding, 'userId'> | undefined): void {
    const { providerUserId: userId } = this.state;
    this.#changeOwnData({ pendingFunding: pending && { ...pending, userId } });
  }

  /** The user's card order, until it is known to be paid. */
  get openOrder(): OpenCardOrder | undefined {
    return this.#getOwnData()?.openOrder;
  }

  setOpenOrder(order: OpenCardOrder | undefined): void {
    const { providerUserId: userId } = this.state;
    this.#changeOwnData({ openOrder: order && { ...order, userId } });
  }

  /** Notes where the open order is paid. The payment page can outlive the session. */
  noteOrderReceiver(address: string): void {
    const { activeProviderId, providerData } = this.state;
    const openOrder = activeProviderId ? providerData[activeProviderId]?.openOrder : undefined;
    const { receivers = [] } = openOrder ?? {};
    if (!openOrder || receivers.some((known) => isSameAddress(known.address, address))) return;
    this.#changeOwnData({ openOrder: { ...openOrder, receivers: [...receivers, { address, askedAt: Date.now() }] } });
  }

  get openPayouts(): OpenCardPayouts | undefined {
    return this.#getOwnData()?.openPayouts;
  }

  setOpenPayout(owed: keyof OpenCardPayouts, payout: OpenCardPayout | undefined): void {
    const { providerUserId: userId } = this.state;
    this.#changeOwnData({ openPayouts: { ...this.openPayouts, [owed]: payout, userId } });
  }

  #getOwnData(): CardProviderData | undefined {
    const { activeProviderId, isAuthenticated, providerData } = this.state;
    return activeProviderId && isAuthenticated ? providerData[activeProviderId] : undefined;
  }

  #changeOwnData(change: CardProviderData): void {
    const { activeProviderId, providerData } = this.state;
    if (!activeProviderId) return;
    const data = { ...providerData[activeProviderId], ...change };
    this.#change({ providerData: { ...providerData, [activeProviderId]: data } });
  }

  generateCardDelegationSignatureMessage(request: DelegationMessageRequest): string {
    const provider = this.getActiveProvider();
    if (!provider.generateCardDelegationSignatureMessage) {
      throw unknownError('Card delegation signature message not supported');
    }
    return provider.generateCardDelegationSignatureMessage(request);
  }

  listTransactions(query: CardTransactionQuery = {}): Promise<CardTransactionPage> {
    return this.#call('listTransactions', 'Transaction history not supported', (list, tokens) => list(query, tokens));
  }

  async getCardTransaction(id: string): Promise<CardTransaction> {
    if (this.getActiveProvider().getTransaction) {
      return this.#call('getTransaction', 'Transaction history not supported', (get, tokens) => get(id, tokens));
    }
    const { items } = await this.listTransactions({ limit: 50 });
    const found = items.find((transaction) => transaction.id === id);
    if (found) return found;
    throw new CardProviderError(CardProviderErrorCode.NotFound, `Transaction not found: ${id}`, 404);
  }

  getSupportedRegions(providerId: CardProviderId): Promise<SupportedRegions> {
    return this.#askCardService((service) => service.getSupportedRegions(providerId));
  }

  joinWaitlist(request: { email: string; country: string }): Promise<void> {
    return this.#askCardService((service) => service.joinWaitlist(request));
  }

  async #askCardService<Result>(ask: (service: CardService) => Promise<Result>): Promise<Result> {
    this.#cardService ??= this.#options.createCardService();
    try {
      return await ask(this.#cardService);
    } catch (error) {
      if (!(error instanceof CardApiError)) throw error;
      const { statusCode, message } = error;
      const { ServerError, Network, Unknown } = CardProviderErrorCode;
      if (statusCode === 502) {
        throw new CardProviderError(ServerError, 'Supported regions are temporarily unavailable', 502);
      }
      throw new CardProviderError(statusCode === 0 ? Network : Unknown, message, statusCode);
    }
  }

  override destroy(): void {
    clearTimeout(this.#cardholderCheckTimer);
    clearTimeout(this.#lateChangeTimer);
    this.#session.forget();
    this.#home.invalidate();
    super.destroy();
  }

  #subscribeToEvents(): void {
    const { messenger } = this;
    messenger.subscribe('KeyringController:unlock', () => {
      if (this.#resetInProgress || !this.#options.platform.mayAskUnbidden()) return;
      this.#triggerCardholderCheck();
      this.#resumeSession().catch((error) => this.#report(error, { method: '#onUnlock' }));
    });
    messenger.subscribe(
      'AccountTreeController:stateChange',
      (_ids: string) => {
        if (this.#resetInProgress) return;
        this.#triggerCardholderCheck();
        this.#discardCardHomeDataFromOtherAccount();
      },
      ({ accountTree }) =>
        Object.values(accountTree.wallets)
          .flatMap(({ groups }) => Object.values(groups).flatMap(({ accounts }) => accounts))
          .sort()
          .join(','),
    );
    messenger.subscribe(
      'RemoteFeatureFlagController:stateChange',
      (_flag: string) => {
        if (!this.#resetInProgress) this.#triggerCardholderCheck();
      },
      ({ remoteFeatureFlags }) => JSON.stringify(remoteFeatureFlags.cardFeature ?? {}),
    );
  }

  async #resumeSession(): Promise<void> {
    const { isAuthenticated } = await this.validateAndRefreshSession();
    if (isAuthenticated && !this.#resetInProgress) await this.fetchCardHomeData();
  }

  #triggerCardholderCheck(): void {
    clearTimeout(this.#cardholderCheckTimer);
    if (!this.#options.platform.mayAskUnbidden()) return;
    this.#cardholderCheckTimer = setTimeout(() => {
      const { accountsApiUrl } = this.#readFlag()?.constants ?? {};
      const { accounts } = this.messenger.call('AccountsController:getState').internalAccounts;
      const ids = Object.values(accounts)
        .filter(({ type }) => isEvmAccountType(type))
        .map(({ address }) => `eip155:0:${address}`);
      this.checkCardholderAccounts(ids, accountsApiUrl).catch((error) =>
        this.#report(error, { method: '#triggerCardholderCheck' }),
      );
    }, CARDHOLDER_CHECK_DELAY_MS);
  }

  /** Checks which accounts belong to a cardholder. Accounts that could not be checked keep their status. */
  async checkCardholderAccounts(ids: readonly string[], accountsApiUrl: string | undefined): Promise<void> {
    if (ids.length === 0 || !accountsApiUrl) return;
    const resets = this.#resetCount;
    const batches: string[][] = [];
    for (let start = 0; start < ids.length; start += CARDHOLDER_BATCH_SIZE) {
      batches.push(ids.slice(start, start + CARDHOLDER_BATCH_SIZE).map((id) => id.toLowerCase()));
    }
    const found: string[] = [];
    let hasAnswer = false;
    for (let start = 0; start < batches.length; start += CARDHOLDER_BATCHES_AT_ONCE) {
      const group = batches.slice(start, start + CARDHOLDER_BATCHES_AT_ONCE);
      const answers = await Promise.allSettled(group.map((batch) => fetchCardholderBatch(batch, accountsApiUrl)));
      for (const [index, answer] of answers.entries()) {
        if (answer.status === 'fulfilled') {
          hasAnswer = true;
          found.push(...answer.value);
        } else {
          const batch = group[index] ?? [];
          found.push(...this.state.cardholderAccounts.filter((id) => batch.includes(id)));
          this.#report(answer.reason, { method: 'checkCardholderAccounts', data: { accountCount: ids.length } });
        }
      }
    }
    if (hasAnswer && resets === this.#resetCount) this.#change({ cardholderAccounts: [...new Set(found)] });
  }

  #readFlag(): CardFeatureFlag | undefined {
    return readCardFeatureFlag(this.messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags);
  }

  /** The address of the selected EVM account. Just after the start, accounts may not be in groups yet. */
  #resolveCardHomeDataAddress(): string | undefined {
    const { accounts, selectedAccount } = this.messenger.call('AccountsController:getState').internalAccounts;
    const group = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    const candidates = group.length > 0 ? group : [accounts[selectedAccount]];
    return candidates.find((account) => account && isEvmAccountType(account.type))?.address;
  }

  #discardCardHomeDataFromOtherAccount(): void {
    const { cardHomeData, cardHomeDataAddress } = this.state;
    if (!cardHomeData || !cardHomeDataAddress) return;
    const address = this.#resolveCardHomeDataAddress();
    if (address && isSameAddress(address, cardHomeDataAddress)) return;
    this.#change(NO_HOME);
  }

  #findProvider(id: CardProviderId | null): CardProvider | undefined {
    if (!id) return undefined;
    const known = this.#providers.get(id);
    if (known) return known;
    const provider = this.#options.createProvider[id]?.();
    if (provider) this.#providers.set(id, provider);
    return provider;
  }

  /** Switches the issuer. Data of the former one must not be shown, or sent to the new one. */
  #activate(providerId: CardProviderId): void {
    if (this.state.activeProviderId === providerId) return;
    const wasActive = this.state.activeProviderId !== null;
    this.#signIn = undefined;
    if (wasActive) {
      this.#session.forget();
      this.#forgetUser(null);
    }
    this.#change({ activeProviderId: providerId });
  }

  async #startSession(provider: CardProvider, tokenSet: CardTokenSet): Promise<void> {
    // A new session ends the former ones, including those with other issuers.
    const formerIds = Object.values(CardProviderIds).filter((id) => id !== provider.id);
    const opened = this.#session.open(provider.id, tokenSet);
    this.#home.invalidate();
    this.#options.platform.forgetServerData();
    this.#change({
      ...NO_HOME,
      isAuthenticated: true,
      lastUnauthenticatedReason: null,
      ...this.#describeUser(provider.id, tokenSet),
    });
    for (const id of formerIds) this.#endSession(id, 'submitCredentials');
    await opened;
    this.fetchCardHomeData().catch((error) => this.#report(error, { method: 'submitCredentials/fetchCardHomeData' }));
  }

  async #endAllSessions(method: string): Promise<void> {
    this.#signIn = undefined;
    this.#session.forget();
    await Promise.all(Object.values(CardProviderIds).map((id) => this.#endSession(id, method)));
    // An open screen reads the card as soon as the user is forgotten. With tokens left, it would sign in again.
    this.#session.forget();
    this.#forgetUser(null);
  }

  /** Ends a session on the phone at once, and tells the issuer without waiting for the answer. */
  async #endSession(id: CardProviderId, method: string): Promise<void> {
    const { tokenStore } = this.#options;
    try {
      const tokens = await tokenStore.get(id);
      await tokenStore.remove(id);
      const provider = tokens && this.#findProvider(id);
      if (provider) this.#endAtIssuer(provider, tokens, method);
    } catch (error) {
      this.#report(error, { method, provider: id });
    }
  }

  #endAtIssuer(provider: CardProvider, tokens: CardTokenSet, method = 'logout'): void {
    provider.logout(tokens).catch((error) => this.#report(error, { method, provider: provider.id }));
  }

  #forgetUser(reason?: string | null, { keepsFunding = false } = {}): void {
    const { activeProviderId, lastUnauthenticatedReason, providerData } = this.state;
    // An order or payout can still be on its way. The user who signs in again must not be offered to pay it twice.
    const { pendingFunding, openOrder, openPayouts } = (activeProviderId && providerData[activeProviderId]) || {};
    this.#home.invalidate();
    this.#options.platform.forgetServerData();
    this.#change({
      ...NO_HOME,
      isAuthenticated: false,
      providerUserId: null,
      lastUnauthenticatedReason: reason === undefined ? lastUnauthenticatedReason : reason,
      providerData: activeProviderId
        ? { ...providerData, [activeProviderId]: { ...(keepsFunding && { pendingFunding }), openOrder, openPayouts } }
        : providerData,
    });
  }

  #describeUser(providerId: CardProviderId, tokens: CardTokenSet) {
    const { location, providerUserId, cardholderAccountId, accountAddress } = tokens;
    const { providerData } = this.state;
    const userId = providerUserId ?? cardholderAccountId ?? null;
    const { pendingFunding, openOrder, openPayouts, ...data } = providerData[providerId] ?? {};
    return {
      providerUserId: userId,
      providerData: {
        ...providerData,
        [providerId]: {
          ...data,
          location,
          accountAddress,
          ...(pendingFunding?.userId === userId && { pendingFunding }),
          ...(openOrder?.userId === userId && { openOrder }),
          ...(openPayouts?.userId === userId && { openPayouts }),
        },
      },
    };
  }

  async #setCardStatus(
    status: CardStatus,
    method: 'freezeCard' | 'unfreezeCard',
    operation: (provider: CardProvider, tokens: CardTokenSet) => Promise<void>,
  ): Promise<void> {
    const card = this.state.cardHomeData?.card;
    const { generation } = this.#session;
    if (card) this.#changeHome({ card: { ...card, status } });
    try {
      await this.#session.run(operation);
    } catch (error) {
      const shown = this.state.cardHomeData?.card;
      if (card && shown?.id === card.id && shown.status === status && generation === this.#session.generation) {
        this.#changeHome({ card: { ...shown, status: card.status } });
      }
      if (!isAnswerLost(error)) throw error;
      this.#home.restart();
      const now = await this.#session.run((provider, tokens) => provider.getCardDetails(tokens)).catch(() => undefined);
      if (now) this.#changeHome({ card: now });
      if (now?.status === status) return;
      // The change can still reach the issuer, so the card is read again after a while, and at the next visit.
      this.#home.invalidate();
      clearTimeout(this.#lateChangeTimer);
      this.#lateChangeTimer = setTimeout(() => {
        if (generation !== this.#session.generation) return;
        this.fetchCardHomeData({ force: true }).catch((failure) => this.#report(failure, { method: `${method}/late` }));
      }, LATE_CHANGE_MS);
      throw error;
    }
    // Data read before the change would show a frozen card as active, or an active one as frozen.
    const shown = this.state.cardHomeData?.card;
    if (card && shown?.id === card.id) this.#changeHome({ card: { ...shown, status } });
    this.#home.restart();
    await this.#refreshCardAfterStatusChange(`${method}/refresh`);
  }

  /** Reads the changed card again. If this fails, the change still holds, and the next fetch reads the card. */
  async #refreshCardAfterStatusChange(method: string): Promise<void> {
    try {
      const card = await this.#session.run((provider, tokens) => provider.getCardDetails(tokens));
      if (this.state.cardHomeData) this.#changeHome({ card });
    } catch (error) {
      if (!this.state.isAuthenticated) throw error;
      this.#report(error, { method });
    }
  }

  /** A method that calls the issuer's operation of this name; the operation takes the session's tokens last. */
  #passOn<Name extends OptionalOperation>(name: Name, refusal: string) {
    return (...request: RequestOf<Name>): ReturnType<Operation<Name>> =>
      this.#call(name, refusal, (operation, tokens) =>
        (operation as (...args: unknown[]) => Promise<unknown>)(...request, tokens),
      ) as ReturnType<Operation<Name>>;
  }

  /** Runs an operation that not every issuer supports. If it is missing, nothing is read or sent. */
  async #call<Name extends OptionalOperation, Result>(
    name: Name,
    refusal: string,
    run: (operation: Operation<Name>, tokens: CardTokenSet) => Promise<Result>,
  ): Promise<Result> {
    if (!this.getActiveProvider()[name]) throw unknownError(refusal);
    return this.#session.run((provider, tokens) => {
      const operation = provider[name] as Operation<Name> | undefined;
      if (!operation) throw unknownError(refusal);
      return run(operation.bind(provider) as Operation<Name>, tokens);
    });
  }

  #changeHome(change: Partial<CardHomeData>): void {
    const { cardHomeData } = this.state;
    if (cardHomeData) this.#change({ cardHomeData: { ...cardHomeData, ...change } });
  }

  #change(change: Partial<CardControllerState>): void {
    this.update((state) => {
      Object.assign(state, change);
    });
  }

  #report(error: unknown, failure: CardFailure): void {
    this.#options.platform.reportError(error, failure);
  }
}

/** A sign-in in progress; it has a session once the issuer has answered. */
type SignIn = { provider: CardProvider; session?: CardAuthSession };

type OptionalOperation = {
  [Name in keyof CardProvider]-?: undefined extends CardProvider[Name] ? Name : never;
}[keyof CardProvider];
type Operation<Name extends OptionalOperation> = NonNullable<CardProvider[Name]>;
type RequestOf<Name extends OptionalOperation> =
  Parameters<Operation<Name>> extends [...infer Request, CardTokenSet] ? Request : never;

const NO_HOME = {
  cardHomeData: null,
  cardHomeDataAddress: null,
  cardHomeDataReadAt: null,
  cardHomeDataStatus: 'idle',
} satisfies Partial<CardControllerState>;

/** The app promises not to store the user's name and address on the phone. */
function withoutPersonalData(home: CardHomeData | null) {
  if (!home) return home;
  const { card, account } = home;
  return {
    ...home,
    card: card && { ...card, holderName: '' },
    account: account && { ...account, holderName: undefined, shippingAddress: undefined },
  };
}

const unknownError = (message: string) => new CardProviderError(CardProviderErrorCode.Unknown, message);
const signInEnded = () => unknownError('The sign-in has ended in the meantime');

async function fetchCardholderBatch(ids: readonly string[], accountsApiUrl: string): Promise<string[]> {
  const query = new URLSearchParams({ accountIds: ids.join(','), label: 'card_user' });
  const answer = await fetchJson(`${accountsApiUrl.replace(/\/+$/, '')}/v1/metadata?${query}`);
  const { is } = (answer ?? {}) as { is?: unknown };
  // Only requested accounts count: an answer must not add accounts to the wallet.
  return Array.isArray(is) ? ids.filter((id) => is.some((one) => String(one).toLowerCase() === id)) : [];
}
