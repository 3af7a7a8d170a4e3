import type { AccountId } from '@nembra/accounts-controller';
import type { Bip44Account, InternalAccount } from '@nembra/primitives';
import type { AccountProvider, CreateAccountsRequest } from '../types';

/** A provider that the user can switch off. It then adds no accounts, and its existing ones are hidden. */
export class AccountProviderWrapper implements AccountProvider {
  readonly #provider: AccountProvider;
  readonly #isOffered: () => boolean;
  #isEnabled = true;

  /** `isOffered`: whether the app supports the chain at the moment. */
  constructor(provider: AccountProvider, isOffered: () => boolean = () => true) {
    this.#provider = provider;
    this.#isOffered = isOffered;
  }

  get isEnabled(): boolean {
    return this.#isEnabled && this.#isOffered();
  }

  setEnabled(isEnabled: boolean): void {
    this.#isEnabled = isEnabled;
  }

  getName(): string {
    return this.#provider.getName();
  }

  init(accountIds: AccountId[]): void {
    this.#provider.init(accountIds);
  }

  isAccountCompatible(account: InternalAccount): boolean {
    return this.#provider.isAccountCompatible(account);
  }

  async createAccounts(request: CreateAccountsRequest): Promise<Bip44Account[]> {
    return this.isEnabled ? this.#provider.createAccounts(request) : [];
  }

  async findLastUsedGroupIndex(entropySource: string): Promise<number | undefined> {
    return this.isEnabled ? this.#provider.findLastUsedGroupIndex(entropySource) : undefined;
  }

  async ensureReady(): Promise<void> {
    if (!this.isEnabled) throw new Error('Switched off');
    await this.#provider.ensureReady();
  }

  async resyncAccounts(accounts: Bip44Account[]): Promise<void> {
    if (this.isEnabled) await this.#provider.resyncAccounts(accounts);
  }

  getAccounts(): Bip44Account[] {
    return this.isEnabled ? this.#provider.getAccounts() : [];
  }

  /** Also works while the provider is switched off, so that a removed wallet leaves no accounts behind. */
  async deleteAccount(accountId: AccountId): Promise<void> {
    await this.#provider.deleteAccount(accountId);
  }

  forgetAccount(accountId: AccountId): void {
    this.#provider.forgetAccount(accountId);
  }
}

export function isAccountProviderWrapper(provider: AccountProvider): provider is AccountProviderWrapper {
  return provider instanceof AccountProviderWrapper;
}
