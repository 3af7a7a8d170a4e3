/*
 * Defines the entries of an account's menu as data: what each one is called, when it is offered
 * and what it does. The menu asks `isOffered` first, then takes the label, and calls `run` on a
 * press. Some actions open a screen, while pinning and hiding change the account tree directly.
 * The helpers at the end look up accounts and phrases in the Engine's controllers at each call, so
 * those controllers must be available by then.
 */
import { type AccountGroupObject, getWalletIdFromAccountGroup } from '@nembra/account-tree-controller';
import type { IconName } from '@nembra/design-system';
import { EngineHolder } from '~/core/Engine/holder';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createRevealCredentialNavDetails } from '~/screens/RevealCredential';
import { createAddressListNavigationDetails } from '../addresses/navigationDetails';
import { AddressListViewedSource } from '../analytics';
import { hasPrivateKey } from '../keys/exportPrivateKeys';
import { canBeSmartAccount } from '../smart/canBeSmartAccount';
import { AccountActionsBottomSheetSelectorsIDs as ids, MULTICHAIN_ACCOUNT_ACTIONS_ADDRESSES } from '../testIds';

export type AccountGroupAction = {
  /**
   * Also serves as the row's React key, so it must be unique within the list.
   */
  testID: string;
  /**
   * Depends on the account because an entry can change its text with the account's state, as
   * pinning and hiding do. It returns a text key, which the menu translates.
   */
  label: (accountGroup: AccountGroupObject) => TextKey;
  iconName: IconName;
  /** Without it, the action is offered for every account. */
  isOffered?: (accountGroup: AccountGroupObject) => boolean;
  /**
   * The entries take `navigate` out of the navigation object, so it has to work when called on its
   * own.
   */
  run: (accountGroup: AccountGroupObject, navigation: Pick<NavigationReference, 'navigate'>) => void;
};

/** The actions of an account's menu. A feature that adds one adds an entry here. */
export const ACCOUNT_GROUP_ACTIONS: readonly AccountGroupAction[] = [
  {
    testID: ids.MULTICHAIN_ACCOUNT_DETAILS,
    label: () => 'account_actions.details',
    iconName: 'Info',
    run: ({ id }, { navigate }) => navigate(RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS, { groupId: id }),
  },
  {
    testID: ids.MULTICHAIN_EDIT_NAME,
    label: () => 'account_actions.rename',
    iconName: 'Edit',
    run: ({ id }, { navigate }) => navigate(RouteNames.MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME, { groupId: id }),
  },
  {
    testID: MULTICHAIN_ACCOUNT_ACTIONS_ADDRESSES,
    label: () => 'multichain_accounts.address_list.addresses',
    iconName: 'QrCode',
    run: ({ id, metadata }, { navigate }) =>
      navigate(
        ...createAddressListNavigationDetails({
          groupId: id,
          title: `${strings('multichain_accounts.address_list.addresses')} / ${metadata.name}`,
          source: AddressListViewedSource.ACCOUNT_ACTIONS,
        }),
      ),
  },
  {
    testID: ids.SHOW_PRIVATE_KEY,
    label: () => 'account_actions.show_private_key',
    iconName: 'Key',
    // One account with a private key is enough to offer the entry for the whole group.
    isOffered: (accountGroup) => accountsOf(accountGroup).some(hasPrivateKey),
    run: ({ id }, { navigate }) => navigate(RouteNames.MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST, { groupId: id }),
  },
  {
    testID: ids.SHOW_SECRET_RECOVERY_PHRASE,
    label: () => 'account_actions.show_recovery_phrase',
    iconName: 'SecurityKey',
    // Groups whose wallet has no phrase, such as imported keys, do not get this entry.
    isOffered: (accountGroup) => findPhraseId(accountGroup) !== undefined,
    run: (accountGroup, { navigate }) =>
      navigate(...createRevealCredentialNavDetails({ keyringId: findPhraseId(accountGroup) })),
  },
  {
    testID: ids.SWITCH_TO_SMART_ACCOUNT,
    label: () => 'multichain_accounts.smart_account.title',
    iconName: 'Flash',
    isOffered: (accountGroup) => findSmartAccountCandidate(accountGroup) !== undefined,
    run: (accountGroup, { navigate }) => {
      // Searches again at the time of the press, because the accounts may have changed since the
      // menu was drawn. If none qualifies any more, nothing happens.
      const account = findSmartAccountCandidate(accountGroup);
      if (account) navigate(RouteNames.CONFIRMATION_SWITCH_ACCOUNT_TYPE, { address: account.address });
    },
  },
  {
    testID: 'multichain-account-actions-pin',
    label: ({ metadata }) => (metadata.pinned ? 'multichain_accounts.unpin' : 'multichain_accounts.pin'),
    iconName: 'Pin',
    // Passes the opposite of the mark that the label was chosen by, so a group shown as pinned is
    // unpinned.
    run: ({ id, metadata }) => EngineHolder.context.AccountTreeController.setAccountGroupPinned(id, !metadata.pinned),
  },
  {
    testID: 'multichain-account-actions-hide',
    label: ({ metadata }) => (metadata.hidden ? 'multichain_accounts.show' : 'multichain_accounts.hide'),
    iconName: 'EyeSlash',
    // Changes nothing but the hidden mark, so a pinned account can be hidden and stays pinned.
    run: ({ id, metadata }) => EngineHolder.context.AccountTreeController.setAccountGroupHidden(id, !metadata.hidden),
  },
];

/**
 * Turns the group's ids into accounts. An id without an account becomes an empty array, which
 * `flatMap` drops, so the checks never receive undefined.
 */
function accountsOf({ accounts }: AccountGroupObject) {
  return accounts.flatMap((id) => EngineHolder.context.AccountsController.getAccount(id) ?? []);
}

/**
 * Returns the first account that qualifies. Offering the entry and running it share this search,
 * so both follow the same rule.
 */
function findSmartAccountCandidate(accountGroup: AccountGroupObject) {
  return accountsOf(accountGroup).find(canBeSmartAccount);
}

/**
 * The group's id yields its wallet's id, which finds the wallet and the id of its phrase. The
 * result is undefined if the wallet is gone or has no phrase.
 */
function findPhraseId({ id }: AccountGroupObject): string | undefined {
  const wallets = EngineHolder.context.AccountTreeController.getAccountWalletObjects();
  return wallets.find((wallet) => wallet.id === getWalletIdFromAccountGroup(id))?.metadata.entropy?.id;
}
