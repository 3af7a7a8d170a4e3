import {
  AvatarAccount,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createAccountSelectorNavDetails, getAvatarAccountVariant } from '~/screens/Accounts';
import { selectIconSeedAddressByAccountGroupId, selectSelectedAccountGroup } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { HEADER_BUTTONS } from './tables';

/** Whose home this is, and the ways out of it. */
export function WalletHeader() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const group = useSelector(selectSelectedAccountGroup);
  const address = useSelector(selectIconSeedAddressByAccountGroupId(group?.id));
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));

  return (
    <View style={tw('min-h-14 flex-row items-center gap-4 px-6')}>
      <View style={tw('flex-1 flex-row')}>
        {group ? (
          <Touchable
            onPress={() => navigate(...createAccountSelectorNavDetails())}
            accessibilityLabel={group.metadata.name}
            accessibilityHint={strings('wallet.choose_account')}
            testID={WalletViewSelectorsIDs.ACCOUNT_PICKER}
            style={tw('min-h-11 shrink flex-row items-center gap-2.5 rounded-lg')}
            pressedStyle={tw('opacity-50')}
          >
            <AvatarAccount address={address} variant={variant} size="md" />
            <Text fontWeight={FontWeight.Bold} numberOfLines={1} twClassName="shrink">
              {group.metadata.name}
            </Text>
            <Icon name="ArrowDown" size={IconSize.Md} color={IconColor.IconAlternative} />
          </Touchable>
        ) : null}
      </View>
      <View style={tw('flex-row items-center gap-5')}>
        {Object.entries(HEADER_BUTTONS).map(([name, HeaderButton]) => (
          <HeaderButton key={name} />
        ))}
      </View>
    </View>
  );
}
