import { SensitiveText, SensitiveTextLength, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { openMoneySheet } from '../navigation';
import { useProjection } from '../onboarding/useProjection';
import { MoneyPotentialEarningsTestIds as ids } from '../testIds';
import { MoneySectionHeader } from './MoneySectionHeader';
import { ValueText } from './ValueText';

/**
 * What the wallet's tokens could earn in the money account. Hidden without such tokens, or while the rate is unknown.
 */
export function MoneyPotentialEarnings() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const isHidden = useSelector(selectPrivacyMode);
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const { assets, total, projected, write } = useProjection();
  if (assets.length === 0 || projected === undefined) return null;
  const gain = `+${write(projected)}`;
  const viewAll = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.VIEW_ALL,
      component_name: COMPONENT_NAMES.MONEY_POTENTIAL_EARNINGS,
      label_key: 'money.potential_earnings.view_all',
      redirect_target: SCREEN_NAMES.MONEY_POTENTIAL_EARNINGS,
    });
    navigate(RouteNames.MONEY.POTENTIAL_EARNINGS);
  };
  return (
    <View testID={ids.CONTAINER}>
      <MoneySectionHeader
        title={strings('money.potential_earnings.title')}
        info={{
          label: strings('money.potential_earnings.about'),
          onPress: () => openMoneySheet(RouteNames.MONEY.MODALS.EARNINGS_INFO_SHEET, { about: 'estimate' }),
          testID: ids.INFO_BUTTON,
        }}
        endAccessory={
          <TextButton
            onPress={viewAll}
            accessibilityLabel={strings('money.potential_earnings.view_all_label')}
            testID={ids.VIEW_ALL_BUTTON}
          >
            {strings('money.potential_earnings.view_all')}
          </TextButton>
        }
      />
      <Text color={TextColor.TextAlternative} testID={ids.TEXT}>
        {strings('money.potential_earnings.text')}
      </Text>
      <View style={tw('flex-row flex-wrap gap-y-4 pt-3')}>
        <View style={tw('min-w-1/2 pr-4')}>
          <Text color={TextColor.TextAlternative}>{strings('money.potential_earnings.total')}</Text>
          <SensitiveText isHidden={isHidden} length={SensitiveTextLength.Medium} fontWeight="medium" testID={ids.TOTAL}>
            {write(total)}
          </SensitiveText>
        </View>
        <View style={tw('min-w-1/2 pr-4')}>
          <Text color={TextColor.TextAlternative}>{strings('money.potential_earnings.projected')}</Text>
          <ValueText privacyMode={isHidden} testID={ids.PROJECTED}>
            {gain}
          </ValueText>
        </View>
      </View>
    </View>
  );
}
