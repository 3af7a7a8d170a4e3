import { PERPS_EVENT_VALUE, type PerpsMarketData } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { PerpsMarketRow } from '~/components/UI/Perps';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { PERPS } = RouteNames;

type Props = { market: PerpsMarketData; onCardPress?: () => void; sourceSection?: string };

export function PerpsRowItem({ market, onCardPress, sourceSection }: Props) {
  const openMarket = useOpenPerpsMarket();
  const latest = useRef(onCardPress);
  latest.current = onCardPress;
  // Stable, so that the row renders again only for another market.
  const open = useCallback(
    (pressed: PerpsMarketData) => {
      latest.current?.();
      openMarket(pressed, sourceSection);
    },
    [openMarket, sourceSection],
  );
  return <PerpsMarketRow market={market} onPress={open} showBadge={false} compact />;
}

/** Opens a market's screen from Explore. */
export function useOpenPerpsMarket() {
  const { navigate } = useNavigation<NavigationReference>();
  return useCallback(
    (market: PerpsMarketData, sourceSection?: string) =>
      navigate(PERPS.ROOT, {
        screen: PERPS.MARKET_DETAILS,
        params: {
          market,
          source: PERPS_EVENT_VALUE.SOURCE.EXPLORE,
          ...(sourceSection && { source_section: sourceSection }),
        },
      }),
    [navigate],
  );
}
