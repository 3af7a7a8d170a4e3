/*
 * Renders two rows for a tooltip: the regular trading hours as a fixed text, and whether the
 * exchange is open at the moment of rendering.
 */
import { correctedNow } from '@nembra/controller-host';
import { KeyValueRow, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { isStockExchangeOpen } from './marketHours';

/** The opening hours of stock exchanges, and whether they are open now. */
export function MarketHoursContent({ testID }: { testID: string }) {
  const tw = useTailwind();
  // The check includes 9:30 and excludes 16:00 in New York, and reports weekends and holidays as
  // closed.
  const status = isStockExchangeOpen(correctedNow()) ? 'perps.market_hours.open' : 'perps.market_hours.closed';
  return (
    <View style={tw('pt-2')} testID={testID}>
      <KeyValueRow keyLabel={strings('perps.market_hours.regular')} value={strings('perps.market_hours.times')} />
      <KeyValueRow keyLabel={strings('perps.market_hours.now')} value={strings(status)} />
    </View>
  );
}
