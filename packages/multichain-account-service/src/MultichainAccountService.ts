import { toMultichainAccountWalletId } from '@nembra/account-tree-controller';
import type { AccountId } from '@nembra/accounts-controller';
import { type TraceFunction, traceFallback } from '@nembra/controller-host';
import { type HdKeyring, KeyringTypes, type MnemonicBytes } from '@nembra/keyring-controller';
import { type InternalAccount, isBip44Account, toErrorMessage } from '@nembra/primitives';
import { NotReadyError, reportError } from './errors';
import { isPerfEnabled, withLocalPerfTrace } from './localPerfTrace';
import { projectLogger as log } from './logger';
import type { MultichainAccountGroup } from './MultichainAccountGroup';
import { MultichainAccountWallet } from './MultichainAccountWallet';
import { AccountProviderWrapper, isAccountProviderWrapper } from './providers/AccountProviderWrapper';
import { EVM_ACCOUNT_PROVIDER_NAME, EvmAccountProvider } from './providers/EvmAccountProvider';
import {
  BTC_ACCOUNT_PROVIDER_NAME,
  BtcAccountProvider,
  SOL_ACCOUNT_PROVIDER_NAME,
  SolAccountProvider,
  TRX_ACCOUNT_PROVIDER_NAME,
  TrxAccountProvider,
} from './providers/moxelAccountProviders';
import type {
  AccountProvider,
  AccountProviderConfig,
  CreateWalletRequest,
  FindActiveAddresses,
  GroupState,
  MultichainAccountServiceMessenger,
  MultichainAccountServiceMethods,
} from './types';

export const serviceName = 'MultichainAccountService';

export type MultichainAccountServiceOptions = {
  messenger: MultichainAccountServiceMessenger;
  /** Added after the built-in ones. */
  providers?: AccountProvider[];
  /** By provider name; a provider without an entry uses its defaults. */
  providerConfigs?: Record<string, AccountProviderConfig>;
  /** Without it, the search for used accounts covers only Ethereum among the EVM networks. */
  findActiveAddresses?: FindActiveAddresses;
  config?: { trace?: TraceFunction };
};

/**
 * Keeps one multichain wallet for each recovery phrase, creates wallets and accounts, and finds the accounts that a
 * phrase has already used. It stores nothing: `init` builds everything from the existing accounts.
 */
export class MultichainAccountService implements MultichainAccountServiceMethods {
  readonly name = serviceName;
  readonly #messenger: MultichainAccountServiceMessenger;
  readonly #providers: AccountProvider[];
  readonly #trace: TraceFunction;
  readonly #wallets = new Map<string, MultichainAccountWallet>();

