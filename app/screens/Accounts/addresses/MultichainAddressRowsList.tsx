/*
 * Filters the given addresses by a search text and draws the matches as rows, or a message when
 * there are none. The search text is the only state held here; the matches are worked out from it
 * and from `addresses` on every render, so a change to either shows at once. Opening the QR code
 * is left to the parent through `onShowQrCode`.
 */
import { Text, TextColor, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import {
  MULTICHAIN_ADDRESS_ROW_QR_BUTTON_TEST_ID,
  MultichainAddressRow,
} from '~/component-library/components/MultichainAccounts/MultichainAddressRow';
import { strings } from '~/locales/i18n';
import {
  MULTICHAIN_ADDRESS_ROWS_LIST_EMPTY_MESSAGE_TEST_ID,
  MULTICHAIN_ADDRESS_ROWS_LIST_SEARCH_TEST_ID,
  MULTICHAIN_ADDRESS_ROWS_LIST_TEST_ID,
} from '../testIds';
import type { NetworkAddress } from './listGroupAddresses';

export type MultichainAddressRowsListProps = {
  /**
   * Each chain should occur once, because `chainId` serves as the row key. The given order is
   * kept, as filtering doesn't sort.
   */
  addresses: readonly NetworkAddress[];
  onShowQrCode: (address: NetworkAddress) => void;
  style?: StyleProp<ViewStyle>;
};

/** A searchable list of addresses by network; each can be copied or shown as a QR code. */
export function MultichainAddressRowsList({ addresses, onShowQrCode, style }: MultichainAddressRowsListProps) {
  const tw = useTailwind();
  const [query, setQuery] = useState('');
  // Used for matching only: the field keeps the text as typed. Typing " Poly " searches for
  // "poly", which finds a network named "Polygon".
  const wanted = query.trim().toLowerCase();
  // A match in either the name or the address is enough, anywhere in it. Both sides are
  // lowercased, so an address with mixed-case letters is found however it is typed. A blank search
  // keeps all rows.
  const found = addresses.filter(
    ({ networkName, address }) => networkName.toLowerCase().includes(wanted) || address.toLowerCase().includes(wanted),
  );

  return (
    <View style={[style, tw('flex-1 bg-default')]}>
      <SearchTextField
        value={query}
        onChangeText={setQuery}
        placeholder={strings('multichain_accounts.address_list.search')}
        testID={MULTICHAIN_ADDRESS_ROWS_LIST_SEARCH_TEST_ID}
        twClassName="mx-6 mb-2"
      />
      {found.length === 0 ? (
        <Text
          color={TextColor.TextAlternative}
          testID={MULTICHAIN_ADDRESS_ROWS_LIST_EMPTY_MESSAGE_TEST_ID}
          twClassName="p-6 text-center"
        >
          {strings('multichain_accounts.address_list.no_networks')}
        </Text>
      ) : (
        <RecycledList
          data={found}
          keyExtractor={({ chainId }) => chainId}
          renderItem={({ item }) => (
            <MultichainAddressRow
              {...item}
              icons={[
                {
                  name: 'QrCode',
                  callback: () => onShowQrCode(item),
                  testId: MULTICHAIN_ADDRESS_ROW_QR_BUTTON_TEST_ID,
                  accessibilityLabel: strings('multichain_accounts.address_list.show_qr_code', {
                    network: item.networkName,
                  }),
                },
              ]}
            />
          )}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={{ paddingHorizontal: 24, paddingBottom: 32 }}
          testID={MULTICHAIN_ADDRESS_ROWS_LIST_TEST_ID}
        />
      )}
    </View>
  );
}
