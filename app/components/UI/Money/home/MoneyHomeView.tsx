import { BannerAlert, Screen, useTailwind } from '@nembra/design-system';
import { useFocusEffect } from '@react-navigation/native';
import { type ReactNode, useCallback } from 'react';
import { RefreshControl, View } from 'react-native';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { EngineHolder } from '~/core/Engine/holder';
import { refetchMoneyAccount, refreshMoneyAccountBalance } from '~/core/MoneyAccount';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { AppLogger } from '~/util/logger';
import { MoneyActivityList } from '../activity/MoneyActivityList';
import { FLAT_BANNER_ALERT_STYLE } from '../card/flatBanner';
import { MoneyNembraCard } from '../card/MoneyNembraCard';
import { useMoneyNembraCardMode } from '../card/useMoneyNembraCardMode';
import { useMoneyBalance } from '../queries/useMoneyBalance';
import { useMoneyEarnings } from '../queries/useMoneyEarnings';
import { MoneyHomeViewTestIds as ids } from '../testIds';
import { MoneyActionButtonRow } from './MoneyActionButtonRow';
import { MoneyBalanceSummary } from './MoneyBalanceSummary';
import { MoneyCondensedInfoCards } from './MoneyCondensedInfoCards';
import { MoneyEarnings } from './MoneyEarnings';
import { MoneyHeader } from './MoneyHeader';
import { MoneyHowItWorks } from './MoneyHowItWorks';
import { MoneyPotentialEarnings } from './MoneyPotentialEarnings';
import { MoneyWhatYouGet } from './MoneyWhatYouGet';
import { NextStep } from './NextStep';

/** Home screen of the money account: its balance, earnings, card and activity. */
export function MoneyHomeView() {
  const tw = useTailwind();
  const money = useMoneyBalance();
  const { primaryMoneyAccount } = useMoneyAccountInfo();
  const cardMode = useMoneyNembraCardMode();
  const isFunded = money.balance?.isGreaterThan(0) === true;
  const hasEarned = useMoneyEarnings('lifetime').earned?.isGreaterThan(0);

  useFocusEffect(
    useCallback(() => {
      refreshMoneyAccountBalance();
      // The card's own screens may have changed whether it pays from this account.
      EngineHolder.context.CardController.fetchCardHomeData().catch((error: unknown) =>
        AppLogger.log('The card could not be read for the money home', error),
      );
    }, []),
  );
  const { isRefreshing, refresh } = useRefresh(refetchMoneyAccount);

  return (
    <Screen
      testID={ids.CONTAINER}
      scrollTestID={ids.SCROLL_VIEW}
      header={<MoneyHeader />}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
    >
      <MoneyBalanceSummary {...money} hasAccount={primaryMoneyAccount !== undefined} />
      {money.hasFailed || money.isUnavailable || money.isOld ? (
        <BannerAlert
          severity="warning"
          style={FLAT_BANNER_ALERT_STYLE}
          twClassName="mb-6"
          title={strings('money.balance_unavailable_title')}
          description={strings(money.isOld ? 'money.balance_old_text' : 'money.balance_unavailable_text')}
          actionButtonLabel={strings('money.try_again')}
          actionButtonOnPress={() => void refresh()}
          testID={ids.BALANCE_UNAVAILABLE_BANNER}
        />
      ) : null}
      <MoneyActionButtonRow />
      <View style={tw('gap-8 pt-8')}>
        <Section label="next step">
          <NextStep isFunded={isFunded} isKnown={money.balance !== undefined} cardMode={cardMode} />
        </Section>
        {isFunded || hasEarned ? (
          <Section label="earnings">
            <MoneyEarnings />
          </Section>
        ) : null}
        {cardMode ? (
          <Section label="card">
            <MoneyNembraCard mode={cardMode} />
          </Section>
        ) : null}
        <Section label="activity">
          <MoneyActivityList />
        </Section>
        <Section label="potential earnings">
          <MoneyPotentialEarnings />
        </Section>
        <Section label="how it works">
          <MoneyHowItWorks />
        </Section>
        {isFunded ? null : (
          <Section label="what you get">
            <MoneyWhatYouGet />
          </Section>
        )}
        <Section label="info cards">
          <MoneyCondensedInfoCards />
        </Section>
      </View>
    </Screen>
  );
}

/** An error boundary, so that a section that fails leaves the others visible. */
const Section = ({ label, children }: { label: string; children: ReactNode }) => (
  <SectionErrorBoundary label={`Money ${label}`}>{children}</SectionErrorBoundary>
);
