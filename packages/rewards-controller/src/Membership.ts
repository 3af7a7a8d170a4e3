import { correctedNow } from '@nembra/controller-host';
import type { CaipAccountId, InternalAccount } from '@nembra/primitives';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { base58 } from '@scure/base';
import {
  convertInternalAccountToCaipAccountId,
  getSigningChain,
  isOptInSupported,
  type SigningChain,
  sortAccounts,
  writeRewardsMessage,
} from './accountProofs';
import { Changes } from './Changes';
import {
  AccountAlreadyRegisteredError,
  AuthorizationFailedError,
  InvalidTimestampError,
  isRewardsRefusal,
  RewardsRefusalError,
  SigningFailedError,
} from './errors';
import type { AccountProof, OptInExtra, RewardsSession } from './records';
import type { SubscriptionTokens } from './subscriptionTokens';
import type {
  LinkResult,
  OptInStatus,
  RewardsAccountState,
  RewardsControllerMessenger,
  RewardsControllerState,
} from './types';

const RECHECK_MS = 3_600_000;
const MOST_ADDRESSES = 500;

/** Signs the rewards message with a Moxel's account. `message` is Base64-encoded. */
export type SignOnMoxel = (accountId: string, message: string) => Promise<{ signature: string }>;

export type RewardsPlatform = {
  log(...values: unknown[]): void;
  /** `context` names the failed operation. */
  reportError(error: unknown, context: string): void;
  /** Resolves once touches and animations are done, so that an unlock is not slowed down. */
  waitForIdle(): Promise<void>;
  signOnMoxel: Record<Exclude<SigningChain, 'evm'>, SignOnMoxel>;
};

type Host = {
  messenger: RewardsControllerMessenger;
  platform: RewardsPlatform;
  tokens: SubscriptionTokens;
  isEnabled(): boolean;
  getState(): RewardsControllerState;
  update(change: (state: RewardsControllerState) => void): void;
  /** Drops the cached data of a subscription. */
  invalidate(subscriptionId: string): void;
};

/** Keeps track of which accounts are in the programme, and signs them in. */
export class Membership {
  readonly #host: Host;
  /** Counts opt-outs and resets: an answer from before one must not restore anything. */
  readonly #left = new Changes();
  readonly #reauths = new Map<string, Promise<void>>();
  #runs = 0;
  /** The newest sign-in, while it is running. */
  #running: Promise<void> | undefined;
  #isUncertain = false;
  #lastCandidateId: string | undefined;
  #unannounced: RewardsAccountState | undefined;

  constructor(host: Host) {
    this.#host = host;
  }

  /** Whether the last sign-in ended without an answer. */
  get isUncertain(): boolean {
    return this.#isUncertain;
  }

