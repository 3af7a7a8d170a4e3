import {
  AvatarAccount,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import {
  selectIconSeedAddressByAccountGroupId,
  selectSelectedAccountGroup,
  selectWalletNameOfGroup,
} from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { createAccountSelectorNavDetails } from './AccountSelectorScreen';
import { useAccountName } from './useAccountName';

/** The selected account; a press opens the account list. */
export function SelectedAccountButton({ testID }: { testID?: string }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const group = useSelector(selectSelectedAccountGroup);
  const address = useSelector(selectIconSeedAddressByAccountGroupId(group?.id));
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const walletName = useSelector((state: RootState) => selectWalletNameOfGroup(state, group?.id));
  const name = useAccountName();
  if (!group) return null;

  return (
    <Touchable
      onPress={() => navigate(...createAccountSelectorNavDetails())}
      accessibilityLabel={walletName ? `${name}, ${walletName}` : name}
      accessibilityHint={strings('wallet.choose_account')}
      testID={testID}
      style={tw('min-h-11 shrink flex-row items-center gap-2.5 rounded-lg')}
      pressedStyle={tw('opacity-50')}
    >
      <AvatarAccount address={address} variant={variant} size="md" />
      <View style={tw('shrink')}>
        {/* Any larger, "Account 1" and "Account 2" would be cut before their numbers. */}
        <Text fontWeight={FontWeight.Bold} numberOfLines={1} maxFontSizeMultiplier={1.5}>
          {name}
        </Text>
        {walletName ? (
          <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={1}>
            {walletName}
          </Text>
        ) : null}
      </View>
      <Icon name="ArrowDown" size={IconSize.Md} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
