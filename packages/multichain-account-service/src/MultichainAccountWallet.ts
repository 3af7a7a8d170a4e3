import {
  type AccountGroupId,
  AccountWalletType,
  getGroupIndexFromMultichainAccountGroupId,
  isMultichainAccountGroupId,
  toDefaultAccountGroupId,
  toMultichainAccountWalletId,
} from '@nembra/account-tree-controller';
import type { AccountId } from '@nembra/accounts-controller';
import { type DebugLogger, traceFallback, withTimeLimit } from '@nembra/controller-host';
import { AccountCreationType } from '@nembra/keyring-controller';
import { type Bip44Account, toErrorMessage } from '@nembra/primitives';
import { createLimit } from './concurrency';
import { NotReadyError, reportError } from './errors';
import { createModuleLogger, ERROR_PREFIX, projectLogger, WARNING_PREFIX } from './logger';
import { MultichainAccountGroup } from './MultichainAccountGroup';
import { isAccountProviderWrapper } from './providers/AccountProviderWrapper';
import type {
  AccountProvider,
  AccountWalletStatus,
  CreateGroupsOptions,
  GroupIndexRange,
  GroupState,
  WalletTools,
} from './types';

export const TraceName = {
  WalletCreateMultichainAccountGroup: 'Wallet Create Multichain Account Group',
  WalletCreateMultichainAccountGroups: 'Wallet Create Multichain Account Groups',
  WalletAlignment: 'Wallet Alignment',
} as const;

const RETIREMENT_LIMIT_MS = 2_000;
/**
 * The number of accounts that a provider adds with one request. Its time is limited, and a phone would not finish all
 * accounts of a large wallet in it, at no login.
 */
const MOST_ADDED_AT_ONCE = 5;

type AccountSearch = 'findLastUsedGroupIndex' | 'findLastUsedElsewhere';
type GroupStates = { states: Map<number, GroupState>; failures: string[] };

/**
 * The accounts of one recovery phrase on all chains. Only this class creates groups, one operation at a time;
 * `status` shows which one is running.
 */
export class MultichainAccountWallet {
  readonly id: string;
  readonly type = AccountWalletType.Entropy;
  readonly entropySource: string;
  /**
   * The part of the last `discoverAccounts` that still runs on other chains. Resolves to whether all enabled chains
   * were searched.
   */
  searchElsewhere: Promise<boolean> | undefined;
  readonly #tools: WalletTools;
  readonly #log: DebugLogger;
  readonly #runAlone = createLimit(1);
  readonly #groups = new Map<number, MultichainAccountGroup>();
  #status: AccountWalletStatus = 'uninitialized';
  #isInitialized = false;
  #isRetired = false;

  constructor({
    entropySource,
    providers,
    messenger,
    trace = traceFallback,
  }: Omit<WalletTools, 'trace'> & { entropySource: string; trace?: WalletTools['trace'] }) {
    this.id = toMultichainAccountWalletId(entropySource);
    this.entropySource = entropySource;
    this.#tools = { providers, messenger, trace };
    this.#log = createModuleLogger(projectLogger, `[${this.id}]`);
  }

  get status(): AccountWalletStatus {
    return this.#status;
  }

  /** Adds the existing groups, by their index. */
  init(groups: Record<string, GroupState>): void {
    this.#log('Initializing wallet state...');
    for (const [index, groupState] of Object.entries(groups)) {
      const groupIndex = Number(index);
      this.#log(`Creating new group for index ${groupIndex}...`);
      this.#groups.set(groupIndex, this.#buildGroup(groupIndex, groupState));
    }
    if (!this.#isInitialized) {
      this.#isInitialized = true;
      this.#status = 'ready';
    }
    this.#log('Finished initializing wallet state...');
  }

  getAccountGroup(groupId: AccountGroupId): MultichainAccountGroup | undefined {
    if (groupId === toDefaultAccountGroupId(this.id)) return this.#groups.get(0);
    return isMultichainAccountGroupId(groupId)
      ? this.#groups.get(getGroupIndexFromMultichainAccountGroupId(groupId))
      : undefined;
  }

  getAccountGroups(): MultichainAccountGroup[] {
    return [...this.#groups.values()];
  }

  getMultichainAccountGroups(): MultichainAccountGroup[] {
    return this.getAccountGroups();
  }

  getMultichainAccountGroup(groupIndex: number): MultichainAccountGroup | undefined {
    return this.#groups.get(groupIndex);
  }

  getNextGroupIndex(): number {
    return Math.max(-1, ...this.#groups.keys()) + 1;
  }

  /** Returns the group at the index, and creates it if necessary. */
  createMultichainAccountGroup(groupIndex: number, options: CreateGroupsOptions = {}): Promise<MultichainAccountGroup> {
    const data = { groupIndex, ...withDefaults(options) };
    return this.#tools.trace({ name: TraceName.WalletCreateMultichainAccountGroup, data }, async () => {
      assertGroupIndexIsValid(groupIndex, this.getNextGroupIndex());
      const existing = this.#groups.get(groupIndex);
      if (existing) {
        this.#log(`Trying to re-create existing group: [${existing.id}] (idempotent)`);
        return existing;
      }
      const [group] = await this.#createGroups({ from: groupIndex, to: groupIndex }, options);
      if (!group) throw new Error(`Expected group at index ${groupIndex} to exist`);
      return group;
    });
  }

