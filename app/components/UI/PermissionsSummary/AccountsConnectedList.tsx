import { AvatarAccount, ListItem, TextButton, useTailwind } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { selectAvatarAccountType } from '~/selectors/settings';

/** An account of the wallet, or an unknown account id. */
export type SummaryAccount = { id: string; name: string; address: string };

export const ACCOUNTS_CONNECTED_LIST_ITEM_HEIGHT = 75;
/** A half-visible row shows that the list can be scrolled. */
export const MAX_VISIBLE_ITEMS = 3.5;

export function AccountsConnectedList({ accounts, onEdit }: { accounts: SummaryAccount[]; onEdit?: () => void }) {
  const tw = useTailwind();
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  return (
    <View>
      <View style={{ height: ACCOUNTS_CONNECTED_LIST_ITEM_HEIGHT * Math.min(accounts.length, MAX_VISIBLE_ITEMS) }}>
        <RecycledList
          data={accounts}
          keyExtractor={({ id }) => id}
          nestedScrollEnabled
          renderItem={({ item: { name, address } }) => (
            <ListItem
              style={{ height: ACCOUNTS_CONNECTED_LIST_ITEM_HEIGHT }}
              avatar={<AvatarAccount address={address} variant={variant} size="lg" />}
              title={name}
              description={renderShortAddress(address)}
            />
          )}
        />
      </View>
      {onEdit ? (
        <View style={tw('items-start py-2')}>
          <TextButton onPress={onEdit}>{strings('permissions.edit_accounts')}</TextButton>
        </View>
      ) : null}
    </View>
  );
}
