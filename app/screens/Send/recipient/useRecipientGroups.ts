import { areAddressesEqual, isEvmAccountType, toChecksumAddress } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectWallets } from '~/selectors/accountTreeController';
import { getLabelTextByInternalAccount } from '~/util/address';
import type { SendRecipient } from '../review/findRecipientAlerts';
import { useSendContext } from '../SendContext';
import { useContacts } from './useContacts';
import type { RecipientInputMethod } from './useRecipientSelectionMetrics';

export type KnownRecipient = Pick<SendRecipient, 'address'> & { title: string; label?: string };

export type RecipientGroup = { title: string; inputMethod: RecipientInputMethod; recipients: KnownRecipient[] };

/** The recipients that the user knows: contacts, and their own accounts except the sending one. */
export function useRecipientGroups(): RecipientGroup[] {
  const from = useSendContext().fromAccount?.address;
  const contacts = useContacts();
  const wallets = useSelector(selectWallets);
  const accounts = useSelector(selectInternalAccountsById);

  return useMemo(() => {
    const own = wallets
      .flatMap(({ groups }) => Object.values(groups))
      .flatMap((group): KnownRecipient[] => {
        const account = group.accounts.flatMap((id) => accounts[id] ?? []).find(({ type }) => isEvmAccountType(type));
        if (!account || group.metadata.hidden || areAddressesEqual(account.address, from)) return [];
        const label = getLabelTextByInternalAccount(account) ?? undefined;
        return [{ address: toChecksumAddress(account.address), title: group.metadata.name, label }];
      });
    const saved = contacts.map(({ address, contactName }) => ({
      address: toChecksumAddress(address),
      title: contactName,
    }));
    return [
      { title: strings('send.contacts'), inputMethod: 'select_contact', recipients: saved },
      { title: strings('send.own_accounts'), inputMethod: 'select_account', recipients: own },
    ];
  }, [accounts, contacts, from, wallets]);
}