  /**
   * Signs in the selected account group, unless its status is known. It never throws, and callers need not wait for it.
   */
  handleAuthenticationTrigger(reason: string): Promise<void> {
    this.#runs += 1;
    const run = this.#runs;
    const running = this.#signInGroup(reason, () => run === this.#runs)
      .catch((error) => {
        if (!`${error?.message}`.includes('Engine does not exist')) {
          this.#log('RewardsController: Silent authentication failed:', error?.message);
        }
      })
      .finally(() => {
        if (this.#running === running) this.#running = undefined;
      });
    this.#running = running;
    return running;
  }

  async #signInGroup(reason: string, isNewest: () => boolean): Promise<void> {
    const { messenger } = this.#host;
    if (!this.#host.isEnabled()) return void (await this.performSilentAuth(undefined, true, true));
    // An unlock triggers this again.
    if (!messenger.call('KeyringController:getState').isUnlocked) return;
    // Show this group's points at once; otherwise the previous group's would stay visible while the back end is slow.
    const member = this.#findKnownMember();
    if (member && member.account !== this.#host.getState().activeAccount?.account) this.#setActiveAccount(member);
    await this.#host.platform.waitForIdle();
    if (!isNewest()) return;
    this.#log('RewardsController: handleAuthenticationTrigger', reason);
    const group = messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    const accounts = sortAccounts(group.filter(isOptInSupported));
    if (accounts.length === 0) return void (await this.performSilentAuth(undefined, true, true));

    const addresses = accounts.map(({ address }) => address);
    const status = await this.getOptInStatus({ addresses }).catch(() => undefined);
    let candidate: InternalAccount | undefined;
    let isUncertain = !status;
    for (const [index, account] of accounts.entries()) {
      if (!isNewest()) return;
      // Without an answer only a known member signs in; for everyone else it would only slow down the start.
      const isMember = status
        ? status.ois[index]
        : this.#host.getState().accounts[convertInternalAccountToCaipAccountId(account)]?.hasOptedIn;
      if (!isMember) continue;
      try {
        if (await this.performSilentAuth(account, false, true)) {
          candidate = account;
          isUncertain = false;
          break;
        }
      } catch {
        isUncertain = true;
        if (!status) break;
      }
    }
    if (!isNewest()) return;
    this.#isUncertain = isUncertain;
    this.#setActiveAccountFromCandidate(candidate ?? accounts[0]);
  }

  /** A member account of the selected group, if one is known. */
  #findKnownMember(): RewardsAccountState | undefined {
    const { accounts, subscriptions } = this.#host.getState();
    const group = this.#host.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    return sortAccounts(group.filter(isOptInSupported))
      .flatMap((account) => accounts[convertInternalAccountToCaipAccountId(account)] ?? [])
      .find(({ subscriptionId }) => subscriptionId && Object.hasOwn(subscriptions, subscriptionId));
  }

  /**
   * Signs in with one account without asking the user. Returns the subscription if the account belongs to one. It signs
   * only the fixed rewards message, and never with a hardware device.
   */
  async performSilentAuth(
    account: InternalAccount | undefined,
    becomeActive: boolean,
    respectSkipRules: boolean,
  ): Promise<string | null> {
    if (!account || !this.#host.isEnabled()) {
      if (becomeActive) this.#setActiveAccount(null);
      return null;
    }
    const id = convertInternalAccountToCaipAccountId(account);
    if (!isOptInSupported(account)) return null;
    if (respectSkipRules && (await this.#shouldSkipSilentAuth(id))) {
      return this.#host.getState().accounts[id]?.subscriptionId ?? null;
    }
    const then = this.#left.now;
    try {
      const { id: subscriptionId } = await this.#signIn(account, (proof) =>
        this.#host.messenger.call('RewardsDataService:login', proof),
      );
      if (becomeActive) this.#setActiveAccountFromCandidate(account);
      return subscriptionId;
    } catch (error) {
      if (!(error instanceof RewardsRefusalError && [401, 404].includes(error.status))) throw error;
      // After a reset, no address may be stored again.
      if (this.#left.hasChangedSince(then)) return null;
      // The account has left the programme on another device, so its stored status is outdated.
      this.#host.update((state) => change(state, id, notOptedIn(id, Date.now())));
      return null;
    }
  }

  async #shouldSkipSilentAuth(id: CaipAccountId): Promise<boolean> {
    const known = this.#host.getState().accounts[id];
    if (!known) return false;
    if (known.hasOptedIn === false) return isFresh(known.lastFreshOptInStatusCheck);
    if (!known.subscriptionId) return false;
    return Boolean((await this.#host.tokens.getSubscriptionToken(known.subscriptionId)).token);
  }

  /** Answers from the cache where it is recent, and requests the rest. */
  async getOptInStatus({ addresses }: { addresses: string[] }): Promise<OptInStatus> {
    if (!this.#host.isEnabled()) return { ois: addresses.map(() => false), sids: addresses.map(() => null) };
    const accounts = this.#host.messenger.call('AccountsController:listMultichainAccounts');
    const accountsByAddress = new Map(accounts.map((account) => [account.address.toLowerCase(), account]));
    const { cachedOptInResults, cachedSubscriptionIds, addressesNeedingFresh } = this.checkOptInStatusAgainstCache(
      addresses,
      accountsByAddress,
    );
    if (addressesNeedingFresh.length === 0)
      return { ois: cachedOptInResults.map(Boolean), sids: cachedSubscriptionIds };

    const then = this.#left.now;
    const { ois } = await this.#host.messenger.call('RewardsDataService:getOptInStatus', {
      addresses: addressesNeedingFresh,
    });
    const fresh = new Map(addressesNeedingFresh.map((address, index) => [address, ois[index] === true]));
    if (!this.#left.hasChangedSince(then)) {
      this.#host.update((state) => {
        for (const [address, hasOptedIn] of fresh) {
          const id = findAccountId(accountsByAddress.get(address.toLowerCase()));
          // The account may have signed in meanwhile.
          if (id && !state.accounts[id]?.subscriptionId)
            change(state, id, { ...notOptedIn(id, Date.now()), hasOptedIn });
        }
      });
    }
    return {
      ois: addresses.map((address, index) => cachedOptInResults[index] ?? fresh.get(address) === true),
      sids: cachedSubscriptionIds,
    };
  }