  constructor({
    messenger,
    providers = [],
    providerConfigs = {},
    findActiveAddresses,
    config = {},
  }: MultichainAccountServiceOptions) {
    const { trace = traceFallback } = config;
    this.#messenger = messenger;
    this.#trace = isPerfEnabled() ? withLocalPerfTrace(trace) : trace;
    this.#providers = [
      new EvmAccountProvider(messenger, findActiveAddresses),
      new AccountProviderWrapper(
        new SolAccountProvider(messenger, providerConfigs[SOL_ACCOUNT_PROVIDER_NAME], this.#trace),
      ),
      new AccountProviderWrapper(
        new BtcAccountProvider(messenger, providerConfigs[BTC_ACCOUNT_PROVIDER_NAME], this.#trace),
      ),
      new AccountProviderWrapper(
        new TrxAccountProvider(messenger, providerConfigs[TRX_ACCOUNT_PROVIDER_NAME], this.#trace),
      ),
      ...providers,
    ];
    messenger.registerMethodActionHandlers(this, [
      'init',
      'resyncAccounts',
      'createMultichainAccountWallet',
      'removeMultichainAccountWallet',
      'getMultichainAccountWallet',
      'getMultichainAccountGroup',
      'createNextMultichainAccountGroup',
      'createMultichainAccountGroup',
      'createMultichainAccountGroups',
      'setBasicFunctionality',
      'alignWallet',
      'alignWallets',
    ]);
    messenger.subscribe('AccountsController:accountRemoved', (accountId) => this.#forgetAccount(accountId));
  }

  /** Builds all wallets from the existing accounts. */
  async init(): Promise<void> {
    log('Initializing...');
    // A search may run across a lock and an unlock: its results must be in the wallet object that is used afterwards.
    const previous = new Map(this.#wallets);
    this.#wallets.clear();
    const groupsBySource = new Map<string, Record<string, GroupState>>();
    const accountIdsByProvider = new Map<AccountProvider, AccountId[]>();

    for (const account of this.#messenger.call('AccountsController:listMultichainAccounts')) {
      const keys = this.#getStateKeys(account);
      if (!keys) continue;
      const { entropySource, groupIndex, provider } = keys;
      const groups = groupsBySource.get(entropySource) ?? {};
      groupsBySource.set(entropySource, groups);
      groups[groupIndex] ??= {};
      append(groups[groupIndex], provider.getName(), account.id);
      accountIdsByProvider.set(provider, [...(accountIdsByProvider.get(provider) ?? []), account.id]);
    }

    for (const provider of this.#providers) provider.init(accountIdsByProvider.get(provider) ?? []);
    for (const [entropySource, groups] of groupsBySource) {
      const wallet = previous.get(toMultichainAccountWalletId(entropySource)) ?? this.#buildWallet(entropySource);
      wallet.init(groups);
      this.#wallets.set(wallet.id, wallet);
    }
    log('Initialized');
  }

  async resyncAccounts(): Promise<void> {
    log('Re-sync provider accounts if needed...');
    const accounts = this.#messenger.call('AccountsController:listMultichainAccounts').filter(isBip44Account);
    await Promise.all(
      this.#providers.map(async (provider) => {
        try {
          await provider.resyncAccounts(accounts);
        } catch (error) {
          if (error instanceof NotReadyError) return;
          const name = provider.getName();
          reportError(this.#messenger, `Unable to re-sync provider "${name}"`, error, { provider: name });
        }
      }),
    );
    log('Providers got re-synced!');
  }

  /** Creates a wallet with its first account. Accounts on other chains are added when their providers are ready. */
  async createMultichainAccountWallet(request: CreateWalletRequest): Promise<MultichainAccountWallet> {
    const wallet = this.#buildWallet(await this.#createEntropySource(request));
    try {
      wallet.init({});
      await wallet.createMultichainAccountGroup(0);
    } catch (error) {
      // A phrase left in the vault would be refused as already imported at the next attempt, but never be shown.
      if (request.type === 'import') await this.#removeAccountsOf(wallet.entropySource);
      throw error;
    }
    this.#wallets.set(wallet.id, wallet);
    log(`Wallet created: [${wallet.id}]`);
    return wallet;
  }

  /** Removes all accounts of a phrase, and then the phrase itself. */
  async removeMultichainAccountWallet(entropySource: string): Promise<void> {
    const wallet = this.getMultichainAccountWallet({ entropySource });
    await wallet.retire();
    await this.#removeAccountsOf(entropySource);
    this.#wallets.delete(wallet.id);
  }

  getMultichainAccountWallet({ entropySource }: { entropySource: string }): MultichainAccountWallet {
    const wallet = this.#wallets.get(toMultichainAccountWalletId(entropySource));
    if (!wallet) throw new Error('Unknown wallet, no wallet matching this entropy source');
    return wallet;
  }

  getMultichainAccountGroup({
    entropySource,
    groupIndex,
  }: {
    entropySource: string;
    groupIndex: number;
  }): MultichainAccountGroup {
    const group = this.getMultichainAccountWallet({ entropySource }).getMultichainAccountGroup(groupIndex);
    if (!group) throw new Error(`No multichain account for index: ${groupIndex}`);
    return group;
  }

  async createNextMultichainAccountGroup({
    entropySource,
  }: {
    entropySource: string;
  }): Promise<MultichainAccountGroup> {
    return this.getMultichainAccountWallet({ entropySource }).createNextMultichainAccountGroup();
  }

  async createMultichainAccountGroup({
    entropySource,
    groupIndex,
  }: {
    entropySource: string;
    groupIndex: number;
  }): Promise<MultichainAccountGroup> {
    return this.getMultichainAccountWallet({ entropySource }).createMultichainAccountGroup(groupIndex);
  }

  async createMultichainAccountGroups({
    entropySource,
    fromGroupIndex = 0,
    toGroupIndex,
  }: {
    entropySource: string;
    fromGroupIndex?: number;
    toGroupIndex: number;
  }): Promise<MultichainAccountGroup[]> {
    const wallet = this.getMultichainAccountWallet({ entropySource });
    return wallet.createMultichainAccountGroups({ from: fromGroupIndex, to: toGroupIndex });
  }

  /** Switches the chains that need external services on or off. Ethereum accounts always work. */
  async setBasicFunctionality(isEnabled: boolean): Promise<void> {
    log(`Turning basic functionality: ${isEnabled ? 'ON' : 'OFF'}`);
    for (const provider of this.#providers.filter(isAccountProviderWrapper)) {
      log(`${isEnabled ? 'Enabling' : 'Disabling'} account provider: "${provider.getName()}"`);
      provider.setEnabled(isEnabled);
    }
    if (isEnabled) await this.alignWallets();
  }

  async alignWallet(entropySource: string): Promise<void> {
    const wallet = this.getMultichainAccountWallet({ entropySource });
    log(`Triggering alignment for wallet: [${wallet.id}]`);
    await wallet.alignAccounts();
    log(`Wallet [${wallet.id}] aligned`);
  }

  async alignWallets(): Promise<void> {
    await Promise.all([...this.#wallets.values()].map((wallet) => wallet.alignAccounts()));
  }

  #buildWallet(entropySource: string): MultichainAccountWallet {
    return new MultichainAccountWallet({
      entropySource,
      providers: this.#providers,
      messenger: this.#messenger,
      trace: this.#trace,
    });
  }

  #getStateKeys(
    account: InternalAccount,
  ): { entropySource: string; groupIndex: number; provider: AccountProvider } | undefined {
    if (!isBip44Account(account)) return undefined;
    const provider = this.#providers.find((candidate) => candidate.isAccountCompatible(account));
    const { id: entropySource, groupIndex } = account.options.entropy;
    return provider && { entropySource, groupIndex, provider };
  }

  async #createEntropySource(request: CreateWalletRequest): Promise<string> {
    switch (request.type) {
      case 'import':
        log('Creating new wallet by importing an existing mnemonic...');
        return this.#importMnemonic(request);
      case 'create':
        log('Creating new wallet by creating a new vault and keychain...');
        await this.#messenger.call('KeyringController:createNewVaultAndKeychain', request.password);
        return this.#getPrimaryEntropySource();
      case 'restore':
        log('Creating new wallet by restoring vault and keyring...');
        await this.#messenger.call('KeyringController:createNewVaultAndRestore', request.password, request.mnemonic);
        return this.#getPrimaryEntropySource();
      default:
        throw new Error('Failed to create wallet.');
    }
  }

  async #importMnemonic({
    mnemonic,
    mayCoverImportedKeys,
  }: Extract<CreateWalletRequest, { type: 'import' }>): Promise<string> {
    const keyrings = this.#messenger.call('KeyringController:getKeyringsByType', KeyringTypes.hd) as HdKeyring[];
    if (keyrings.some((keyring) => isSameMnemonic(keyring.mnemonic, mnemonic))) {
      throw new Error('This Secret Recovery Phrase has already been imported.');
    }
    const { id } = await this.#messenger.call(
      'KeyringController:addNewKeyring',
      KeyringTypes.hd,
      { mnemonic, numberOfAccounts: 1 },
      { mayCoverImportedKeys },
    );
    return id;
  }

