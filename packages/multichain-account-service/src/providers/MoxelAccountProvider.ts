import { type AccountId, isNormalKeyringType } from '@nembra/accounts-controller';
import { type TraceFunction, traceFallback, wait } from '@nembra/controller-host';
import { AccountCreationType, KeyringType, type KeyringV2 } from '@nembra/keyring-controller';
import type {
  Bip44Account,
  CaipChainId,
  InternalAccount,
  KeyringAccount,
  KeyringAccountType,
} from '@nembra/primitives';
import { createLimit, type Limit, withTimeout } from '../concurrency';
import { NotReadyError } from '../errors';
import type { AccountProviderConfig, CreateAccountsRequest, MultichainAccountServiceMessenger } from '../types';
import { BaseAccountProvider } from './BaseAccountProvider';

type MoxelKeyring = KeyringV2 & {
  moxelId: string;
  /** The accounts that the Moxel itself reports. */
  listMoxelAccountIds(): Promise<string[]>;
  /** Reports removed accounts to the Moxel that it has missed. */
  tellRemovals(): Promise<void>;
  /** Cancels the open requests to the Moxel. */
  interrupt(): void;
};

/** The number of consecutive unused accounts that ends a search. */
const GAP_LIMIT = 5;
/** A limit for the search, since a faulty Moxel could report every account as used. */
const MAX_SEARCHED = 1_000;

/** Manages the accounts that a chain's Moxel derives. The provider is not ready until the Moxel platform runs. */
export abstract class MoxelAccountProvider extends BaseAccountProvider {
  /** The chains on which the Moxel searches for used accounts. */
  protected abstract readonly v1DiscoveryScopes: CaipChainId[];
  readonly #moxelId: string;
  readonly #config: AccountProviderConfig;
  readonly #trace: TraceFunction;
  readonly #limit: Limit;

  constructor(
    moxelId: string,
    messenger: MultichainAccountServiceMessenger,
    config: AccountProviderConfig,
    trace: TraceFunction = traceFallback,
  ) {
    super(messenger);
    this.#moxelId = moxelId;
    this.#config = config;
    this.#trace = trace;
    this.#limit = createLimit(config.maxConcurrency);
  }

  async ensureReady(): Promise<void> {
    this.#requirePlatform();
    await this.messenger.call('MoxelAccountService:ensureReady', this.#moxelId);
  }

  /**
   * Searches along the phrase and creates the used accounts. A few unused ones in a row are skipped, since most
   * accounts use only some chains.
   */
  async findLastUsedGroupIndex(entropySource: string): Promise<number | undefined> {
    if (this.#config.discovery.enabled === false) return undefined;
    let lastUsed: number | undefined;
    for (let groupIndex = 0; groupIndex <= (lastUsed ?? -1) + GAP_LIMIT; groupIndex += 1) {
      if (groupIndex >= MAX_SEARCHED) throw new Error('The Moxel takes every account for a used one');
      if ((await this.#discover(entropySource, groupIndex)).length > 0) lastUsed = groupIndex;
    }
    return lastUsed;
  }

  /**
   * Creates accounts again that the Moxel has lost. Accounts that only the Moxel knows are removed if the
   * configuration allows it.
   */
  override async resyncAccounts(accounts: Bip44Account[]): Promise<void> {
    await super.resyncAccounts(accounts);
    await this.ensureReady();
    const known = new Map(this.getAccounts().map((account) => [account.id, account]));
    const held = await this.#withMoxelKeyring((keyring) =>
      withTimeout(async () => {
        await keyring.tellRemovals();
        return keyring.listMoxelAccountIds();
      }, this.#config.createAccounts.timeoutMs),
    );
    for (const id of held) {
      if (known.delete(id) || !this.#config.resyncAccounts.autoRemoveExtraMoxelAccounts) continue;
      await this.#withMoxelKeyring((keyring) => keyring.deleteAccount(id));
    }
    for (const { options } of known.values()) {
      const { id: entropySource, groupIndex } = options.entropy;
      const range = { from: groupIndex, to: groupIndex };
      await this.createAddresses({ type: AccountCreationType.Bip44DeriveIndexRange, entropySource, range });
    }
  }

  async deleteAccount(accountId: AccountId): Promise<void> {
    await this.#withMoxelKeyring((keyring) => keyring.deleteAccount(accountId));
  }

  protected async createAddresses(request: CreateAccountsRequest): Promise<string[]> {
    // The wallet is locked for other operations meanwhile, and the platform may be waiting for the user, so the time
    // is limited.
    await withTimeout(() => this.ensureReady(), this.#config.createAccounts.timeoutMs);
    const accounts = await this.#trace({ name: `Create ${this.getName()} Accounts`, data: request.range }, () =>
      this.#withMoxelKeyring((keyring) =>
        withTimeout(() => keyring.createAccounts(request), this.#config.createAccounts.timeoutMs),
      ),
    );
    return accounts.map(({ address }) => address);
  }

  #requirePlatform(): void {
    if (!this.messenger.canCall('MoxelAccountService:ensureReady')) throw new NotReadyError('Not ready');
  }

  async #discover(entropySource: string, groupIndex: number): Promise<KeyringAccount[]> {
    const { timeoutMs, maxAttempts, backOffMs } = this.#config.discovery;
    for (let attempt = 1; ; attempt += 1) {
      try {
        const accounts = await this.#withMoxelKeyring((keyring) =>
          withTimeout(
            () => keyring.createAccounts({ type: AccountCreationType.Bip44Discover, entropySource, groupIndex }),
            timeoutMs,
          ),
        );
        return accounts.filter(({ scopes }) => scopes.some((scope) => this.v1DiscoveryScopes.includes(scope)));
      } catch (error) {
        if (attempt >= maxAttempts) throw error;
        await wait(backOffMs);
      }
    }
  }

  #withMoxelKeyring<Result>(operation: (keyring: MoxelKeyring) => Promise<Result>): Promise<Result> {
    const filter = (keyring: KeyringV2) =>
      keyring.type === KeyringType.Moxel && (keyring as MoxelKeyring).moxelId === this.#moxelId;
    return this.#limit(
      () =>
        this.messenger.call('KeyringController:withKeyringV2', { filter }, async ({ keyring }) => {
          try {
            return await operation(keyring as MoxelKeyring);
          } catch (error) {
            // A late answer would change accounts while the vault is not expecting it.
            (keyring as MoxelKeyring).interrupt();
            throw error;
          }
        }) as Promise<Result>,
    );
  }
}

export function isMoxelAccountOfType({ type, metadata }: InternalAccount, accepted: KeyringAccountType): boolean {
  return type === accepted && !isNormalKeyringType(metadata.keyring.type);
}
