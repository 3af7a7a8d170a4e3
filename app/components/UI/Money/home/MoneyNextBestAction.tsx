import { Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { useStartDeposit } from '../deposit/useStartDeposit';
import { MoneyNextBestActionParallax, PARALLAX_ARTBOARD_FUND } from './MoneyNextBestActionParallax';

/** Shown for an empty account: reminds the user what it is for. */
export function MoneyNextBestAction() {
  const tw = useTailwind();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const startDeposit = useStartDeposit();
  const fund = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.ADD_MONEY,
      component_name: COMPONENT_NAMES.MONEY_NEXT_BEST_ACTION,
      label_key: 'money.next_action.fund_button',
      redirect_target: SCREEN_NAMES.MONEY_DEPOSIT,
    });
    void startDeposit();
  };
  return (
    <View style={tw('gap-4 overflow-hidden rounded-2xl bg-section p-5')}>
      <MoneyNextBestActionParallax artboard={PARALLAX_ARTBOARD_FUND} />
      <View style={tw('gap-1')}>
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
          {strings('money.next_action.fund_title')}
        </Text>
        <Text color={TextColor.TextAlternative}>{strings('money.next_action.fund_text')}</Text>
      </View>
      <Button isFullWidth onPress={fund}>
        {strings('money.next_action.fund_button')}
      </Button>
    </View>
  );
}
