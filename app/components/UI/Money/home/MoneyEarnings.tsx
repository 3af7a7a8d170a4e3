import { Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings, type TextKey } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { moneyFormatUsd } from '~/util/money';
import {
  COMPONENT_NAMES,
  MONEY_TOOLTIP_NAMES,
  MONEY_TOOLTIP_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { openMoneySheet } from '../navigation';
import { useMoneyEarnings } from '../queries/useMoneyEarnings';
import { MoneyEarningsTestIds as ids } from '../testIds';
import { DottedInfoLabel } from './DottedInfoLabel';
import { MoneySectionHeader } from './MoneySectionHeader';
import { ValueText } from './ValueText';

const FIGURES = {
  month: {
    label: 'money.earnings.last_30_days',
    about: 'money.earnings.about_month',
    tooltip: MONEY_TOOLTIP_NAMES.MONTHLY_EARNINGS,
    testIds: [ids.LAST_30_DAYS, ids.MONTHLY_LABEL, ids.LAST_30_DAYS_VALUE, ids.LAST_30_DAYS_SKELETON],
  },
  lifetime: {
    label: 'money.earnings.since_inception',
    about: 'money.earnings.about_lifetime',
    tooltip: MONEY_TOOLTIP_NAMES.LIFETIME_EARNINGS,
    testIds: [ids.SINCE_INCEPTION, ids.LIFETIME_LABEL, ids.SINCE_INCEPTION_VALUE, ids.SINCE_INCEPTION_SKELETON],
  },
} as const satisfies Record<string, { label: TextKey; about: TextKey; tooltip: string; testIds: readonly string[] }>;

/** What the money account has earned so far. */
export function MoneyEarnings() {
  const tw = useTailwind();
  return (
    <View testID={ids.CONTAINER}>
      <MoneySectionHeader title={strings('money.earnings.title')} />
      <View style={tw('flex-row flex-wrap gap-y-4')}>
        <Earned window="month" />
        <Earned window="lifetime" />
      </View>
    </View>
  );
}

const writeEarned = (earned: BigNumber) => `${earned.isGreaterThanOrEqualTo(0.01) ? '+' : ''}${moneyFormatUsd(earned)}`;

function Earned({ window }: { window: keyof typeof FIGURES }) {
  const tw = useTailwind();
  const privacyMode = useSelector(selectPrivacyMode);
  const { earned, isLoading } = useMoneyEarnings(window);
  const { trackTooltipClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const { label, about, tooltip, testIds } = FIGURES[window];
  const [blockId, labelId, valueId, skeletonId] = testIds;
  const explain = () => {
    trackTooltipClicked({
      tooltip_name: tooltip,
      tooltip_type: MONEY_TOOLTIP_TYPES.INFO,
      component_name: COMPONENT_NAMES.MONEY_EARNINGS,
    });
    openMoneySheet(RouteNames.MONEY.MODALS.EARNINGS_INFO_SHEET, { about: window });
  };
  return (
    <View style={tw('min-w-1/2 max-w-full gap-0.5 pr-4')} testID={blockId}>
      <DottedInfoLabel onPress={explain} accessibilityLabel={strings(about)} testID={labelId}>
        {strings(label)}
      </DottedInfoLabel>
      {earned ? (
        <ValueText privacyMode={privacyMode} testID={valueId}>
          {writeEarned(earned)}
        </ValueText>
      ) : isLoading ? (
        <Skeleton height={24} width={72} testID={skeletonId} />
      ) : (
        <Text color={TextColor.TextAlternative}>{strings('money.earnings.unavailable')}</Text>
      )}
    </View>
  );
}
