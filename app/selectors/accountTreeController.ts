import {
  type AccountGroupId,
  type AccountGroupObject,
  type AccountTreeControllerState,
  type AccountWalletObject,
  AccountWalletType,
  getDefaultAccountTreeControllerState,
  getWalletIdFromAccountGroup,
} from '@nembra/account-tree-controller';
import {
  anyScopesMatch,
  areAddressesEqual,
  EthScope,
  type InternalAccount,
  isEvmAccountType,
} from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectInternalAccountsById } from './accountsController';
import { createDeepEqualSelector } from './createDeepEqualSelector';

export type AccountGroupWithInternalAccounts = Omit<AccountGroupObject, 'accounts'> & { accounts: InternalAccount[] };

type Accounts = Record<string, InternalAccount>;

const NO_TREE: AccountTreeControllerState = getDefaultAccountTreeControllerState();
const NO_ACCOUNTS: InternalAccount[] = [];

export const selectAccountTreeControllerState = (state: RootState) =>
  state.engine.backgroundState.AccountTreeController ?? NO_TREE;

const selectWalletsById = (state: RootState) => selectAccountTreeControllerState(state).accountTree.wallets;

export const selectAccountWallets = createSelector([selectWalletsById], (wallets) => Object.values(wallets));

/** The wallets. The list stays the same object until its content changes. */
export const selectWallets = createDeepEqualSelector([selectAccountWallets], (wallets) => wallets);

/** The wallets of recovery phrases. */
export const selectMultichainWallets = createSelector([selectWallets], (wallets) =>
  wallets.filter(({ type }) => type === AccountWalletType.Entropy),
);

/** Returns a function that finds a wallet by its id. */
export const selectWalletById = createSelector(
  [selectWalletsById],
  (wallets) => (walletId: string) => wallets[walletId],
);

export const selectSelectedAccountGroupId = (state: RootState) =>
  selectAccountTreeControllerState(state).selectedAccountGroup || undefined;

export function selectAccountGroupById(state: RootState, groupId: string | undefined): AccountGroupObject | undefined {
  return findGroup(selectAccountTreeControllerState(state), groupId);
}

/**
 * The name of a group's wallet, or undefined if there is only one. With several wallets it is needed, because the first
 * account of each is "Account 1".
 */
export function selectWalletNameOfGroup(state: RootState, groupId: string | undefined): string | undefined {
  const wallets = selectAccountWallets(state);
  return groupId && wallets.length > 1 ? wallets.find(({ groups }) => groupId in groups)?.metadata.name : undefined;
}

/** Display names by group id: "Account 1", or "Account 1 · Wallet 2" if there are several wallets. */
export const selectFullAccountGroupNames = createSelector([selectAccountWallets], (wallets) => {
  const names = new Map<string | undefined, string>();
  for (const wallet of wallets) {
    const suffix = wallets.length > 1 ? ` · ${wallet.metadata.name}` : '';
    for (const { id, metadata } of Object.values(wallet.groups)) {
      names.set(id, namesWallet(metadata.name, wallet) ? metadata.name : metadata.name + suffix);
    }
  }
  return names;
});

/** Whether an account's name already names its wallet, as "Imported account 1" and "Ledger account 1" do. */
function namesWallet(account: string, { type, metadata }: AccountWalletObject): boolean {
  return (
    type === AccountWalletType.Keyring && account.startsWith(`${metadata.name.replace(/ accounts$/, '')} account `)
  );
}

export function selectFullAccountGroupName(state: RootState, groupId: string | undefined): string | undefined {
  return selectFullAccountGroupNames(state).get(groupId);
}

export const selectSelectedAccountGroup = (state: RootState) =>
  selectAccountGroupById(state, selectSelectedAccountGroupId(state));

export const selectSelectedAccountGroupInternalAccounts = createSelector(
  [selectSelectedAccountGroup, selectInternalAccountsById],
  (group, accounts) => (group ? getAccountsOf(group, accounts) : NO_ACCOUNTS),
);

export const selectSelectedAccountGroupWithInternalAccountsAddresses = createSelector(
  [selectSelectedAccountGroupInternalAccounts],
  (accounts) => accounts.map(({ address }) => address),
);

