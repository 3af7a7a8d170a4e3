import { AvatarAccount, ListItem, TextButton, useTailwind } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { selectAvatarAccountType } from '~/selectors/settings';

/** An account of the wallet, or an id that names none of them. */
export type SummaryAccount = { id: string; name: string; address: string };

export const ACCOUNTS_CONNECTED_LIST_ITEM_HEIGHT = 75;
/** Half a row shows that there are more. */
export const MAX_VISIBLE_ITEMS = 3.5;

export function AccountsConnectedList({ accounts, onEdit }: { accounts: SummaryAccount[]; onEdit?: () => void }) {
  const tw = useTailwind();
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  return (
    <View>
      <ScrollView style={{ maxHeight: ACCOUNTS_CONNECTED_LIST_ITEM_HEIGHT * MAX_VISIBLE_ITEMS }}>
        {accounts.map(({ id, name, address }) => (
          <ListItem
            key={id}
            style={{ height: ACCOUNTS_CONNECTED_LIST_ITEM_HEIGHT }}
            avatar={<AvatarAccount address={address} variant={variant} size="lg" />}
            title={name}
            description={renderShortAddress(address)}
          />
        ))}
      </ScrollView>
      {onEdit ? (
        <View style={tw('items-start py-2')}>
          <TextButton onPress={onEdit}>{strings('permissions.edit_accounts')}</TextButton>
        </View>
      ) : null}
    </View>
  );
}
