import type { AddressBookEntry } from '@nembra/address-book-controller';
import { SectionHeader, Text, TextColor } from '@nembra/design-system';
import { type Hex, isEvmAccountType, toChecksumAddress } from '@nembra/primitives';
import { useQueries } from '@tanstack/react-query';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { GroupLabel } from '~/component-library/components/List/GroupLabel';
import { HOUR } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { selectAmbiguousAddresses, selectContacts } from '~/selectors/addressBookController';
import { selectEvmChainId } from '~/selectors/networkController';
import { toSearchText } from '~/util/toSearchText';
import { isSmartContractAddress } from '~/util/transactions';
import { ContactAddressRow, type ContactHandlers } from './ContactAddressRow';
import { groupContacts } from './groupContacts';

export type ContactAddressListProps = ContactHandlers & {
  /** Without it, the contacts of all networks are listed, each with its network. */
  chainId?: string;
  inputSearch?: string;
  /** If false, the list is a picker: the user's own accounts come first, and contracts are left out. */
  addressBookOnly?: boolean;
};

/** The contacts grouped by first letter, for use inside a screen that scrolls. */
export function ContactAddressList({
  chainId,
  inputSearch = '',
  addressBookOnly = false,
  ...handlers
}: ContactAddressListProps) {
  const ambiguous = useSelector(selectAmbiguousAddresses);
  const search = toSearchText(inputSearch.trim());
  const ofChain = useSelector(selectContacts).filter((contact) => !chainId || contact.chainId === chainId);
  const contracts = useContracts(addressBookOnly ? [] : ofChain);
  const found = ofChain.filter(
    (contact) =>
      !contracts.includes(contact) &&
      [contact.name, contact.address].some((text) => toSearchText(text).includes(search)),
  );
  const othersLabel = addressBookOnly ? strings('address_book.others') : undefined;

  return (
    <View>
      {addressBookOnly || search ? null : <MyAccounts chainId={chainId} {...handlers} />}
      {!addressBookOnly && found.length > 0 ? <SectionHeader title={strings('app_settings.contacts_title')} /> : null}
      {groupContacts(found, othersLabel).map(({ label, contacts }) => (
        <View key={label}>
          <GroupLabel>{label === othersLabel ? label : label.toUpperCase()}</GroupLabel>
          {contacts.map((contact) => (
            <ContactAddressRow
              key={`${contact.address}${contact.name}${contact.chainId}`}
              {...handlers}
              address={contact.address}
              name={contact.name}
              chainId={contact.chainId}
              isAmbiguousAddress={ambiguous[contact.chainId]?.includes(contact.address)}
              displayNetworkBadge={!chainId}
            />
          ))}
        </View>
      ))}
      {search && found.length === 0 ? (
        <Text color={TextColor.TextAlternative} twClassName="pt-12 text-center">
          {strings('address_book.no_match')}
        </Text>
      ) : null}
    </View>
  );
}

function MyAccounts({ chainId, ...handlers }: ContactHandlers & { chainId?: string }) {
  const selectedChainId = useSelector(selectEvmChainId);
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  return (
    <View>
      <GroupLabel>{strings('onboarding_wizard.step2.title')}</GroupLabel>
      {groups.flatMap(({ accounts, metadata }) =>
        accounts
          .filter(({ type }) => isEvmAccountType(type))
          .map(({ id, address }) => (
            <ContactAddressRow
              key={id}
              {...handlers}
              address={toChecksumAddress(address)}
              name={metadata.name}
              chainId={chainId ?? selectedChainId}
            />
          )),
      )}
    </View>
  );
}

/** Contacts known to be contracts. If a network does not answer, its contacts stay in the list. */
function useContracts(contacts: readonly AddressBookEntry[]): AddressBookEntry[] {
  const checks = useQueries({
    queries: contacts.map(({ address, chainId }) => ({
      queryKey: ['isSmartContractAddress', chainId, address],
      queryFn: () => isSmartContractAddress(address, chainId as Hex),
      staleTime: HOUR,
    })),
  });
  return contacts.filter((_, index) => checks[index]?.data);
}
