import { AvatarNetwork, FontWeight, Text, useTailwind } from '@nembra/design-system';
import type { CaipChainId } from '@nembra/primitives';
import { useState } from 'react';
import { MultiSelectListItem } from '~/component-library/components/List/MultiSelectListItem';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { ConnectedAccountsSelectorsIDs } from '~/components/UI/PermissionsSummary/testIds';
import { strings } from '~/locales/i18n';
import { SelectorSheet } from './SelectorSheet';
import { NetworkConnectMultiSelectorSelectorsIDs as ids } from './testIds';
import { useConnectables } from './useConnectables';

type Props = {
  selectedIds: readonly CaipChainId[];
  onConfirm: (chainIds: CaipChainId[]) => void;
  onClose: () => void;
  allowsNone?: boolean;
};

export function NetworkConnectMultiSelector({ selectedIds, onConfirm, onClose, allowsNone }: Props) {
  const tw = useTailwind();
  const { networks } = useConnectables();
  const [chosenIds, setChosenIds] = useState(selectedIds);
  const allIds = networks.map(({ caipChainId }) => caipChainId);
  const chosen = allIds.filter((id) => chosenIds.includes(id));
  return (
    <SelectorSheet
      title={strings('permissions.edit_networks')}
      selectAllLabel={strings('networks.select_all')}
      selectAllTestID={ConnectedAccountsSelectorsIDs.SELECT_ALL_NETWORKS_BUTTON}
      count={allIds.length}
      selectedCount={chosen.length}
      onToggleAll={() => setChosenIds(chosen.length === allIds.length ? [] : allIds)}
      allowsNone={allowsNone}
      onConfirm={() => onConfirm(chosen)}
      confirmTestID={ids.UPDATE_CHAIN_PERMISSIONS}
      onClose={onClose}
      testID={ids.CONTAINER}
    >
      <RecycledList
        data={networks}
        extraData={chosen}
        keyExtractor={({ caipChainId }) => caipChainId}
        contentContainerStyle={tw('px-6')}
        renderItem={({ item: { caipChainId, name, imageSource } }) => {
          const isSelected = chosen.includes(caipChainId);
          return (
            <MultiSelectListItem
              isSelected={isSelected}
              onPress={() =>
                setChosenIds(isSelected ? chosen.filter((id) => id !== caipChainId) : [...chosen, caipChainId])
              }
            >
              <AvatarNetwork name={name} src={imageSource} size="md" />
              <Text fontWeight={FontWeight.Medium} twClassName="shrink">
                {name}
              </Text>
            </MultiSelectListItem>
          );
        }}
      />
    </SelectorSheet>
  );
}
