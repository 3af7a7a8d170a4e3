import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PredictMarketDetailsSelectorsIDs as ids } from '../testIds';

/** The rules by which the market is decided, as written by the venue. */
export function MarketDetailsAbout({ market: { description, outcomes } }: { market: PredictMarketRecord }) {
  const tw = useTailwind();
  const text = description || outcomes[0]?.description || strings('predict.market_details.no_rules');
  return (
    <View style={tw('gap-3 py-4')} testID={ids.ABOUT}>
      <Text variant={TextVariant.BodyMd} color={TextColor.TextAlternative}>
        {text.trim()}
      </Text>
    </View>
  );
}
