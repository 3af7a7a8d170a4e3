import { AvatarIcon, TabEmptyState, useTailwind } from '@nembra/design-system';
import { getHexEvmChainId, getNativeTokenAddress, isNativeAddress } from '@nembra/primitives';
import { memo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { MultiSelectListItem } from '~/component-library/components/List/MultiSelectListItem';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { selectAssetByKey } from '~/selectors/assets/assetList';
import type { RootState } from '~/store/types';
import { selectSearchNetworks } from '../selectImportNetworks';
import { ImportTokenViewSelectorsIDs as ids } from '../testIds';
import { AddAssetTokenRow } from './AddAssetTokenRow';
import { getTokenSearchRowKey, type ImportRecord } from './importRecords';
import type { TokenSearch } from './useTokenSearch';

export type SearchTokenResultsProps = {
  search: TokenSearch;
  /** Shown while nothing is searched for. */
  proposals: ImportRecord[];
  selection: ImportRecord[];
  /** Must be memoised. */
  onSelect: (item: ImportRecord) => void;
  onAddByAddress: () => void;
};

const NO_RECORDS: ImportRecord[] = [];

/** The search results; without a search text, the selected and trending tokens. */
export function SearchTokenResults({
  search,
  proposals,
  selection,
  onSelect,
  onAddByAddress,
}: SearchTokenResultsProps) {
  const tw = useTailwind();
  const networks = useSelector(selectSearchNetworks);
  const { status } = search;
  const selectedKeys = new Set(selection.map(getTokenSearchRowKey));

  return (
    <RecycledList
      data={status === 'done' ? search.results : status === 'idle' ? proposals : NO_RECORDS}
      keyExtractor={getTokenSearchRowKey}
      renderItem={({ item }) => (
        <SearchTokenResultRow
          item={item}
          isSelected={selectedKeys.has(getTokenSearchRowKey(item))}
          networkName={networks.find(({ chainId }) => chainId === item.chainId)?.name}
          onSelect={onSelect}
        />
      )}
      maintainVisibleContentPosition={{ disabled: true }}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      ListEmptyComponent={
        status === 'loading' ? (
          <View style={tw('px-6')}>
            <TokenListSkeleton />
          </View>
        ) : (
          <TabEmptyState
            testID={ids.SEARCH_EMPTY}
            twClassName="self-center py-10"
            icon={<AvatarIcon iconName={status === 'failed' ? 'Offline' : 'Search'} size="xl" severity="neutral" />}
            description={strings(`add_asset.search_states.${status}`)}
            actionButtonText={strings(status === 'failed' ? 'asset_overview.try_again' : 'add_asset.add_by_address')}
            onAction={status === 'idle' ? undefined : status === 'failed' ? search.retry : onAddByAddress}
          />
        )
      }
    />
  );
}

const SearchTokenResultRow = memo(function SearchTokenResultRow({
  item,
  isSelected,
  networkName,
  onSelect,
}: Pick<SearchTokenResultsProps, 'onSelect'> & { item: ImportRecord; isSelected: boolean; networkName?: string }) {
  const tw = useTailwind();
  const isAlreadyAdded = useSelector((state: RootState) => selectIsListed(state, item));
  return (
    <View style={tw('px-6')}>
      <MultiSelectListItem
        gap={20}
        isSelected={isSelected || isAlreadyAdded}
        isDisabled={isAlreadyAdded}
        onPress={() => onSelect(item)}
        testID={ids.SEARCH_TOKEN_RESULT}
      >
        <AddAssetTokenRow asset={item} networkName={networkName} />
      </MultiSelectListItem>
    </View>
  );
});

function selectIsListed(state: RootState, { address, chainId }: ImportRecord): boolean {
  const coinChainId = isNativeAddress(address) && getHexEvmChainId(chainId);
  return Boolean(
    selectAssetByKey(state, { chainId, address: coinChainId ? getNativeTokenAddress(coinChainId) : address }),
  );
}
