import { Text, TextButton, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { MoneySectionHeader } from '../home/MoneySectionHeader';
import { MoneyActivityListTestIds as ids } from '../testIds';
import { MoneyActivityLoading } from './MoneyActivityLoading';
import { MoneyActivityRow } from './MoneyActivityRow';
import { useMoneyActivityItems } from './useMoneyActivityItems';

export const MAX_PREVIEW_ITEMS = 5;

/** The latest activity, on the home screen of the money account. */
export function MoneyActivityList() {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const { buckets, findCardTransaction, isLoading, hasFailed, retry } = useMoneyActivityItems();
  const shown = buckets.all.slice(0, MAX_PREVIEW_ITEMS);
  const viewAll = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.VIEW_ALL,
      component_name: COMPONENT_NAMES.MONEY_ACTIVITY_LIST,
      label_key: 'money.activity.view_all',
      redirect_target: SCREEN_NAMES.MONEY_ACTIVITY,
    });
    navigate(RouteNames.MONEY.ACTIVITY);
  };
  return (
    <View testID={ids.CONTAINER}>
      <MoneySectionHeader
        title={strings('money.activity.title')}
        endAccessory={
          shown.length > 0 ? (
            <TextButton
              onPress={viewAll}
              accessibilityLabel={strings('money.activity.view_all_label')}
              testID={ids.VIEW_ALL_BUTTON}
            >
              {strings('money.activity.view_all')}
            </TextButton>
          ) : undefined
        }
      />
      {shown.map((entry) => (
        <MoneyActivityRow
          key={`${entry.kind}-${entry.id}`}
          entry={entry}
          enrichment={entry.kind === 'accountsApi' ? findCardTransaction(entry.tx.hash) : undefined}
          screenName={SCREEN_NAMES.MONEY_HOME}
        />
      ))}
      {shown.length > 0 ? null : isLoading ? (
        <MoneyActivityLoading />
      ) : hasFailed ? (
        <>
          <Text color={TextColor.TextAlternative}>{strings('money.activity.failed')}</Text>
          <TextButton onPress={() => void retry()} twClassName="min-h-11 self-start">
            {strings('money.try_again')}
          </TextButton>
        </>
      ) : (
        <Text color={TextColor.TextAlternative}>{strings('money.activity.empty')}</Text>
      )}
    </View>
  );
}
