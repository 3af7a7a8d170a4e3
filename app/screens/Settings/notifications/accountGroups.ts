import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { type InternalAccount, isEvmAccountType } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectAccountWallets } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';

export type NotifyingGroup = Pick<AccountGroupObject, 'id' | 'metadata'> & { addresses: string[] };
export type NotifyingWallet = { id: string; title: string; data: NotifyingGroup[] };

const isUsable = (account: InternalAccount | undefined): account is InternalAccount =>
  account !== undefined && account.address !== '' && isEvmAccountType(account.type);

/** Only accounts on networks that the notification service supports. */
const selectNotificationWalletAccountGroups = createSelector(
  [selectAccountWallets, selectInternalAccountsById],
  (wallets, accounts): NotifyingWallet[] =>
    wallets
      .map(({ id, metadata, groups }) => ({
        id,
        title: metadata.name,
        data: Object.values(groups)
          .map((group) => ({
            id: group.id,
            metadata: group.metadata,
            addresses: group.accounts
              .map((account) => accounts[account])
              .filter(isUsable)
              .map(({ address }) => address),
          }))
          .filter(({ addresses }) => addresses.length > 0),
      }))
      .filter(({ data }) => data.length > 0),
);

export const useNotificationWalletAccountGroups = () => useSelector(selectNotificationWalletAccountGroups);

export const useAccountProps = () => ({
  accountWalletGroups: useNotificationWalletAccountGroups(),
  accountAvatarType: useSelector(selectAvatarAccountType),
});
