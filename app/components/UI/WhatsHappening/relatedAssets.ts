import type { RelatedAsset } from '@nembra/ai-digest-controller';
import { ToastSeverity, toast } from '@nembra/design-system';
import { PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { isNonEvmChainId, NATIVE_ASSETS, parseCaipAssetType } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { useStore } from 'react-redux';
import { getAssetIconUrls, K_PREFIX_ASSETS, openPerps } from '~/components/UI/Perps';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { findLinkedAsset } from '~/screens/DeepLink';
import type { RootState } from '~/store/types';
import { getAssetNavigationParams } from '~/util/assets';
import { getTokenIconUrl, getTokenImageSource } from '~/util/swaps';

const SOURCE = 'whats-happening';

type Picture = { uri: string };
export type RelatedAssetImage =
  | { kind: 'bundled'; source: Picture }
  | { kind: 'png'; uri: string }
  | { kind: 'perps'; symbol: string; primary: string; fallback: string };

/** The image of an asset, from the first source that has one. */
export function getRelatedAssetImageSource({
  symbol,
  caip19,
  hlPerpsMarket,
}: RelatedAsset): RelatedAssetImage | undefined {
  const shipped = getTokenImageSource(symbol);
  const [assetId] = caip19 ?? [];
  const [market] = hlPerpsMarket ?? [];
  if (assetId) {
    const image = findTokenImage(symbol, assetId);
    if (image) return image.uri === shipped?.uri ? { kind: 'bundled', source: image } : { kind: 'png', uri: image.uri };
  } else if (market) {
    const urls = getAssetIconUrls(market, K_PREFIX_ASSETS);
    if (urls) return { kind: 'perps', symbol: market, ...urls };
  }
  return shipped && { kind: 'bundled', source: shipped };
}

function findTokenImage(symbol: string, assetId: string): Picture | undefined {
  try {
    const { chainId } = parseCaipAssetType(assetId);
    return getTokenImageSource(symbol, getTokenIconUrl(assetId, isNonEvmChainId(chainId)));
  } catch {
    return undefined;
  }
}

/** Opens the perpetual market of an asset, if it has one. */
export function useTradeNavigation(asset: Pick<RelatedAsset, 'symbol' | 'name' | 'hlPerpsMarket'>): {
  handleTrade: () => void;
  canTrade: boolean;
} {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const symbol = asset.hlPerpsMarket?.[0];
  const name = asset.name || asset.symbol;
  const handleTrade = useCallback(() => {
    if (!symbol) return;
    const params = { market: { symbol, name }, source: PERPS_EVENT_VALUE.SOURCE.HOME_SECTION };
    openPerps(navigate, store.getState(), { screen: RouteNames.PERPS.MARKET_DETAILS, params });
  }, [navigate, store, symbol, name]);
  return { handleTrade, canTrade: symbol !== undefined };
}

/** Opens the token page of an asset. Undefined for an asset without an id. */
export function useOpenRelatedAsset({ caip19 }: RelatedAsset): (() => Promise<void>) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const [assetId] = caip19 ?? [];
  if (!assetId) return undefined;
  return async () => {
    const coin = NATIVE_ASSETS[parseCaipAssetType(assetId).chainId];
    const isCoin = coin?.assetId === assetId;
    const params = isCoin ? getAssetNavigationParams(coin, SOURCE) : await findLinkedAsset(assetId);
    if (params) navigate('AssetStackFlow', { ...params, source: SOURCE });
    else toast({ title: strings('deeplink.asset.unknown'), severity: ToastSeverity.Danger });
  };
}
