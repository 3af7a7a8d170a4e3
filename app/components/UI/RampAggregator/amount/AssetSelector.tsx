import { Input, ListItem, Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { NetworksFilterBar } from '~/components/UI/Ramp';
import { OrderTokenAvatar } from '~/components/UI/RampOrders';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useMask } from '~/hooks/useMask';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { locale, strings } from '~/locales/i18n';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { getAssetId, getCaipChainIdFromCryptoCurrency } from '~/util/ramps';
import { useRampSDK } from '../sdk/RampSDKProvider';

/** Lists all tokens traded in the region; for a sale, those that the account holds. */
export function AssetSelector() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const mask = useMask();
  const { cryptoCurrencies, isSell, selectedAsset, setSelectedAsset } = useRampSDK();
  const configurations = useSelector(selectNetworkConfigurationsByCaipChainId);
  const [search, setSearch] = useState('');
  const [chainId, setChainId] = useState<string>();
  const chainIds = useMemo(
    () => [...new Set(cryptoCurrencies.flatMap((asset) => getCaipChainIdFromCryptoCurrency(asset) ?? []))],
    [cryptoCurrencies],
  );
  const held = useTokensWithBalance({ chainIds });
  const wanted = search.trim().toLowerCase();
  const rows = useMemo(
    () =>
      cryptoCurrencies
        .map((asset) => {
          const chain = getCaipChainIdFromCryptoCurrency(asset);
          const assetId = getAssetId(asset)?.toLowerCase();
          const holding = isSell ? held.find((token) => token.assetId?.toLowerCase() === assetId) : undefined;
          return { asset, chain, holding, network: (chain && configurations[chain]?.name) || asset.network.shortName };
        })
        .filter(
          ({ asset: { address, name, symbol }, chain, holding }) =>
            (!isSell || holding) &&
            (!chainId || chain === chainId) &&
            [symbol, name, address].some((text) => text?.toLowerCase().includes(wanted)),
        ),
    [cryptoCurrencies, configurations, held, isSell, wanted, chainId],
  );
  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      title={strings('fiat_on_ramp_aggregator.choose_token')}
      onBack={goBack}
    >
      <View style={tw('px-6 pb-2')}>
        <Input
          value={search}
          onChangeText={setSearch}
          placeholder={strings('fiat_on_ramp_aggregator.search_tokens')}
          accessibilityLabel={strings('fiat_on_ramp_aggregator.search_tokens')}
        />
      </View>
      {chainIds.length > 1 ? (
        <NetworksFilterBar chainIds={chainIds} selectedChainId={chainId} onSelect={setChainId} />
      ) : null}
      {rows.length === 0 ? (
        <TabEmptyState twClassName="self-center px-6" description={strings('fiat_on_ramp_aggregator.no_tokens')} />
      ) : (
        <RecycledList
          data={rows}
          keyExtractor={({ asset }) => asset.id}
          renderItem={({ item: { asset, holding, network } }) => (
            <View style={tw('px-6')}>
              <ListItem
                avatar={
                  holding ? (
                    <TokenAvatar {...holding} name={holding.name ?? asset.symbol} size="lg" />
                  ) : (
                    <OrderTokenAvatar symbol={asset.symbol} assetId={getAssetId(asset)} size="lg" />
                  )
                }
                title={asset.name ?? asset.symbol}
                description={network}
                value={
                  holding ? `${mask(formatTokenQuantity(holding.balance ?? 0, locale))} ${asset.symbol}` : asset.symbol
                }
                isSelected={asset.id === selectedAsset?.id}
                onPress={() => {
                  setSelectedAsset(asset);
                  goBack();
                }}
              />
            </View>
          )}
        />
      )}
    </Screen>
  );
}
