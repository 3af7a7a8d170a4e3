import { Button, Text, TextColor, TextVariant } from '@nembra/design-system';
import { CURRENCY_SYMBOLS } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { BALANCE_EMPTY_STATE_TEST_ID } from '../testIds';
import { FirstCoin } from './FirstCoin';

/** Stands on the home of an account that holds nothing. */
export function BalanceEmptyState({ onAddFunds }: { onAddFunds: () => void }) {
  const currency = useSelector(selectCurrentCurrency);
  return (
    <View testID={BALANCE_EMPTY_STATE_TEST_ID}>
      <FirstCoin symbol={CURRENCY_SYMBOLS[currency] ?? currency.toUpperCase()} />
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="pt-12">
        {strings('homepage.empty.title')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="pb-6 pt-2">
        {strings('homepage.empty.description')}
      </Text>
      <Button size="lg" isFullWidth onPress={onAddFunds}>
        {strings('homepage.empty.add_funds')}
      </Button>
    </View>
  );
}