  #getPrimaryEntropySource(): string {
    const { keyrings } = this.#messenger.call('KeyringController:getState');
    const primary = keyrings.find(({ type }) => type === KeyringTypes.hd);
    if (!primary) throw new Error('Failed to create wallet.');
    return primary.metadata.id;
  }

  async #removeAccountsOf(entropySource: string): Promise<void> {
    const failures: { provider: string; accountId?: AccountId; error: string }[] = [];
    const removeFrom = async (provider: AccountProvider) => {
      const providerName = provider.getName();
      try {
        // A provider does not list the accounts that its search has just found, nor any while it is switched off.
        const accounts = this.#messenger
          .call('AccountsController:listMultichainAccounts')
          .filter((account) => account.options.entropy?.id === entropySource && provider.isAccountCompatible(account));
        for (const { id: accountId } of accounts) {
          await provider
            .deleteAccount(accountId)
            .catch((error) => failures.push({ provider: providerName, accountId, error: toErrorMessage(error) }));
        }
      } catch (error) {
        failures.push({ provider: providerName, error: toErrorMessage(error) });
      }
    };
    // The phrase is removed last: the app may end at any moment, and without the phrase no account on another chain
    // can sign.
    const [evmProvider, ...others] = this.#providers;
    for (const provider of [...others, evmProvider!]) await removeFrom(provider);
    await this.#emptyKeyring(entropySource).catch((error) =>
      failures.push({ provider: EVM_ACCOUNT_PROVIDER_NAME, error: toErrorMessage(error) }),
    );
    // A search may have created more accounts meanwhile.
    for (const provider of others) await removeFrom(provider);
    if (failures.length === 0) return;
    const message = 'Failed to delete one or more accounts during wallet removal';
    reportError(this.#messenger, message, new Error('Wallet removal partially failed'), { failures });
  }

  /** Removes accounts that no provider knew. The vault drops a keyring without accounts, together with its phrase. */
  async #emptyKeyring(entropySource: string): Promise<void> {
    const { keyrings } = this.#messenger.call('KeyringController:getState');
    if (!keyrings.some(({ metadata }) => metadata.id === entropySource)) return;
    await this.#messenger.call('KeyringController:withKeyring', { id: entropySource }, async ({ keyring }) => {
      for (const address of await keyring.getAccounts()) await keyring.removeAccount?.(address);
    });
  }

  #forgetAccount(accountId: AccountId): void {
    for (const provider of this.#providers) provider.forgetAccount(accountId);
    for (const wallet of this.#wallets.values()) wallet.forgetAccount(accountId);
  }
}

function append(groupState: GroupState, providerName: string, accountId: AccountId): void {
  groupState[providerName] = [...(groupState[providerName] ?? []), accountId];
}

function isSameMnemonic(left: MnemonicBytes, right: MnemonicBytes): boolean {
  return left.length === right.length && left.every((byte, index) => byte === right[index]);
}
