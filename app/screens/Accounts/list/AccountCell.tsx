/*
 * Draws one account group as a selectable row with avatar, name, address, balance and controls. It
 * keeps no state of its own: selection comes in as a prop, and presses go out through callbacks
 * that receive the whole group. A single touch target lies under the visible content, which lets
 * presses fall through to it. The text size and the length of the name decide whether the balance
 * stands beside the name or below it.
 */
import type { AccountGroupObject } from '@nembra/account-tree-controller';
import {
  AvatarAccount,
  type AvatarAccountVariant,
  BadgeIcon,
  BadgeWrapper,
  ButtonIcon,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
  useTextScale,
} from '@nembra/design-system';
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIconSeedAddressByAccountGroupId } from '~/selectors/accountTreeController';
import { AccountCellIds } from '../testIds';
import { AccountGroupBalance } from './AccountGroupBalance';
import { AccountAddressCopyButton, AccountNetworkAddressRow } from './AccountNetworkAddressRow';

export type AccountCellProps = {
  accountGroup: AccountGroupObject;
  avatarAccountType: AvatarAccountVariant;
  isSelected: boolean;
  chainId: string;
  /**
   * The cell is memoized and compares its props by identity, so a list should pass a stable
   * function here; a new one at each render makes every cell render again.
   */
  onSelectAccount: (accountGroup: AccountGroupObject) => void;
  /** Opens the account's menu. Without it there is no menu button. */
  onOpenMenu?: (accountGroup: AccountGroupObject) => void;
  /**
   * Its presence also turns the row from a radio button into a checkbox for screen readers, and
   * hides the check badge on the avatar, since the accessory is expected to show the selection.
   */
  startAccessory?: ReactNode;
};

/** In characters. A longer name gets its own line, or a long balance beside it would cut it after the first word. */
const LONG_NAME = 20;
/** The width of a short address. A balance that leaves less room (rupiah on a small phone) goes below it. */
const ADDRESS_WIDTH = 94;

/** One account group. The whole row selects it, except the controls at its end. */
export const AccountCell = memo(function AccountCell({
  accountGroup,
  avatarAccountType,
  isSelected,
  chainId,
  onSelectAccount,
  onOpenMenu,
  startAccessory,
}: AccountCellProps) {
  const tw = useTailwind();
  // At enlarged text, the balance would leave room for one letter of the name.
  const isStacked = useIsTextEnlarged();
  // Serves as the flex basis of the name column, which decides when the balance wraps. In a space
  // of 200 with a gap of 16, a balance of 80 fits (94 + 16 + 80 = 190), but one of 100 needs 210
  // and moves to the next line. The basis grows with the text scale, as the address does: at 1.5
  // it is 141.
  const addressWidth = ADDRESS_WIDTH * useTextScale();
  const { id, metadata } = accountGroup;
  // A name of exactly 20 characters still has the balance beside it; 21 moves it down to the
  // address line.
  const isLong = metadata.name.length > LONG_NAME;
  const iconSeedAddress = useSelector(selectIconSeedAddressByAccountGroupId(id));
  const avatar = (
    <AvatarAccount address={iconSeedAddress} variant={avatarAccountType} size="lg" testID={AccountCellIds.AVATAR} />
  );

  // The touch target comes first and fills the row, so what follows is drawn above it. The avatar
  // and text ignore touches and let them reach it. The controls use `box-none`: the buttons take
  // their own presses, while the gaps between them still select the account. They are siblings of
  // the target and not children, so a press on a button does not also select. The balance is
  // rendered in exactly one of its two places, because the two conditions are opposites.
  return (
    <View testID={AccountCellIds.CONTAINER} style={tw('min-h-18 flex-row items-center gap-4 py-2')}>
      <Touchable
        testID={AccountCellIds.SELECT}
        accessibilityRole={startAccessory ? 'checkbox' : 'radio'}
        aria-checked={isSelected}
        accessibilityLabel={metadata.name}
        onPress={() => onSelectAccount(accountGroup)}
        style={[StyleSheet.absoluteFill, tw('rounded-xl')]}
        pressedStyle={tw('bg-muted')}
      />
      <View pointerEvents="none" style={tw('flex-row items-center gap-4')}>
        {startAccessory}
        {isSelected && !startAccessory ? (
          <BadgeWrapper badge={<BadgeIcon iconName="CheckBold" testID={AccountCellIds.CHECK_ICON} />}>
            {avatar}
          </BadgeWrapper>
        ) : (
          avatar
        )}
      </View>
      <View pointerEvents="none" style={tw('flex-1 flex-row flex-wrap items-center gap-x-4')}>
        <View style={{ flexGrow: 1, flexShrink: 1, flexBasis: addressWidth }}>
          <View style={tw('flex-row items-center gap-2')}>
            <Text fontWeight={FontWeight.Medium} numberOfLines={isStacked ? undefined : 2} twClassName="shrink">
              {metadata.name}
            </Text>
            {metadata.pinned ? (
              <Icon
                name="Pin"
                size={IconSize.Sm}
                color={IconColor.IconAlternative}
                accessibilityLabel={strings('multichain_accounts.pinned')}
              />
            ) : null}
          </View>
          <View style={isStacked ? undefined : tw('flex-row flex-wrap items-center justify-between gap-x-3')}>
            <AccountNetworkAddressRow accountGroupId={id} chainId={chainId} />
            {isStacked || isLong ? <AccountGroupBalance groupId={id} /> : null}
          </View>
        </View>
        {isStacked || isLong ? null : <AccountGroupBalance groupId={id} />}
      </View>
      <View pointerEvents="box-none" style={tw('-ml-2 flex-row items-center gap-2')}>
        <AccountAddressCopyButton accountGroupId={id} chainId={chainId} />
        {onOpenMenu ? (
          <ButtonIcon
            iconName="MoreVertical"
            iconProps={{ color: IconColor.IconAlternative }}
            accessibilityLabel={strings('multichain_accounts.menu_of', { name: metadata.name })}
            onPress={() => onOpenMenu(accountGroup)}
            testID={AccountCellIds.MENU}
            twClassName="-mr-2"
          />
        ) : null}
      </View>
    </View>
  );
});
