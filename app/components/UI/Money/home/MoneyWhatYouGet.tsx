import { TextButton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  MONEY_URLS,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { CheckBullet } from '../card/CheckBullet';
import { openInAppBrowser } from '../openInAppBrowser';
import { MoneyWhatYouGetTestIds as ids } from '../testIds';
import { MoneySectionHeader } from './MoneySectionHeader';

const REASONS = ['money.what_you_get.earn', 'money.what_you_get.spend', 'money.what_you_get.cashback'] as const;

export function MoneyWhatYouGet() {
  const tw = useTailwind();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const learnMore = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.LEARN_MORE,
      component_name: COMPONENT_NAMES.MONEY_WHAT_YOU_GET,
      label_key: 'money.what_you_get.learn_more',
      redirect_target: MONEY_URLS.MONEY_LANDING,
    });
    openInAppBrowser(MONEY_URLS.MONEY_LANDING);
  };
  return (
    <View testID={ids.CONTAINER}>
      <MoneySectionHeader title={strings('money.what_you_get.title')} />
      <View style={tw('gap-2 pb-2')}>
        {REASONS.map((reason) => (
          <CheckBullet key={reason} text={strings(reason)} />
        ))}
      </View>
      <TextButton onPress={learnMore} twClassName="min-h-11 self-start" testID={ids.LEARN_MORE_BUTTON}>
        {strings('money.what_you_get.learn_more')}
      </TextButton>
    </View>
  );
}
