import { Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { CURRENCY_SYMBOLS } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { BALANCE_EMPTY_STATE_TEST_ID } from '../testIds';
import { FirstCoin } from './FirstCoin';

/** Shown on the home of an empty account. */
export function BalanceEmptyState({ onBuy, onReceive }: { onBuy?: () => void; onReceive: () => void }) {
  const tw = useTailwind();
  const currency = useSelector(selectCurrentCurrency);
  return (
    <View testID={BALANCE_EMPTY_STATE_TEST_ID}>
      <FirstCoin symbol={CURRENCY_SYMBOLS[currency] ?? currency.toUpperCase()} textsBelow={108} restBelow={136} />
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="pt-8">
        {strings('homepage.empty.title')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="pb-6 pt-2">
        {strings('homepage.empty.description')}
      </Text>
      <View style={tw('gap-3')}>
        <Button size="lg" isFullWidth onPress={onBuy ?? onReceive}>
          {strings('homepage.empty.add_funds')}
        </Button>
        {onBuy ? (
          <Button size="lg" isFullWidth variant="secondary" onPress={onReceive}>
            {strings('homepage.actions.receive')}
          </Button>
        ) : null}
      </View>
    </View>
  );
}
