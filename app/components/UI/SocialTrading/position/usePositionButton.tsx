import { Button, ButtonSize } from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import type { Position } from '@nembra/social-controllers';
import { resolveQuickBuyOriginalEntryPointFromPositionSource } from '~/components/UI/QuickBuy';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { buildFollowTradingTokenContext, useSocialLeaderboardAnalytics } from '../frame/analytics';
import { TraderPositionViewSelectorsIDs as ids } from '../testIds';
import { useBuyToken } from '../trade/useBuyToken';
import { useOpenMarket } from '../trade/useOpenMarket';
import { useTradable } from '../trade/useTradable';
import { getSupportedXyzPerpMarketSymbol, isPerpPosition } from '../utils/positions';
import { positionToQuickBuyTarget } from '../utils/quickBuyTarget';

const SOURCE = 'trader_position';

/** The button that trades the same token or market. Undefined if the wallet cannot trade it. */
export function usePositionButton(position: Position | undefined, source: string | undefined) {
  const { isChainServed, findMarket } = useTradable();
  const { track } = useSocialLeaderboardAnalytics();
  const buy = useBuyToken(SwapBridgeNavigationLocation.FollowTradingTokenScreen);
  const openMarket = useOpenMarket(SOURCE);
  if (!position) return null;
  const press = (work: () => void) => () => {
    void playImpact(ImpactMoment.PrimaryCTA);
    track(KestlyticsEvents.SOCIAL_FOLLOW_TRADING_TOKEN_CTA_CLICKED, buildFollowTradingTokenContext(position, source));
    work();
  };

  if (isPerpPosition(position)) {
    const market = findMarket(getSupportedXyzPerpMarketSymbol(position.tokenSymbol).targetSymbol);
    return market ? (
      <Button size={ButtonSize.Lg} isFullWidth onPress={press(() => openMarket(market))} testID={ids.TRADE_BUTTON}>
        {strings('social_leaderboard.trader_position.trade', { symbol: getPerpsDisplaySymbol(market.symbol) })}
      </Button>
    ) : null;
  }
  const target = positionToQuickBuyTarget(position);
  if (!target || !isChainServed(target.chain)) return null;
  const context = {
    // Purchases are counted by the place from which the user came to the position.
    source: source ?? SOURCE,
    originalEntryPoint: resolveQuickBuyOriginalEntryPointFromPositionSource(source),
    marketCap: position.marketCap ?? undefined,
  };
  return (
    <Button size={ButtonSize.Lg} isFullWidth onPress={press(() => void buy(target, context))} testID={ids.BUY_BUTTON}>
      {strings('social_leaderboard.trader_position.buy', { symbol: position.tokenSymbol })}
    </Button>
  );
}
