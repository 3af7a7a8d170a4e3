import { BannerAlert, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { usePerpsOICap } from '../hooks/usePerpsOICap';

/** Warns that the market's open interest is at its cap, so that no position can be opened. */
export function PerpsOpenInterestCapWarning({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  const { isAtCap } = usePerpsOICap(symbol);
  if (!isAtCap) return null;
  return (
    <View style={tw('px-6 pb-3')}>
      <BannerAlert
        severity="warning"
        description={strings('perps.order.validation.market_full')}
        testID="perps-open-interest-cap-warning"
      />
    </View>
  );
}