  createMultichainAccountGroups(
    { from = 0, to }: { from?: number; to: number },
    options: CreateGroupsOptions = {},
  ): Promise<MultichainAccountGroup[]> {
    const data = { from, to, ...withDefaults(options) };
    return this.#tools.trace({ name: TraceName.WalletCreateMultichainAccountGroups, data }, () =>
      this.#createGroups({ from, to }, options),
    );
  }

  /** Creates the next group. Chains that are not ready add their accounts to it later. */
  createNextMultichainAccountGroup(): Promise<MultichainAccountGroup> {
    return this.createMultichainAccountGroup(this.getNextGroupIndex());
  }

  /** Whether every group has the accounts of every provider. */
  isAligned(): boolean {
    return this.getAccountGroups().every((group) => group.isAligned());
  }

  /** Makes every provider add its missing accounts. */
  async alignAccounts(): Promise<void> {
    if (this.isAligned()) {
      this.#log('Already aligned, skipping...');
      return;
    }
    this.#log('Aligning accounts...');
    // Waits for the providers before taking the lock, so that a slow one does not block new accounts meanwhile.
    const { ready } = await ensureReadyProviders(this.#tools.providers);
    await this.#withLock('in-progress:alignment', () =>
      this.#alignAccountsForRange({ from: 0, to: this.getNextGroupIndex() - 1 }, ready),
    );
    this.#log('Aligned!');
  }

  async alignAccountsOf(groupIndex: number): Promise<void> {
    const group = this.#groups.get(groupIndex);
    if (!group) return;
    if (group.isAligned()) {
      this.#log(`Group "${group.id}" is already aligned, skipping...`);
      return;
    }
    this.#log(`Aligning accounts for group "${group.id}"...`);
    await this.#withLock('in-progress:alignment', () =>
      this.#alignAccountsForRange({ from: groupIndex, to: groupIndex }, this.#tools.providers, { groupIndex }),
    );
    this.#log(`Aligned accounts for group "${group.id}"!`);
  }

  /**
   * Creates all groups up to the last one that the phrase has used, and returns the new accounts. Unused groups in
   * between are created too, since a wallet has no gaps.
   */
  async discoverAccounts(): Promise<Bip44Account[]> {
    const [firstProvider, ...otherProviders] = this.#tools.providers;
    const accounts = await this.#discoverWith(firstProvider!);
    // Other chains may be ready much later. They then add the accounts that they find.
    const searches = [
      this.#tryToDiscoverWith(firstProvider!, 'findLastUsedElsewhere'),
      this.#discoverLater(otherProviders),
    ];
    this.searchElsewhere = Promise.all(searches).then((ends) => ends.every(Boolean));
    return accounts;
  }

  /** Before the wallet is removed: creates no more accounts, and waits for those that are being created. */
  async retire(): Promise<void> {
    this.#isRetired = true;
    const idle = this.#runAlone(async () => undefined);
    // A chain that does not answer must not prevent the removal.
    await withTimeLimit(idle, RETIREMENT_LIMIT_MS, () => undefined);
  }

  forgetAccount(accountId: AccountId): void {
    for (const group of this.#groups.values()) group.forgetAccount(accountId);
  }

  async #discoverWith(
    provider: AccountProvider,
    search: AccountSearch = 'findLastUsedGroupIndex',
  ): Promise<Bip44Account[]> {
    const lastUsedIndex = await provider[search]?.(this.entropySource);
    const from = this.getNextGroupIndex();
    if (lastUsedIndex === undefined || lastUsedIndex < from) return [];
    const groups = await this.createMultichainAccountGroups({ from, to: lastUsedIndex });
    const accountIds = groups.flatMap((group) => group.getAccountIds());
    return this.#tools.messenger.call('AccountsController:getAccounts', accountIds) as Bip44Account[];
  }

  /** Returns whether the search was completed. */
  async #tryToDiscoverWith(provider: AccountProvider, search?: AccountSearch): Promise<boolean> {
    try {
      await this.#discoverWith(provider, search);
      return true;
    } catch (error) {
      if (!this.#isRetired) this.#report('Unable to discover accounts with provider', provider, error);
      return false;
    }
  }

  async #discoverLater(providers: AccountProvider[]): Promise<boolean> {
    const wanted = providers.filter((provider) => !isAccountProviderWrapper(provider) || provider.isEnabled);
    const { ready } = await ensureReadyProviders(wanted);
    let isComplete = ready.length === wanted.length;
    for (const provider of ready) isComplete = (await this.#tryToDiscoverWith(provider)) && isComplete;
    return isComplete;
  }

  async #createGroups(range: GroupIndexRange, options: CreateGroupsOptions): Promise<MultichainAccountGroup[]> {
    assertGroupIndexRangeIsValid(range);
    assertGroupIndexIsValid(range.from, this.getNextGroupIndex());
    const [firstProvider, ...otherProviders] = this.#tools.providers;
    if (options.waitForAllProvidersToFinishCreatingAccounts) {
      return this.#createGroupsRange(range, this.#tools.providers);
    }
    const groups = await this.#createGroupsRange(range, [firstProvider!]);
    this.#alignLater(range, otherProviders);
    return groups;
  }

  async #alignLater(range: GroupIndexRange, providers: AccountProvider[]): Promise<void> {
    try {
      const { ready, failures } = await ensureReadyProviders(providers);
      if (failures.length > 0) {
        this.#warn('Some providers are not ready and will be skipped for post-alignment:', failures);
      }
      if (ready.length === 0) return;
      this.#log('Aligning accounts... (post)');
      await this.#withLock('in-progress:alignment', () => this.#alignAccountsForRange(range, ready, { post: true }));
      this.#log('Aligned accounts! (post)');
    } catch (error) {
      const groups = `from group index ${range.from} to ${range.to}`;
      this.#log(`${ERROR_PREFIX} Unable to align non-EVM accounts ${groups}: ${toErrorMessage(error)} (post)`);
    }
  }

  #createGroupsRange({ from, to }: GroupIndexRange, providers: AccountProvider[]): Promise<MultichainAccountGroup[]> {
    return this.#withLock('in-progress:create-accounts', async () => {
      const groups: MultichainAccountGroup[] = [];
      let start = from;
      for (let group = this.#groups.get(start); group && start <= to; group = this.#groups.get(start)) {
        groups.push(group);
        start += 1;
      }
      if (start > to) return groups;

      this.#log(`Creating groups from index ${start} to ${to}...`);
      const { states, failures } = await this.#buildGroupStates(providers, () => [{ from: start, to }]);
      if (failures.length > 0) {
        throw new Error(withLines('Unable to create some accounts. Providers threw the following errors:', failures));
      }
      for (let groupIndex = start; groupIndex <= to; groupIndex += 1) {
        const groupState = states.get(groupIndex);
        if (groupState) groups.push(this.#createOrUpdateGroup(groupIndex, groupState));
        else {
          this.#warn(
            `Failed to create new group for group index: ${groupIndex} because no accounts were created for it`,
          );
        }
      }
      return groups;
    });
  }

  #alignAccountsForRange(
    { from, to }: GroupIndexRange,
    providers: AccountProvider[],
    details: { groupIndex?: number; post?: boolean } = {},
  ): Promise<void> {
    const data = { from, to, providers: providers.map((provider) => provider.getName()).join(), ...details };
    return this.#tools.trace({ name: TraceName.WalletAlignment, data }, async () => {
      const { states, failures } = await this.#buildGroupStates(providers, (provider) =>
        this.#getUnalignedSubRanges(provider, { from, to }),
      );
      if (failures.length > 0) {
        this.#warn('Unable to align some accounts. Providers threw the following errors:', failures);
      }
      for (let groupIndex = from; groupIndex <= to; groupIndex += 1) {
        const groupState = states.get(groupIndex);
        if (groupState) this.#createOrUpdateGroup(groupIndex, groupState);
      }
    });
  }

  /** Short ranges of consecutive indices where the provider has no accounts yet. */
  #getUnalignedSubRanges(provider: AccountProvider, { from, to }: GroupIndexRange): GroupIndexRange[] {
    const ranges: GroupIndexRange[] = [];
    for (let groupIndex = from; groupIndex <= to; groupIndex += 1) {
      if (this.#groups.get(groupIndex)?.isProviderAligned(provider)) continue;
      const last = ranges.at(-1);
      if (last?.to === groupIndex - 1 && groupIndex - last.from < MOST_ADDED_AT_ONCE) last.to = groupIndex;
      else ranges.push({ from: groupIndex, to: groupIndex });
    }
    return ranges;
  }

  /**
   * Asks all providers in parallel, each for one range after the other. Accounts that a provider created before it
   * failed are kept.
   */
  async #buildGroupStates(
    providers: AccountProvider[],
    getRanges: (provider: AccountProvider) => GroupIndexRange[],
  ): Promise<GroupStates> {
    const states: GroupStates['states'] = new Map();
    const results = await Promise.allSettled(
      providers.map(async (provider) => {
        for (const range of getRanges(provider)) {
          for (const { id, options } of await this.#createAccounts(provider, range)) {
            const groupState = states.get(options.entropy.groupIndex) ?? {};
            states.set(options.entropy.groupIndex, groupState);
            groupState[provider.getName()] = [...(groupState[provider.getName()] ?? []), id];
          }
        }
      }),
    );
    return { states, failures: describeFailures(providers, results) };
  }

  async #createAccounts(provider: AccountProvider, range: GroupIndexRange): Promise<Bip44Account[]> {
    const { entropySource } = this;
    if (this.#isRetired) throw new NotReadyError('The wallet is being removed');
    try {
      return await provider.createAccounts({ type: AccountCreationType.Bip44DeriveIndexRange, entropySource, range });
    } catch (error) {
      if (error instanceof NotReadyError) throw error;
      const isBatching = range.to > range.from;
      this.#report(`Unable to create some accounts${isBatching ? ' (batch)' : ''} with provider`, provider, error, {
        range,
        isBatching,
      });
      throw error;
    }
  }

  #createOrUpdateGroup(groupIndex: number, groupState: GroupState): MultichainAccountGroup {
    const existing = this.#groups.get(groupIndex);
    if (existing) {
      existing.update(groupState);
      this.#log(`Group updated: [${existing.id}]`);
      this.#tools.messenger.publish('MultichainAccountService:multichainAccountGroupUpdated', existing);
      return existing;
    }
    const group = this.#buildGroup(groupIndex, groupState);
    this.#groups.set(groupIndex, group);
    this.#log(`Group created: [${group.id}]`);
    if (this.#isInitialized) {
      this.#tools.messenger.publish('MultichainAccountService:multichainAccountGroupCreated', group);
    }
    return group;
  }

  #buildGroup(groupIndex: number, groupState: GroupState): MultichainAccountGroup {
    const group = new MultichainAccountGroup({ groupIndex, wallet: this, providers: this.#tools.providers });
    group.init(groupState);
    return group;
  }

  #withLock<Result>(status: AccountWalletStatus, work: () => Promise<Result>): Promise<Result> {
    return this.#runAlone(async () => {
      this.#log(`Locking wallet with status "${status}"...`);
      this.#setStatus(status);
      try {
        return await work();
      } finally {
        this.#setStatus('ready');
        this.#log(`Releasing wallet lock (was "${status}")`);
      }
    });
  }

  #setStatus(status: AccountWalletStatus): void {
    this.#status = status;
    this.#tools.messenger.publish('MultichainAccountService:walletStatusChange', this.id, status);
  }

  #warn(message: string, failures: string[] = []): void {
    this.#log(`${WARNING_PREFIX} ${withLines(message, failures)}`);
  }

  #report(message: string, provider: AccountProvider, error: unknown, context?: Record<string, unknown>): void {
    const name = provider.getName();
    reportError(this.#tools.messenger, `${message} "${name}"`, error, { ...context, provider: name });
  }
}

