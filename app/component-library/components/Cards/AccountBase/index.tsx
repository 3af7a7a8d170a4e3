/*
 * Arranges an account's details in the slots of the design system's `Content`. Name and network go
 * to the start, the value and its label to the end. It handles no presses, so a parent that wants
 * them wraps it, as `AccountBalance` does with a card.
 */
import { Content, Tag } from '@nembra/design-system';
import { AccountAvatar } from '../../Avatars/AccountAvatar';
import { type AccountAvatarProps, AvatarSize } from '../../Avatars/Avatar/types';
import { BadgeContainer, BadgePosition } from '../../Badges/BadgeContainer';
import { NetworkBadge, type NetworkBadgeProps } from '../../Badges/NetworkBadge';

export const ACCOUNT_BASE_TEST_ID = 'account-base';
export const ACCOUNT_BALANCE_AVATAR_TEST_ID = 'account-avatar';

export type AccountBaseProps = {
  accountName: string;
  /** The kind of account, such as "Ledger". */
  accountTypeLabel?: string;
  avatarProps: AccountAvatarProps;
  badgeProps?: NetworkBadgeProps;
  networkName?: string;
  /** Shown at the end, such as the balance. */
  value?: string;
  valueLabel?: string;
};

/** A card with an account's avatar and network badge, its name and a value. */
export function AccountBase({
  accountName,
  accountTypeLabel,
  avatarProps,
  badgeProps,
  networkName,
  value,
  valueLabel,
}: AccountBaseProps) {
  // `avatarProps` can replace the `Lg` size but not the test ID, which is set after the spread.
  const avatar = <AccountAvatar size={AvatarSize.Lg} {...avatarProps} testID={ACCOUNT_BALANCE_AVATAR_TEST_ID} />;
  // Without `badgeProps` the avatar is passed bare, with no badge container around it. A missing
  // or empty `accountTypeLabel` gives no tag.
  return (
    <Content
      testID={ACCOUNT_BASE_TEST_ID}
      avatar={
        badgeProps ? (
          <BadgeContainer badgePosition={BadgePosition.BottomRight} badgeElement={<NetworkBadge {...badgeProps} />}>
            {avatar}
          </BadgeContainer>
        ) : (
          avatar
        )
      }
      title={accountName}
      titleEndAccessory={accountTypeLabel ? <Tag>{accountTypeLabel}</Tag> : undefined}
      description={networkName}
      value={value}
      subvalue={valueLabel}
    />
  );
}
