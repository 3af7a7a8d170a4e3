import { Text, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { VornPage } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { ExchangePanel } from './ExchangePanel';
import { VornTradeSelectorsIDs } from './testIds';

/** Buys VORN. */
export function VornSwapPage() {
  const tw = useTailwind();
  return (
    <VornPage testID={VornTradeSelectorsIDs.SCREEN}>
      {(context) => (
        <View style={tw('gap-6')}>
          <Text variant={TextVariant.DisplayMd} accessibilityRole="header">
            {strings('vorn_trade.title')}
          </Text>
          <ExchangePanel {...context} />
        </View>
      )}
    </VornPage>
  );
}
