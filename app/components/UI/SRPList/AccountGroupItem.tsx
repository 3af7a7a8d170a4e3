import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { AvatarAccount, Box, Text, TextVariant } from '@nembra/design-system';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { selectIconSeedAddressByAccountGroupId } from '~/selectors/accountTreeController';
import type { selectAvatarAccountType } from '~/selectors/settings';

type AccountGroupItemProps = {
  accountGroup: Pick<AccountGroupObject, 'id' | 'metadata'>;
  accountAvatarType: ReturnType<typeof selectAvatarAccountType>;
};

export function AccountGroupItem({ accountGroup: { id, metadata }, accountAvatarType }: AccountGroupItemProps) {
  const selectSeed = useMemo(() => selectIconSeedAddressByAccountGroupId(id), [id]);
  const address = useSelector(selectSeed);
  return (
    <Box twClassName="mb-1 flex-row items-center gap-2">
      <AvatarAccount address={address ?? ''} size="sm" variant={getAvatarAccountVariant(accountAvatarType)} />
      <Text variant={TextVariant.BodySm} numberOfLines={1} twClassName="flex-1">
        {metadata.name}
      </Text>
    </Box>
  );
}
