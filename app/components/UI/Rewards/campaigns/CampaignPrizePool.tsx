/*
 * Draws the prize pool of a campaign: the prize reached so far, a ruler of the prize steps and the
 * volume needed for the next one. OndoPrizePool and PredictThePitchPrizePool only turn their own
 * data into milestones and a volume, then leave the drawing to CampaignPrizePool. In both, null
 * stands for a volume that is not known yet.
 */
import { Figure, Skeleton, StationRuler, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { OndoDeposits, PitchPrizePool } from '@nembra/rewards-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RewardsErrorBanner } from '../parts/banners';
import { formatCompactUsd } from '../utils/formatUtils';
import { formatWholeUsd } from './formatWholeUsd';
import { BREAKPOINTS, computePrizePoolProgress, type PrizePoolMilestone, toPrizePoolMilestones } from './prizePool';

export const CAMPAIGN_PRIZE_POOL_TEST_IDS = {
  PRIZE: 'campaign-prize-pool-prize',
  RULER: 'campaign-prize-pool-ruler',
  ERROR: 'campaign-prize-pool-error',
} as const;
/**
 * Both names point to the same object, since both pools are drawn by the same component.
 */
export const ONDO_PRIZE_POOL_TEST_IDS = CAMPAIGN_PRIZE_POOL_TEST_IDS;
export const PREDICT_THE_PITCH_PRIZE_POOL_TEST_IDS = CAMPAIGN_PRIZE_POOL_TEST_IDS;

/**
 * The two wrappers pass these on unchanged.
 */
type LoadProps = {
  isLoading: boolean;
  hasError: boolean;
  refetch(): Promise<unknown>;
  /** Shown below the figure: who can win the prize, and until when. */
  caption?: string;
};

type CampaignPrizePoolProps = LoadProps & {
  milestones: readonly PrizePoolMilestone[];
  /** In dollars; null while unknown. */
  currentVolume: number | null;
};

/** Shows the present prize, and how much is missing for the next one. */
export function CampaignPrizePool({
  milestones,
  currentVolume,
  isLoading,
  hasError,
  refetch,
  caption,
}: CampaignPrizePoolProps) {
  const tw = useTailwind();
  const { PRIZE, RULER, ERROR } = CAMPAIGN_PRIZE_POOL_TEST_IDS;
  // Built once and placed in one of two spots: instead of the skeleton while no volume is known,
  // or below the figure, so that a failed refresh leaves the last known prize visible.
  const failure = hasError ? (
    <RewardsErrorBanner
      title={strings('rewards.prize_pool.error_title')}
      description={strings('rewards.error.no_answer')}
      confirmButtonLabel={strings('rewards.try_again')}
      onConfirm={() => void refetch()}
      testID={ERROR}
    />
  ) : null;
  // Only null counts as unknown. A volume of 0 goes on to the figure and the ruler.
  if (currentVolume === null) {
    return (
      <View style={tw('gap-2')}>
        {failure ?? (isLoading ? <Skeleton height={64} width={220} /> : null)}
        {caption ? <Text color={TextColor.TextAlternative}>{caption}</Text> : null}
      </View>
    );
  }

  const pool = computePrizePoolProgress(milestones, currentVolume, ({ threshold }) => threshold);
  const { currentPrize, nextThreshold, isMaxTier } = pool;
  // The milestones must rise by threshold for this to be the highest one reached. It is -1 when
  // the volume is below the first threshold.
  const reached = milestones.findLastIndex(({ threshold }) => threshold <= currentVolume);
  const volume = formatCompactUsd(currentVolume);
  // The ruler counts in stations: with reached at 1 and a progress of 0.5 the marker stands at
  // 1.5, halfway between the second and third prize. Below the first threshold, -1 + 0.5 would
  // give -0.5, so it is held at 0. A single milestone gets no ruler, as there is no next step to
  // show.
  return (
    <View style={tw('gap-2')}>
      <Figure amount={formatWholeUsd(currentPrize)} testID={PRIZE} />
      {caption ? <Text color={TextColor.TextAlternative}>{caption}</Text> : null}
      {milestones.length > 1 ? (
        <View style={tw('gap-3 pt-5')}>
          <StationRuler
            stations={milestones.map(({ prize }) => formatCompactUsd(prize))}
            position={isMaxTier ? milestones.length - 1 : Math.max(0, reached + pool.progress)}
            // The last prize has the longest label, which may wrap within its share of the width.
            endShare={2 / 3}
            accessibilityLabel={strings('rewards.prize_pool.ruler')}
            testID={RULER}
          />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {isMaxTier
              ? strings('rewards.prize_pool.complete', { volume })
              : strings('rewards.prize_pool.next', { volume, threshold: formatCompactUsd(nextThreshold) })}
          </Text>
        </View>
      ) : null}
      {failure}
    </View>
  );
}

/** The prize pool of the holding campaign, which grows with the deposits of all participants. */
export function OndoPrizePool({
  totalUsdDeposited,
  ...props
}: LoadProps & { totalUsdDeposited: OndoDeposits['totalUsdDeposited'] | undefined }) {
  // Undefined must become null here, because Number(undefined) is NaN and would pass the null
  // check of CampaignPrizePool.
  const deposited = totalUsdDeposited === undefined ? null : Number(totalUsdDeposited);
  return <CampaignPrizePool {...props} milestones={BREAKPOINTS} currentVolume={deposited} />;
}

type Pool = Pick<PitchPrizePool, 'totalVolumeUsd' | 'unlockedPoolUsd' | 'thresholdsUsd' | 'poolScheduleUsd'>;

/** The prize pool of the predictions campaign, whose steps come from the programme. */
export function PredictThePitchPrizePool({ prizePool, ...props }: LoadProps & { prizePool: Pool | null | undefined }) {
  // A missing pool, null or undefined, reaches CampaignPrizePool as null, which shows the skeleton
  // or the error instead of a prize.
  return (
    <CampaignPrizePool
      {...props}
      milestones={toPrizePoolMilestones(prizePool ?? null)}
      currentVolume={prizePool?.totalVolumeUsd ?? null}
    />
  );
}
