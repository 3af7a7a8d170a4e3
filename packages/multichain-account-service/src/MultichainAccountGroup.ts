import { type AccountGroupId, AccountGroupType, toMultichainAccountGroupId } from '@nembra/account-tree-controller';
import type { AccountId } from '@nembra/accounts-controller';
import { isAccountProviderWrapper } from './providers/AccountProviderWrapper';
import type { AccountProvider, GroupState } from './types';

/** The accounts of all providers at one index of a recovery phrase. */
export class MultichainAccountGroup {
  readonly id: AccountGroupId;
  readonly type = AccountGroupType.MultichainAccount;
  readonly groupIndex: number;
  readonly entropySource: string;
  readonly #providers: AccountProvider[];
  readonly #accountIds = new Map<string, AccountId[]>();

  constructor({
    groupIndex,
    wallet,
    providers,
  }: {
    groupIndex: number;
    wallet: { id: string; entropySource: string };
    providers: AccountProvider[];
  }) {
    this.id = toMultichainAccountGroupId(wallet.id, groupIndex);
    this.groupIndex = groupIndex;
    this.entropySource = wallet.entropySource;
    this.#providers = providers;
  }

  init(groupState: GroupState): void {
    this.#accountIds.clear();
    this.update(groupState);
  }

  /** Replaces the accounts of the providers in `groupState`; those of other providers stay. */
  update(groupState: GroupState): void {
    for (const [providerName, accountIds] of Object.entries(groupState)) {
      this.#accountIds.set(providerName, [...new Set(accountIds)]);
    }
  }

  /** In the order of the providers. */
  getAccountIds(): AccountId[] {
    return this.#providers.flatMap((provider) => this.#accountIds.get(provider.getName()) ?? []);
  }

  forgetAccount(accountId: AccountId): void {
    for (const [providerName, accountIds] of this.#accountIds) {
      this.#accountIds.set(
        providerName,
        accountIds.filter((id) => id !== accountId),
      );
    }
  }

  /** Whether every provider has its accounts in this group. */
  isAligned(): boolean {
    return this.#providers.every((provider) => this.isProviderAligned(provider));
  }

  /** A provider that is switched off has no accounts to add. */
  isProviderAligned(provider: AccountProvider): boolean {
    if (isAccountProviderWrapper(provider) && !provider.isEnabled) return true;
    return Boolean(this.#accountIds.get(provider.getName())?.length);
  }
}
