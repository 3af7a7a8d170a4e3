/*
 * Lists the accounts by wallet, each with a switch, and adds a button for all of them at once. One
 * hook provides the selection: isOn answers for a single address and choose takes a list of
 * addresses, so a row's switch and the button do the same thing with a shorter or a longer list. A
 * row stands for an account group, which can have several addresses.
 */
import {
  AvatarAccount,
  ListItem,
  Switch,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { NotificationSettingsViewSelectorsIDs as IDs } from '~/constants/notificationSettingsTestIds';
import { strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { useAccountProps } from './accountGroups';
import { useWalletActivityAccountSelection } from './useWalletActivityAccountSelection';

/** Selects the accounts that cause notifications. */
export function AccountsList({ disabled }: { disabled: boolean }) {
  const tw = useTailwind();
  const { accountWalletGroups, accountAvatarType } = useAccountProps();
  const { isOn, choose } = useWalletActivityAccountSelection();
  // All addresses of all wallets in one list. The button below counts these and not the rows, so a
  // single group with two addresses already shows it.
  const all = accountWalletGroups.flatMap(({ data }) => data.flatMap(({ addresses }) => addresses));
  // Decides both the button's text and its effect: with two of three addresses on, it offers to
  // select all and passes true; with three on, it offers to select none and passes false. An empty
  // list gives true, but then the button is hidden.
  const isEveryOneOn = all.every(isOn);
  return (
    <View style={tw('gap-2')}>
      <View style={tw('flex-row items-center justify-between gap-4')}>
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header" twClassName="shrink">
          {strings('app_settings.notifications_opts.account_session_title')}
        </Text>
        {all.length > 1 ? (
          <TextButton
            isDisabled={disabled}
            onPress={() => choose(all, !isEveryOneOn)}
            testID={IDs.ACCOUNT_NOTIFICATIONS_SELECT_ALL}
          >
            {strings(
              isEveryOneOn
                ? 'app_settings.notifications_opts.select_none'
                : 'app_settings.notifications_opts.select_all',
            )}
          </TextButton>
        ) : null}
      </View>
      {accountWalletGroups.map(({ id, title, data }) => (
        <View key={id}>
          {accountWalletGroups.length > 1 ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pt-2">
              {title}
            </Text>
          ) : null}
          {data.map(({ id: groupId, metadata, addresses }) => {
            // The first address stands for the group in the avatar, the short address and the test
            // ID. The switch covers the whole group: it is on if at least one address is on, and a
            // press passes all of them.
            const [address = ''] = addresses;
            return (
              <ListItem
                key={groupId}
                avatar={
                  <AvatarAccount address={address} variant={getAvatarAccountVariant(accountAvatarType)} size="lg" />
                }
                title={metadata.name}
                description={renderShortAddress(address)}
                endAccessory={
                  <Switch
                    accessibilityLabel={metadata.name}
                    isOn={addresses.some(isOn)}
                    isDisabled={disabled}
                    onValueChange={(next) => choose(addresses, next)}
                    testID={IDs.ACCOUNT_NOTIFICATION_TOGGLE(address)}
                  />
                }
              />
            );
          })}
        </View>
      ))}
    </View>
  );
}
