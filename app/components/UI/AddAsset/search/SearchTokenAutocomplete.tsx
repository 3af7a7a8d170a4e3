import { BannerAlert, Button, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectPreferences } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { AddAssetFrame, type AddAssetFrameProps } from '../AddAssetFrame';
import { NetworkField } from '../NetworkField';
import { type ImportNetwork, selectSearchNetworks } from '../selectImportNetworks';
import { ImportTokenViewSelectorsIDs as ids } from '../testIds';
import type { ConfirmAddAssetParams } from './ConfirmAddAsset';
import { getTokenSearchRowKey, type ImportRecord } from './importRecords';
import { importTokens } from './importTokens';
import { SearchTokenResults } from './SearchTokenResults';
import { useTokenSearch } from './useTokenSearch';
import { useTrendingImports } from './useTrendingImports';

export type SearchTokenAutocompleteProps = Pick<AddAssetFrameProps, 'way' | 'onChangeWay'> & {
  /** Without a network, all are searched. */
  network?: ImportNetwork<string>;
  onChooseNetwork: () => void;
};

/** Searches tokens, and keeps the selection between searches. */
export function SearchTokenAutocomplete({ network, onChooseNetwork, ...frame }: SearchTokenAutocompleteProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const networks = useSelector(selectSearchNetworks);
  const detectsTokens = useSelector((state: RootState) => selectPreferences(state).useTokenDetection);
  const [text, setText] = useState('');
  const [selection, setSelection] = useState<ImportRecord[]>([]);
  const chainIds = useMemo(() => (network ? [network] : networks).map(({ chainId }) => chainId), [network, networks]);
  const search = useTokenSearch(text, chainIds);
  const proposals = useTrendingImports(chainIds, selection, search.status === 'idle');

  const toggle = useCallback((item: ImportRecord) => {
    setSelection((chosen) => {
      const others = chosen.filter((record) => getTokenSearchRowKey(record) !== getTokenSearchRowKey(item));
      return others.length < chosen.length ? others : [...chosen, item];
    });
  }, []);

  const review = () => {
    const params: ConfirmAddAssetParams = {
      selectedAsset: selection,
      async addTokenList() {
        await importTokens(selection, selectSelectedInternalAccountByScope(store.getState()));
        setSelection([]);
      },
    };
    navigate('ConfirmAddAsset', params);
  };

  return (
    <AddAssetFrame
      {...frame}
      isScrollable={false}
      hasGutter={false}
      footer={
        <Button size="lg" isFullWidth isDisabled={selection.length === 0} onPress={review} testID={ids.NEXT_BUTTON}>
          {selection.length > 0
            ? strings('add_asset.next_with', { chosen: selection.length })
            : strings('add_asset.next')}
        </Button>
      }
    >
      <View style={tw('gap-3 px-6 pb-2')}>
        <NetworkField network={network} onPress={onChooseNetwork} />
        <SearchTextField
          value={text}
          onChangeText={setText}
          placeholder={strings('add_asset.search_placeholder')}
          testID={ids.SEARCH_BAR}
        />
        {detectsTokens || text ? null : (
          <BannerAlert
            testID={ids.SEARCH_BANNER}
            description={strings('add_asset.banners.search_desc', { network: network?.name ?? '' }).replace(/ +/g, ' ')}
            actionButtonLabel={strings('add_asset.banners.search_link')}
            actionButtonOnPress={() =>
              navigate(RouteNames.SETTINGS_VIEW, { screen: 'AdvancedSettings', params: { scrollToBottom: true } })
            }
          />
        )}
      </View>
      <SearchTokenResults
        search={search}
        proposals={proposals}
        selection={selection}
        onSelect={toggle}
        onAddByAddress={() => frame.onChangeWay('custom')}
      />
    </AddAssetFrame>
  );
}