async function ensureReadyProviders(
  providers: AccountProvider[],
): Promise<{ ready: AccountProvider[]; failures: string[] }> {
  const results = await Promise.allSettled(providers.map((provider) => provider.ensureReady()));
  return {
    ready: providers.filter((_, index) => results[index]?.status === 'fulfilled'),
    failures: describeFailures(providers, results),
  };
}

function describeFailures(providers: AccountProvider[], results: PromiseSettledResult<unknown>[]): string[] {
  return results.flatMap((result, index) =>
    result.status === 'rejected' ? [`[${providers[index]!.getName()}] ${toErrorMessage(result.reason)}`] : [],
  );
}

function withLines(message: string, lines: string[]): string {
  return [message, ...lines].join('\n- ');
}

function withDefaults({ waitForAllProvidersToFinishCreatingAccounts = false }: CreateGroupsOptions) {
  return { waitForAllProvidersToFinishCreatingAccounts };
}

// An index beyond the next one would leave a permanent gap.
function assertGroupIndexIsValid(groupIndex: number, nextGroupIndex: number): void {
  if (!Number.isInteger(groupIndex) || groupIndex < 0 || groupIndex > nextGroupIndex) {
    throw new Error(`Bad group index: ${groupIndex}, expected one from 0 to ${nextGroupIndex}`);
  }
}

function assertGroupIndexRangeIsValid({ from, to }: GroupIndexRange): void {
  if (!Number.isInteger(to) || to < from) throw new Error(`Bad group index range: ${from} to ${to}`);
}
