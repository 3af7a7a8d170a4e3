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
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIconSeedAddressByAccountGroupId, selectSelectedAccountGroup } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { getAvatarAccountVariant } from '../list/getAvatarAccountVariant';
import { createAccountSelectorNavDetails } from './AccountSelectorScreen';

/** Whose screen this is; a press leads to the other accounts. */
export function SelectedAccountButton({ testID }: { testID?: string }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const group = useSelector(selectSelectedAccountGroup);
  const address = useSelector(selectIconSeedAddressByAccountGroupId(group?.id));
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  if (!group) return null;

  return (
    <Touchable
      onPress={() => navigate(...createAccountSelectorNavDetails())}
      accessibilityLabel={group.metadata.name}
      accessibilityHint={strings('wallet.choose_account')}
      testID={testID}
      style={tw('min-h-11 shrink flex-row items-center gap-2.5 rounded-lg')}
      pressedStyle={tw('opacity-50')}
    >
      <AvatarAccount address={address} variant={variant} size="md" />
      <Text fontWeight={FontWeight.Bold} numberOfLines={1} twClassName="shrink">
        {group.metadata.name}
      </Text>
      <Icon name="ArrowDown" size={IconSize.Md} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
