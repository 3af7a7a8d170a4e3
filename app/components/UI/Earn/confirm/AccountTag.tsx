/*
 * Renders an account as a tag with a small avatar in front, drawn for the address in the given
 * avatar style.
 */
import { Tag } from '@nembra/design-system';
import { AccountAvatar } from '~/component-library/components/Avatars/AccountAvatar';
import { AvatarAccountType, AvatarSize } from '~/component-library/components/Avatars/Avatar/types';

export type AccountTagProps = { accountAddress: string; accountName?: string; avatarAccountType?: AvatarAccountType };

/** Shows an account's name, or its address when it has no name. */
export function AccountTag({
  accountAddress,
  accountName,
  avatarAccountType = AvatarAccountType.Nembricon,
}: AccountTagProps) {
  // The text falls back with || rather than ??, so an empty name gives the address too.
  return (
    <Tag
      severity="info"
      startAccessory={<AccountAvatar accountAddress={accountAddress} type={avatarAccountType} size={AvatarSize.Xs} />}
    >
      {accountName || accountAddress}
    </Tag>
  );
}
