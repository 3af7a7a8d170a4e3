import type { AccountId } from '@nembra/accounts-controller';
import { type Bip44Account, type InternalAccount, isBip44Account } from '@nembra/primitives';
import type { AccountProvider, CreateAccountsRequest, MultichainAccountServiceMessenger } from '../types';

/** Keeps the ids of a provider's accounts. */
export abstract class BaseAccountProvider implements AccountProvider {
  readonly #accountIds = new Set<AccountId>();

  constructor(protected readonly messenger: MultichainAccountServiceMessenger) {}

  abstract getName(): string;
  abstract isAccountCompatible(account: InternalAccount): boolean;
  abstract findLastUsedGroupIndex(entropySource: string): Promise<number | undefined>;
  abstract ensureReady(): Promise<void>;
  abstract deleteAccount(accountId: AccountId): Promise<void>;
  protected abstract createAddresses(request: CreateAccountsRequest): Promise<string[]>;

  init(accountIds: AccountId[]): void {
    this.#accountIds.clear();
    for (const accountId of accountIds) this.#accountIds.add(accountId);
  }

  async createAccounts(request: CreateAccountsRequest): Promise<Bip44Account[]> {
    const addresses = await this.createAddresses(request);
    // The accounts controller has already received the new accounts of the keyrings.
    const accounts = addresses.map((address) => {
      const account = this.messenger.call('AccountsController:getAccountByAddress', address);
      if (!account || !isBip44Account(account)) throw new Error('The new account is not among the accounts');
      return account;
    });
    for (const { id } of accounts) this.#accountIds.add(id);
    return accounts;
  }

  async resyncAccounts(accounts: Bip44Account[]): Promise<void> {
    this.init(accounts.filter((account) => this.isAccountCompatible(account)).map(({ id }) => id));
  }

  getAccounts(): Bip44Account[] {
    return this.messenger.call('AccountsController:getAccounts', [...this.#accountIds]).filter(isBip44Account);
  }

  forgetAccount(accountId: AccountId): void {
    this.#accountIds.delete(accountId);
  }

  protected requireAccount(accountId: AccountId): Bip44Account {
    const account = this.messenger.call('AccountsController:getAccount', accountId);
    if (!account || !isBip44Account(account)) throw new Error('Account not found');
    return account;
  }
}
