/*
 * Builds the details page of the money account sweepstakes: the prize pool, the member's entries
 * and the draw schedule. The body first runs the account binding hook, then loads the prize pool;
 * OwnEntries loads the member's statistics separately and is mounted only for a participant.
 * Labels for entries and the threshold may come with the campaign, in which case placeholders in
 * them are filled with formatted numbers. The balance and the yield are masked, but the entry
 * count and the threshold are not.
 */
import { SectionDivider, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { formatPoints, formatUsd } from '../../utils/formatUtils';
import { PredictThePitchPrizePool } from '../CampaignPrizePool';
import { describeCampaignTime } from '../describeCampaignTime';
import { formatWholeUsd } from '../formatWholeUsd';
import { StatCell, StatRow } from '../StatCell';
import { MoneyAccountSweepstakesDrawScheduleSection } from '../sweepstakes/DrawSchedule';
import { AMOUNT_PLACEHOLDER, ENTRIES_COUNT_PLACEHOLDER, fillPlaceholder } from '../sweepstakes/placeholders';
import { useMoneyAccountBinding } from '../sweepstakes/useMoneyAccountBinding';
import { useCampaignResource } from '../useCampaignResource';
import { type CampaignContentProps, CampaignDetails } from './CampaignDetails';

/** The weekly draw among users with a balance in their money account. */
export const SweepstakesDetailsView = () => (
  <CampaignDetails pageType="money_account_sweepstakes_campaign_details" Content={Content} />
);

function Content({ campaign, isParticipant }: CampaignContentProps) {
  // Hooks must run on every render, so this call cannot sit behind a check of isParticipant; the
  // flag is passed in instead.
  useMoneyAccountBinding(campaign, isParticipant);
  const { data: prizePool, ...pool } = useCampaignResource('moneyAccountSweepstakesPrizePools', campaign.id);
  // The prize text needs the number of winners and both prize bounds, so it is built only once the
  // pool is there. The campaign time does not depend on the pool.
  const winners = prizePool
    ? strings('rewards.sweepstakes_campaign.prizes', {
        count: prizePool.numberOfWinners,
        least: formatWholeUsd(prizePool.minPrizeUsd),
        most: formatWholeUsd(prizePool.maxPrizeUsd),
      })
    : '';
  return (
    <>
      <PredictThePitchPrizePool
        prizePool={prizePool}
        {...pool}
        caption={`${winners} ${describeCampaignTime(campaign)}`.trim()}
      />
      {isParticipant ? <OwnEntries campaign={campaign} /> : null}
      <SectionDivider />
      <MoneyAccountSweepstakesDrawScheduleSection campaign={campaign} />
    </>
  );
}

function OwnEntries({ campaign }: { campaign: Campaign }) {
  const tw = useTailwind();
  const mask = useMask();
  const { data, isLoading } = useCampaignResource('moneyAccountSweepstakesStats', campaign.id);
  // The campaign may have no localized text, and then both labels are undefined: the entries cell
  // shows the bare number, and the threshold line uses the app's own translation.
  const { entriesLabel, thresholdLabel } = campaign.details.localizedText ?? {};
  // Unlike the two amounts, which show a dash without data, the entry count falls back to a
  // formatted 0.
  const entries = formatPoints(data?.entryCount ?? 0);
  // Only the status of today counts here. This is also false without data, but the line that
  // depends on it is rendered only when data exists.
  const isQualified = data?.todayStatus === 'qualified';
  return (
    <View style={tw('gap-3')}>
      <StatRow>
        <StatCell
          label={strings('rewards.sweepstakes_campaign.entries')}
          value={data && entriesLabel ? fillPlaceholder(entriesLabel, ENTRIES_COUNT_PLACEHOLDER, entries) : entries}
          isLoading={isLoading}
          testID={ids.CAMPAIGN_ENTRIES}
        />
        <StatCell
          label={strings('rewards.sweepstakes_campaign.balance')}
          value={data ? mask(formatUsd(data.currentBalanceUsd)) : '—'}
          isLoading={isLoading}
        />
        <StatCell
          label={strings('rewards.sweepstakes_campaign.earned')}
          value={data ? mask(formatUsd(data.yieldEarnedUsd)) : '—'}
          isLoading={isLoading}
        />
      </StatRow>
      {data ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {isQualified
            ? strings('rewards.sweepstakes_campaign.qualified_today')
            : fillPlaceholder(
                thresholdLabel ?? strings('rewards.sweepstakes_campaign.threshold'),
                AMOUNT_PLACEHOLDER,
                formatWholeUsd(data.qualifyingThresholdUsd),
              )}
        </Text>
      ) : null}
    </View>
  );
}
