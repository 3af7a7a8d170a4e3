import {
  AvatarAccount,
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { strings } from '~/locales/i18n';
import { selectIconSeedAddressByAccountGroupId } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { ACCOUNT_SELECTOR_TEST_IDS } from '../testIds';
import { AccountPickerSheet, type AccountPickerSheetProps } from './AccountPickerSheet';

export { ACCOUNT_SELECTOR_TEST_IDS };

export type AccountSelectorProps = Omit<AccountPickerSheetProps, 'onClose'>;

/** A row that shows the chosen account and opens a list to choose another. */
export function AccountSelector({ label, selectedAccountGroup, onSelectAccount, chainId }: AccountSelectorProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const [isOpen, setIsOpen] = useState(false);
  const iconSeedAddress = useSelector(selectIconSeedAddressByAccountGroupId(selectedAccountGroup?.id));
  const avatarAccountType = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const name = selectedAccountGroup?.metadata.name ?? '';

  return (
    <>
      <Touchable
        testID={ACCOUNT_SELECTOR_TEST_IDS.PILL}
        accessibilityLabel={`${label}: ${name}`}
        onPress={() => setIsOpen(true)}
        style={tw(
          'flex-row items-center justify-between rounded-lg px-2 py-3',
          isEnlarged ? 'flex-wrap gap-x-4 gap-y-1' : 'gap-4',
        )}
        pressedStyle={tw('bg-muted')}
      >
        <Text color={TextColor.TextAlternative}>{label}</Text>
        <View style={tw('shrink flex-row items-center gap-2')}>
          <AvatarAccount address={iconSeedAddress} variant={avatarAccountType} size="md" />
          <Text fontWeight={FontWeight.Medium} numberOfLines={isEnlarged ? undefined : 1} twClassName="shrink">
            {name}
          </Text>
        </View>
      </Touchable>
      {isOpen ? (
        <AccountPickerSheet
          {...{ label, selectedAccountGroup, onSelectAccount, chainId }}
          onClose={() => setIsOpen(false)}
        />
      ) : null}
    </>
  );
}

/** Fills the row's place while its screen loads. */
export function AccountSelectorSkeleton() {
  const tw = useTailwind();
  return (
    <View
      testID={ACCOUNT_SELECTOR_TEST_IDS.SKELETON}
      accessibilityLabel={strings('multichain_accounts.accounts')}
      style={tw('flex-row items-center justify-between px-2 py-3')}
    >
      <Skeleton height={18} width={60} />
      <View style={tw('flex-row items-center gap-2')}>
        <Skeleton height={32} width={32} twClassName="rounded-full" />
        <Skeleton height={18} width={120} />
      </View>
    </View>
  );
}
