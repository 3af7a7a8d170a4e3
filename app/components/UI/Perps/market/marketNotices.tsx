import { BannerAlert, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { useNowOnScreenFocus } from '../markets/useMarketList';
import { followsMarketHours, isStockExchangeOpen } from '../tooltips/marketHours';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';

/** Warns that the market price is far from the mark price, at which positions are valued. */
export function PerpsPriceDeviationWarning({ testID = 'perps-price-deviation-warning' }: { testID?: string }) {
  return (
    <BannerAlert severity="neutral" description={strings('perps.price_deviation_warning.message')} testID={testID} />
  );
}
PerpsPriceDeviationWarning.displayName = 'PerpsPriceDeviationWarning';

/** Warns that a stock's own exchange is closed, so that the price may jump when it opens. */
export function PerpsMarketHoursBanner({ market }: { market: ShownMarket }) {
  const tw = useTailwind();
  const now = useNowOnScreenFocus();
  if (!followsMarketHours(market) || isStockExchangeOpen(now)) return null;
  return (
    <View style={tw('px-6 pb-3')}>
      <BannerAlert
        severity="neutral"
        description={strings('perps.market_hours.banner')}
        endAccessory={<PerpsInfoButton contentKey="after_hours_trading" />}
        testID="perps-market-hours-banner"
      />
    </View>
  );
}
