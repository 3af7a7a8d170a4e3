import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { FontWeight, Text, TextColor } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { AccountAvatar, AvatarAccountType } from '~/component-library/components/Avatars/AccountAvatar';
import { ListItemSelect } from '~/component-library/components/List/ListItemSelect';
import { useMask } from '~/hooks/useMask';
import { selectIconSeedAddressByAccountGroupId } from '~/selectors/accountTreeController';

type AccountGroupSelectRowProps = {
  group: AccountGroupObject;
  /** In whole tokens. */
  balance: string;
  tokenSymbol: string;
  isSelected: boolean;
  onPress: () => void;
};

/** Shows an account group that holds a token, and its balance. */
export function AccountGroupSelectRow({
  group,
  balance,
  tokenSymbol,
  isSelected,
  onPress,
}: AccountGroupSelectRowProps) {
  const mask = useMask();
  const seed = useSelector(selectIconSeedAddressByAccountGroupId(group.id));
  return (
    <ListItemSelect isSelected={isSelected} onPress={onPress} testID={`account-group-${group.id}`}>
      <AccountAvatar type={AvatarAccountType.Blockies} accountAddress={seed} />
      <Text fontWeight={FontWeight.Medium} numberOfLines={1} style={{ flex: 1 }}>
        {group.metadata.name}
      </Text>
      <Text color={TextColor.TextAlternative}>
        {mask(balance)} {tokenSymbol}
      </Text>
    </ListItemSelect>
  );
}
