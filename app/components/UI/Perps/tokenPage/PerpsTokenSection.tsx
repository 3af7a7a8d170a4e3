/*
 * Shows a card on a token's page when the token can be matched to a perpetual market. The feature
 * flag, the user's setting and the token's genuineness are checked first, and only then is the
 * inner component mounted that uses markets and live positions. It finds the market by symbol and
 * picks the card: the open position if there is one, otherwise a promotion. Both cards share one
 * press handler, which opens the market's details.
 */
import { ListItem } from '@nembra/design-system';
import type { PerpsMarketData } from '@nembra/perps-controller';
import { formatChainIdToCaip, NATIVE_ASSETS } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { useSelector, useStore } from 'react-redux';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { openPerps } from '../frame/openPerps';
import { usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsCard } from '../parts/PerpsCard';

/** On a token's page: the user's position in its perpetual market, or a link to that market. */
export function PerpsTokenSection({ token, security }: TokenPage) {
  const isOffered = useSelector(selectPerpsEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // Anyone can name a token or a custom network's coin "BTC", so only well-known coins and verified tokens are matched
  // to a market.
  const knownCoin = token.isNative ? NATIVE_ASSETS[formatChainIdToCaip(token.chainId)]?.symbol : undefined;
  const isGenuine = knownCoin === token.symbol || security.securityData?.resultType === 'Verified';
  // The hooks for markets and positions live in the child, so they do not run while a check fails.
  // The test of the symbol also stops a token that has none: its undefined symbol would equal an
  // undefined `knownCoin` and count as genuine.
  return isOffered && mayAsk && isGenuine && token.symbol ? <MarketOfToken symbol={token.symbol} /> : null;
}

function MarketOfToken({ symbol }: { symbol: string }) {
  const { markets } = usePerpsMarkets();
  const { positions } = usePerpsLivePositions({ throttleMs: 1_000 });
  const market = useMemo(() => markets.find((one) => !one.isHip3 && one.symbol === symbol), [markets, symbol]);
  // Called before the early return because hooks must run in the same order on each render, which
  // is why it accepts an undefined market.
  const open = useOpenMarket(market);
  if (!market) return null;
  const position = positions.find((one) => one.symbol === symbol);
  return position ? (
    <PerpsCard position={position} onPress={open} testID="token-perps-position" />
  ) : (
    <PerpsDiscoveryPromo market={market} onPress={open} />
  );
}

function useOpenMarket(market: PerpsMarketData | undefined) {
  const { navigate } = useNavigation<NavigationReference>();
  // The state is read with `getState` when the user presses, so this hook does not subscribe to
  // the store and causes no renders.
  const store = useStore<RootState>();
  return () => {
    if (!market) return;
    const params = { market, source: 'asset_detail_screen' };
    openPerps(navigate, store.getState(), { screen: RouteNames.PERPS.MARKET_DETAILS, params });
  };
}

/** A link to the token's perpetual market. */
export function PerpsDiscoveryPromo({ market, onPress }: { market: PerpsMarketData; onPress: () => void }) {
  return (
    <ListItem
      avatar={<PerpsAssetLogo symbol={market.symbol} />}
      title={strings('perps.discovery.title', { market: market.symbol })}
      description={strings('perps.discovery.text', { leverage: market.maxLeverage })}
      onPress={onPress}
      testID="token-perps-discovery"
    />
  );
}
