/*
 * Turns a position or an order into a list row, with texts from orderDisplay. A card without its
 * own onPress first looks up its market, as pressing it opens that market's screen. Privacy mode
 * is applied last, over the finished texts.
 */
import { ListItem, maskOf, SensitiveTextLength } from '@nembra/design-system';
import {
  getPerpsDisplaySymbol,
  type PerpsMarketData,
  type PerpsOrder,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { memo, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { getOrderListDisplay, getPositionListDisplay } from '../orders/orderDisplay';
import { PerpsAssetLogo } from './PerpsAssetLogo';

export type PerpsCardProps = {
  /** Pass either a position or an order. */
  position?: PerpsPosition;
  order?: PerpsOrder;
  /** Opens the market's screen by default. */
  onPress?: () => void;
  /** The screen that the user comes from, for analytics. */
  source?: string;
  testID?: string;
};

/** A position or an order in two lines. */
export const PerpsCard = memo(function PerpsCard(props: PerpsCardProps) {
  // Two components rather than a condition around the hook, so cards with their own onPress never
  // call usePerpsMarkets.
  return props.onPress ? <PerpsCardContent {...props} /> : <PerpsCardWithMarketLookup {...props} />;
});

function PerpsCardWithMarketLookup(props: PerpsCardProps) {
  const { markets } = usePerpsMarkets();
  const symbol = props.position?.symbol ?? props.order?.symbol ?? '';
  // Undefined if the list has no such market; the press then passes on just the symbol.
  const market = useMemo(() => markets.find((one) => one.symbol === symbol), [markets, symbol]);
  return <PerpsCardContent {...props} market={market} />;
}

function PerpsCardContent({
  position,
  order,
  market,
  onPress,
  source,
  testID,
}: PerpsCardProps & { market?: PerpsMarketData }) {
  const isHidden = useSelector(selectPrivacyMode);
  const { navigateToMarketDetails } = usePerpsNavigation();
  const symbol = position?.symbol ?? order?.symbol;
  // If both are passed, the position wins, here as well as for the symbol and the initial tab.
  const display = position ? getPositionListDisplay(position) : order && getOrderListDisplay(order);
  // Has to stay below the hooks, which must run in the same order on every render.
  if (!symbol || !display) return null;
  const openMarket = () =>
    navigateToMarketDetails({
      market: market ?? { symbol },
      initialTab: position ? 'position' : 'orders',
      ...(source && { source }),
    });
  const hidden = maskOf(SensitiveTextLength.Short);
  // In privacy mode an order's price stays visible, but not its size.
  const mask = (text: string) => (isHidden && position ? hidden : text);
  // In privacy mode the subvalue also loses its colour, since green or red would still tell
  // whether the position is gaining or losing.
  return (
    <ListItem
      testID={testID}
      onPress={onPress ?? openMarket}
      avatar={<PerpsAssetLogo symbol={symbol} />}
      title={display.title}
      description={isHidden ? `${hidden} ${getPerpsDisplaySymbol(symbol)}` : display.description}
      value={mask(display.valueText)}
      subvalue={mask(display.subvalueText)}
      subvalueProps={{ color: isHidden ? 'text-alternative' : display.subvalueColor }}
    />
  );
}
