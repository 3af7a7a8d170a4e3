import { ListItem, SectionHeader, Tag, TagSeverity, TextButton } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { getCampaignStatus } from '../campaignKinds';
import { useCampaignResource } from '../useCampaignResource';
import { useMoneyAccountSweepstakesSeries } from '../useCampaigns';
import { formatWeekTitle } from './placeholders';

export const MONEY_ACCOUNT_SWEEPSTAKES_DRAW_SCHEDULE_TEST_IDS = {
  CONTAINER: 'money-account-sweepstakes-draw-schedule-container',
  WEEK_ROW: 'money-account-sweepstakes-draw-schedule-week-row',
  WINNER_BUTTON: 'money-account-sweepstakes-draw-schedule-winner-button',
} as const;
const ids = MONEY_ACCOUNT_SWEEPSTAKES_DRAW_SCHEDULE_TEST_IDS;

/** The limit, because each ended week makes a request for its draw. */
const MOST_ENDED = 5;

/** Shows when the winners of each week are drawn, and who they were. */
export function MoneyAccountSweepstakesDrawScheduleSection({ campaign }: { campaign: Campaign }) {
  const series = useMoneyAccountSweepstakesSeries();
  const weeks = series.find(({ id }) => id === campaign.details.series?.id)?.weeks ?? [campaign];
  const firstOpen = weeks.findIndex((week) => getCampaignStatus(week) !== 'complete');
  const from = Math.max(0, (firstOpen < 0 ? weeks.length : firstOpen) - MOST_ENDED);
  return (
    <View testID={ids.CONTAINER}>
      <SectionHeader title={strings('rewards.sweepstakes_campaign.schedule')} />
      {weeks.slice(from).map((week) => (
        <WeekRow key={week.id} week={week} />
      ))}
    </View>
  );
}

function WeekRow({ week }: { week: Campaign }) {
  const { series, localizedText } = week.details;
  const status = getCampaignStatus(week);
  const template = localizedText?.weekTitle ?? strings('rewards.sweepstakes_campaign.week');
  const date = series && formatDrawDate(series.drawDate);
  return (
    <ListItem
      title={series ? formatWeekTitle(template, series.week) : week.name}
      titleEndAccessory={
        status === 'active' ? (
          <Tag severity={TagSeverity.Info}>{strings('rewards.sweepstakes_campaign.this_week')}</Tag>
        ) : null
      }
      description={date && strings('rewards.sweepstakes_campaign.draw_on', { date })}
      endAccessory={status === 'complete' ? <WinnerButton campaignId={week.id} /> : undefined}
      testID={ids.WEEK_ROW}
    />
  );
}

/** Shown once the draw can be verified. */
function WinnerButton({ campaignId }: { campaignId: string }) {
  const navigation = useNavigation();
  const { data: proof } = useCampaignResource('moneyAccountSweepstakesDrawProofs', campaignId);
  const open = () => navigateToRewardsRoute(navigation, RouteNames.REWARDS_CAMPAIGN_DRAW_VIEW, { campaignId });
  return proof ? (
    <TextButton onPress={open} testID={ids.WINNER_BUTTON}>
      {strings('rewards.sweepstakes_campaign.winners')}
    </TextButton>
  ) : null;
}

/** In UTC, which the programme uses. */
const formatDrawDate = (date: string) =>
  getIntlDateTimeFormatter(locale, { month: 'long', day: 'numeric', timeZone: 'UTC' }).format(new Date(date));