export const selectSelectedAccountGroupEvmInternalAccount = createSelector(
  [selectSelectedAccountGroupInternalAccounts],
  (accounts) => accounts.find(({ type }) => isEvmAccountType(type)),
);

export const selectIsAccountTreeSyncingInProgress = (state: RootState) =>
  selectAccountTreeControllerState(state).isAccountTreeSyncingInProgress;

/** The id of a wallet's recovery phrase; undefined for wallets without one. */
export const selectEntropySourceOfWallet = (walletId: string) => (state: RootState) =>
  selectWalletsById(state)[walletId]?.metadata.entropy?.id;

export const selectAccountGroupWithInternalAccounts = createSelector(
  [selectAccountWallets, selectInternalAccountsById],
  (wallets, accounts): AccountGroupWithInternalAccounts[] =>
    wallets.flatMap(({ groups }) =>
      Object.values(groups).map((group) => ({ ...group, accounts: getAccountsOf(group, accounts) })),
    ),
);

/** Returns a function that lists the accounts of a group, in the group's order. */
export const selectInternalAccountsOfGroup = createSelector(
  [selectAccountTreeControllerState, selectInternalAccountsById],
  (tree, accounts) => (groupId: string | undefined) => {
    const group = findGroup(tree, groupId);
    return group ? getAccountsOf(group, accounts) : NO_ACCOUNTS;
  },
);

/** Returns a function that finds a group's account for a chain. */
export const selectInternalAccountByAccountGroupAndScope = createSelector(
  [selectAccountTreeControllerState, selectInternalAccountsById],
  (tree, accounts) => (scope: string, groupId: string | undefined) =>
    findInternalAccountByScope(tree, accounts, groupId, scope),
);

/** Returns a function that finds the selected group's account for a chain. */
export const selectSelectedInternalAccountByScope = createSelector(
  [selectInternalAccountByAccountGroupAndScope, selectSelectedAccountGroupId],
  (findAccount, groupId) => (scope: string) => findAccount(scope, groupId),
);

/**
 * The address from which a group's avatar is generated. It returns a string, so components render only when it changes.
 */
export const selectIconSeedAddressByAccountGroupId =
  (groupId: string | undefined) =>
  (state: RootState): string => {
    const tree = selectAccountTreeControllerState(state);
    const accounts = selectInternalAccountsById(state);
    const account = findInternalAccountByScope(tree, accounts, groupId, EthScope.Mainnet);
    const group = findGroup(tree, groupId);
    return account?.address ?? (group && getAccountsOf(group, accounts)[0]?.address) ?? '';
  };

/** The seed of an address's avatar. All addresses of one of the user's account groups share the group's avatar. */
export const selectIconSeedAddress =
  (address: string) =>
  (state: RootState): string => {
    const group = selectAccountGroupWithInternalAccounts(state).find(({ accounts }) =>
      accounts.some((account) => areAddressesEqual(account.address, address)),
    );
    return group ? selectIconSeedAddressByAccountGroupId(group.id)(state) : address;
  };

/** For an EVM chain, the group's first EVM account; otherwise the first account with exactly this scope. */
export function findInternalAccountByScope(
  tree: Pick<AccountTreeControllerState, 'accountTree'>,
  accounts: Accounts,
  groupId: string | undefined,
  scope: string,
): InternalAccount | undefined {
  const group = findGroup(tree, groupId);
  const requested = scope.startsWith('eip155:') ? 'eip155:0' : scope;
  return group && getAccountsOf(group, accounts).find(({ scopes }) => anyScopesMatch(scopes, requested));
}

function findGroup(
  { accountTree }: Pick<AccountTreeControllerState, 'accountTree'>,
  groupId: string | undefined,
): AccountGroupObject | undefined {
  if (!groupId) return undefined;
  const id = groupId as AccountGroupId;
  return accountTree.wallets[getWalletIdFromAccountGroup(id)]?.groups[id];
}

function getAccountsOf({ accounts: accountIds }: AccountGroupObject, accounts: Accounts): InternalAccount[] {
  return accountIds.flatMap((accountId) => accounts[accountId] ?? []);
}