  checkOptInStatusAgainstCache(addresses: readonly string[], accountsByAddress: Map<string, InternalAccount>) {
    const { accounts } = this.#host.getState();
    const known = addresses.map((address) => {
      const id = findAccountId(accountsByAddress.get(address.toLowerCase()));
      const account = id && accounts[id];
      const isKnown = account && account.hasOptedIn !== null;
      return isKnown && (account.hasOptedIn || isFresh(account.lastFreshOptInStatusCheck)) ? account : undefined;
    });
    return {
      cachedOptInResults: known.map((account) => account?.hasOptedIn ?? null),
      cachedSubscriptionIds: known.map((account) => account?.subscriptionId ?? null),
      addressesNeedingFresh: addresses.filter((_, index) => !known[index]),
    };
  }

  async getCandidateSubscriptionId(): Promise<string | null> {
    if (!this.#host.isEnabled()) return null;
    const member = this.#findKnownMember();
    if (member?.subscriptionId) {
      this.#lastCandidateId = member.subscriptionId;
      return member.subscriptionId;
    }
    const hasJustAsked = this.#running !== undefined;
    await this.#running;
    const { activeAccount, subscriptions } = this.#host.getState();
    // If the selected group is not in the programme, the last shown subscription stays on the screen.
    const known = [activeAccount?.subscriptionId, this.#lastCandidateId, Object.keys(subscriptions)[0]];
    let id = known.find((id) => id && Object.hasOwn(subscriptions, id)) ?? null;
    // The user has already waited for a back end that does not answer, so do not ask again.
    if (!id && hasJustAsked && this.#isUncertain) throw new Error('The rewards programme does not answer');
    // An account may have joined while the request was running.
    id ??= (await this.#findSubscription()) ?? Object.keys(this.#host.getState().subscriptions)[0] ?? null;
    this.#lastCandidateId = id ?? undefined;
    return id;
  }

  /** In a new install, any account may lead to the subscription. */
  async #findSubscription(): Promise<string | null> {
    const all = this.#host.messenger.call('AccountsController:listMultichainAccounts');
    const accounts = sortAccounts(all.filter(isOptInSupported));
    for (let start = 0; start < accounts.length; start += MOST_ADDRESSES) {
      const batch = accounts.slice(start, start + MOST_ADDRESSES);
      const { ois } = await this.getOptInStatus({ addresses: batch.map(({ address }) => address) });
      for (const [index, account] of batch.entries()) {
        const id = ois[index] ? await this.performSilentAuth(account, false, true) : null;
        if (id) return id;
      }
    }
    return null;
  }

  async withAuthRetry<Result>(operation: () => Promise<Result>, subscriptionId: string): Promise<Result> {
    try {
      return await operation();
    } catch (error) {
      if (!(error instanceof AuthorizationFailedError)) throw error;
    }
    let reauth = this.#reauths.get(subscriptionId);
    if (reauth) {
      this.#log('RewardsController: 403 detected, reauth already in progress for subscription', subscriptionId);
    } else {
      this.#log('RewardsController: 403 detected, initiating reauth for subscription', subscriptionId);
      reauth = this.#reauthenticate(subscriptionId).finally(() => this.#reauths.delete(subscriptionId));
      this.#reauths.set(subscriptionId, reauth);
    }
    await reauth;
    return operation();
  }

  async #reauthenticate(subscriptionId: string): Promise<void> {
    const then = this.#left.now;
    try {
      await this.#performReauthForSubscription(subscriptionId);
    } catch (error) {
      // While signing is impossible, for example when locked, the user is still a member.
      if (this.#maySign() && !this.#left.hasChangedSince(then, subscriptionId)) {
        this.#host.platform.reportError(error, 'withAuthRetry.reauth_failed');
        this.#isUncertain = true;
        await this.invalidateSubscriptionAndAccounts(subscriptionId);
      }
      throw error;
    }
  }

  #maySign(): boolean {
    return this.#host.isEnabled() && this.#host.messenger.call('KeyringController:getState').isUnlocked;
  }

  async #performReauthForSubscription(subscriptionId: string): Promise<void> {
    const { messenger, tokens, getState } = this.#host;
    if (!this.#maySign()) throw new Error(`Reauth failed for subscription ${subscriptionId}`);
    await tokens.removeSubscriptionToken(subscriptionId);
    const { activeAccount, accounts } = getState();
    const signIn = async (account: InternalAccount) => {
      const id = await this.performSilentAuth(account, false, false).catch(() => null);
      // A session for another subscription does not help.
      if (id !== subscriptionId) throw new Error(`Reauth failed for subscription ${subscriptionId}`);
    };
    const selected = messenger.call('AccountsController:getSelectedMultichainAccount');
    const selectedId = findAccountId(selected);
    const isMember = selectedId !== undefined && accounts[selectedId]?.subscriptionId === subscriptionId;
    if (activeAccount?.subscriptionId === subscriptionId && selected && isMember && isOptInSupported(selected)) {
      this.#log('RewardsController: Attempting reauth with active account after 403');
      return signIn(selected);
    }
    const own = new Map(
      messenger.call('AccountsController:listMultichainAccounts').map((account) => [findAccountId(account), account]),
    );
    for (const { account: id, subscriptionId: of } of Object.values(accounts)) {
      const account = of === subscriptionId ? own.get(id) : undefined;
      if (!account || !isOptInSupported(account)) continue;
      this.#log('RewardsController: Attempting reauth with linked account after 403');
      return signIn(account);
    }
    throw new Error(`No signable account found for subscription ${subscriptionId} to reauth`);
  }

  async optIn(accounts: readonly InternalAccount[], extra: OptInExtra = {}): Promise<string | null> {
    if (!this.#host.isEnabled() || accounts.length === 0) {
      this.#log('RewardsController: Nobody was opted in');
      return null;
    }
    let cause: unknown;
    for (const account of sortAccounts(accounts)) {
      const subscription = await this.#optInAccount(account, extra).catch((error) => {
        cause = error;
        return undefined;
      });
      // Without an answer this account may have joined, and trying another one would create a second subscription.
      if (!subscription && !isRewardsRefusal(cause)) break;
      if (!subscription) continue;
      // The user may have selected another group meanwhile.
      const group = this.#host.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
      if (group.some(({ id }) => id === account.id)) this.#setActiveAccountFromCandidate(account);
      this.#lastCandidateId = subscription.id;
      const others = sortAccounts(accounts).filter(({ address }) => address !== account.address);
      if (others.length > 0) await this.linkAccountsToSubscriptionCandidate(others.filter(isOptInSupported));
      return subscription.id;
    }
    throw new Error('Failed to opt in any account from the account group', { cause });
  }

  async #optInAccount(account: InternalAccount, extra: OptInExtra) {
    const { messenger } = this.#host;
    try {
      return await this.#signIn(account, (proof) =>
        messenger.call('RewardsDataService:mobileOptin', { ...proof, ...extra }),
      );
    } catch (error) {
      if (!(error instanceof AccountAlreadyRegisteredError)) throw error;
      return this.#signIn(account, (proof) => messenger.call('RewardsDataService:login', proof));
    }
  }

  async linkAccountsToSubscriptionCandidate(accounts: readonly InternalAccount[]): Promise<LinkResult[]> {
    if (!this.#host.isEnabled()) {
      this.#log('RewardsController: Rewards are not enabled, no account was linked');
      return accounts.map((account) => ({ account, success: false }));
    }
    const results: LinkResult[] = [];
    for (const account of accounts) {
      const id = findAccountId(account);
      if (id && this.#host.getState().accounts[id]?.subscriptionId) continue;
      const success = await this.linkAccountToSubscriptionCandidate(account, false).catch(() => false);
      results.push({ account, success });
    }
    this.announceLinkedAccounts();
    return results;
  }

  async linkAccountToSubscriptionCandidate(account: InternalAccount, finalise = true): Promise<boolean> {
    try {
      return await this.#link(account);
    } finally {
      if (finalise) this.announceLinkedAccounts();
    }
  }

  async #link(account: InternalAccount): Promise<boolean> {
    if (!isOptInSupported(account)) return false;
    const candidateId = await this.getCandidateSubscriptionId();
    if (!candidateId) return false;
    const id = convertInternalAccountToCaipAccountId(account);
    const known = this.#host.getState().accounts[id]?.subscriptionId;
    if (known) return known === candidateId;

    const { messenger } = this.#host;
    const join = () =>
      this.#signIn(account, (proof) => messenger.call('RewardsDataService:mobileJoin', proof, candidateId));
    const subscription = await this.withAuthRetry(join, candidateId).catch((error) => {
      if (!(error instanceof AccountAlreadyRegisteredError)) throw error;
      // An earlier attempt may have joined although its answer was lost.
      return this.#signIn(account, (proof) => messenger.call('RewardsDataService:login', proof));
    });
    if (subscription.id !== candidateId) return false;
    this.#unannounced = this.#host.getState().accounts[id];
    return true;
  }

  /** Publishes one event for all accounts linked since the last one. */
  announceLinkedAccounts(): void {
    const { subscriptionId, account } = this.#unannounced ?? {};
    this.#unannounced = undefined;
    if (!subscriptionId || !account) return;
    this.#host.invalidate(subscriptionId);
    this.#host.messenger.publish('RewardsController:accountLinked', { subscriptionId, account });
  }

  async optOut(subscriptionId: string): Promise<boolean> {
    const { messenger, platform, getState } = this.#host;
    const { subscriptions, accounts } = getState();
    const isKnown =
      Object.hasOwn(subscriptions, subscriptionId) ||
      Object.values(accounts).some((account) => account.subscriptionId === subscriptionId);
    if (!isKnown) return false;
    try {
      const optOut = () => messenger.call('RewardsDataService:optOut', subscriptionId);
      const { success } = await this.withAuthRetry(optOut, subscriptionId);
      if (!success) {
        this.#log('RewardsController: The subscription was not closed');
        return false;
      }
      await this.invalidateSubscriptionAndAccounts(subscriptionId);
      return true;
    } catch (error) {
      platform.reportError(error, 'optOut.failed');
      this.#log('RewardsController: Opt-out failed');
      return false;
    }
  }

  async logout(): Promise<void> {
    if (!this.#host.isEnabled()) return this.#log('RewardsController: Rewards are not enabled, nobody was logged out');
    const { messenger, tokens, getState, update } = this.#host;
    const subscriptionId = getState().activeAccount?.subscriptionId;
    if (!subscriptionId) return this.#log('RewardsController: No authenticated account found');
    try {
      await messenger.call('RewardsDataService:logout', subscriptionId);
      this.#left.note(subscriptionId);
      await tokens.removeSubscriptionToken(subscriptionId);
      update((state) => {
        if (state.activeAccount?.subscriptionId !== subscriptionId) return;
        delete state.accounts[state.activeAccount.account];
        state.activeAccount = null;
      });
      this.#host.invalidate(subscriptionId);
    } catch (error) {
      this.#log('RewardsController: Logout failed to complete');
      throw error;
    }
  }

  /** Call this before the state is emptied, so that running requests cannot restore anything. */
  async forgetAll(): Promise<void> {
    this.#left.note();
    this.#runs += 1;
    this.#isUncertain = false;
    this.#lastCandidateId = undefined;
    this.#unannounced = undefined;
    await this.#host.tokens.resetAllSubscriptionTokens();
  }

  /** Forgets accounts that have left the wallet, and subscriptions that belonged only to them. */
  async forgetRemovedAccounts(): Promise<void> {
    const own = new Set(this.#host.messenger.call('AccountsController:listMultichainAccounts').map(findAccountId));
    const { accounts, subscriptions } = this.#host.getState();
    const removed = Object.values(accounts).filter(({ account }) => !own.has(account));
    if (removed.length === 0) return;
    const kept = Object.values(accounts).filter(({ account }) => own.has(account));
    const left = Object.keys(subscriptions).filter((id) => !kept.some(({ subscriptionId }) => subscriptionId === id));
    this.#host.update((state) => {
      for (const { account } of removed) {
        delete state.accounts[account];
        if (state.activeAccount?.account === account) state.activeAccount = null;
      }
    });
    for (const id of left) await this.invalidateSubscriptionAndAccounts(id);
  }

  async invalidateSubscriptionAndAccounts(subscriptionId: string): Promise<void> {
    this.#left.note(subscriptionId);
    this.#host.invalidate(subscriptionId);
    this.#host.update((state) => {
      delete state.subscriptions[subscriptionId];
      for (const { account, subscriptionId: of } of Object.values(state.accounts)) {
        if (of === subscriptionId) change(state, account, notOptedIn(account));
      }
    });
    await this.#host.tokens
      .removeSubscriptionToken(subscriptionId)
      .catch((error) => this.#host.platform.reportError(error, 'removeSubscriptionToken.failed'));
    this.#log('RewardsController: Invalidated subscription and its accounts', subscriptionId);
  }

  /** Calls `ask` with a signed proof of the account, and repeats it once if the clocks differ. */
  async prove<Result>(account: InternalAccount, ask: (proof: AccountProof) => Promise<Result>): Promise<Result> {
    const attempt = async (timestamp: number) => {
      const signature = await this.signRewardsMessage(account, timestamp).catch((cause) => {
        throw new SigningFailedError('The account could not sign', { cause });
      });
      return ask({ account: account.address, timestamp, signature });
    };
    try {
      return await attempt(Math.floor(correctedNow() / 1000));
    } catch (error) {
      if (!(error instanceof InvalidTimestampError)) throw error;
      return attempt(error.timestamp);
    }
  }

  async #signIn(
    account: InternalAccount,
    ask: (proof: AccountProof) => Promise<RewardsSession>,
  ): Promise<RewardsSession['subscription']> {
    const then = this.#left.now;
    const { accessToken, subscription } = await this.prove(account, ask);
    if (this.#left.hasChangedSince(then, subscription.id)) throw new Error('The subscription was left meanwhile');
    const id = convertInternalAccountToCaipAccountId(account);
    this.#host.update((state) => {
      const features = subscription.features ?? state.subscriptions[subscription.id]?.features;
      state.subscriptions[subscription.id] = { ...subscription, features };
      change(state, id, { hasOptedIn: true, subscriptionId: subscription.id, lastFreshOptInStatusCheck: Date.now() });
    });
    await this.#host.tokens.storeSubscriptionToken(subscription.id, accessToken);
    return subscription;
  }

  async signRewardsMessage(account: InternalAccount, timestamp: number): Promise<string> {
    const chain = isOptInSupported(account) ? getSigningChain(account) : undefined;
    if (!chain) throw new Error('Unsupported account type for signing rewards message');
    const bytes = utf8ToBytes(writeRewardsMessage(account.address, timestamp));
    if (chain === 'evm') {
      const data = `0x${bytesToHex(bytes)}`;
      return this.#host.messenger.call('KeyringController:signPersonalMessage', { from: account.address, data });
    }
    const message = btoa(String.fromCharCode(...bytes));
    const { signature } = await this.#host.platform.signOnMoxel[chain](account.id, message);
    if (chain === 'solana') return `0x${bytesToHex(base58.decode(signature))}`;
    return signature.startsWith('0x') ? signature : `0x${signature}`;
  }

  #setActiveAccountFromCandidate(account: InternalAccount | undefined): void {
    const id = findAccountId(account);
    // If nothing is known about the account, clear the previous group's data.
    this.#setActiveAccount((id && this.#host.getState().accounts[id]) ?? null);
  }

  #setActiveAccount(account: RewardsAccountState | null): void {
    this.#host.update((state) => {
      state.activeAccount = account;
    });
  }

  #log(...values: unknown[]): void {
    this.#host.platform.log(...values);
  }
}

function findAccountId(account: InternalAccount | undefined): CaipAccountId | undefined {
  try {
    return account && convertInternalAccountToCaipAccountId(account);
  } catch {
    return undefined;
  }
}

const isFresh = (time: number | null) => {
  const passedMs = Date.now() - (time ?? 0);
  return passedMs >= 0 && passedMs <= RECHECK_MS;
};

const notOptedIn = (account: CaipAccountId, checkedAt: number | null = null): RewardsAccountState => ({
  account,
  hasOptedIn: false,
  subscriptionId: null,
  perpsFeeDiscount: null,
  lastPerpsDiscountRateFetched: null,
  lastFreshOptInStatusCheck: checkedAt,
});

function change(state: RewardsControllerState, id: CaipAccountId, changes: Partial<RewardsAccountState>): void {
  const changed = { ...(state.accounts[id] ?? notOptedIn(id)), ...changes };
  state.accounts[id] = changed;
  if (state.activeAccount?.account === id) state.activeAccount = changed;
}
