import { ButtonIcon } from '@nembra/design-system';
import { formatChainIdToCaip } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import type { QuickBuyTarget } from '~/components/UI/QuickBuy';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { strings } from '~/locales/i18n';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { getAssetNavigationParams, TokenDetailsSource } from '~/util/assets';

/** Undefined when the token cannot be bought from the list. */
export function toQuickBuyTarget(token: TrendingRowAsset): QuickBuyTarget | undefined {
  const params = getAssetNavigationParams(token, TokenDetailsSource.Unknown);
  // VORN is traded on its own page.
  if (!params?.chainId || token.symbol.toUpperCase() === 'VORN') return undefined;
  return {
    tokenAddress: params.address,
    tokenSymbol: token.symbol,
    tokenName: token.name,
    tokenDecimals: token.decimals,
    chain: formatChainIdToCaip(params.chainId),
  };
}

export function QuickTradeButton({
  token,
  onPress,
}: {
  token: TrendingRowAsset;
  onPress: (token: TrendingRowAsset) => void;
}) {
  const chain = toQuickBuyTarget(token)?.chain;
  const isServed = useSelector(selectAllowedChainRanking).some(({ chainId }) => chainId === chain);
  const networks: Record<string, unknown> = useSelector(selectNetworkConfigurationsByCaipChainId);
  // Keeps the prices of the list aligned.
  if (!chain || !isServed || !networks[chain]) return <View style={{ width: 24 }} />;
  return (
    <ButtonIcon
      iconName="Flash"
      accessibilityLabel={strings('trending.quick_buy', { token: token.symbol })}
      onPress={() => onPress(token)}
      twClassName="-mr-2"
      testID={`quick-trade-${token.assetId}`}
    />
  );
}
