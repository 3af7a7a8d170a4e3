/*
 * Draws the season block from the rewards slice of the store, with hasNoSeason and refetch
 * supplied by the parent. A null balance ends the render early with the no-season text, the error
 * banner or a placeholder. Once there is a balance, the points, the end date and the tier ruler
 * are drawn, and an error goes beneath them, so figures that are already known stay readable when
 * a refresh fails.
 */
import {
  Figure,
  FontWeight,
  ProgressRuler,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { RewardsErrorBanner } from '../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { formatPoints } from '../utils/formatUtils';

type SeasonStatusProps = { hasNoSeason: boolean; refetch(): Promise<void> };

/** Shows the member's points, the distance to the next tier, and when the season ends. */
export function SeasonStatus({ hasNoSeason, refetch }: SeasonStatusProps) {
  const tw = useTailwind();
  const { seasonStatusError, seasonName, seasonEndDate, balanceTotal, currentTier, nextTier, nextTierPointsNeeded } =
    useSelector(({ rewards }: RootState) => rewards);

  // Built before the branches because two of them use it: alone when there is no balance, and
  // below the figures when there is one.
  const failure = seasonStatusError ? (
    <RewardsErrorBanner
      title={strings('rewards.season.error_title')}
      description={seasonStatusError}
      confirmButtonLabel={strings('rewards.try_again')}
      onConfirm={() => void refetch()}
      testID="rewards-season-error"
    />
  ) : null;
  // The test is for null and not for a falsy value, so a member with 0 points still gets the full
  // block.
  if (balanceTotal === null) {
    // This is tested before the failure, so without a season the member reads the no-season text
    // even if an error is stored.
    if (hasNoSeason) {
      return (
        <View style={tw('gap-2')}>
          <Text variant={TextVariant.HeadingLg}>{strings('rewards.season.none_title')}</Text>
          <Text color={TextColor.TextAlternative}>{strings('rewards.season.none_description')}</Text>
        </View>
      );
    }
    return failure ?? <Skeleton height={64} width={220} />;
  }

  // Progress is measured inside the current tier, not from zero. With tiers at 100 and 300 points
  // and a balance of 150, reached is 50, span is 200 and the ruler stands at 0.25. A member
  // without a tier is measured from 0.
  const reached = balanceTotal - (currentTier?.pointsNeeded ?? 0);
  // Without a next tier this is zero or negative for tiers that need zero or more points. The
  // ruler therefore divides only when there is a next tier and the span is positive, and is
  // otherwise drawn full.
  const span = (nextTier?.pointsNeeded ?? 0) - (currentTier?.pointsNeeded ?? 0);
  const toNext = nextTier && strings('rewards.season.to_next', { points: formatPoints(nextTierPointsNeeded ?? 0) });
  return (
    <View style={tw('gap-2')}>
      <Figure amount={formatPoints(balanceTotal)} unit={strings('rewards.season.points')} testID={ids.POINTS} />
      {seasonName && seasonEndDate ? (
        <Text color={TextColor.TextAlternative}>
          {strings('rewards.season.ends', {
            season: seasonName,
            date: getIntlDateTimeFormatter(locale, { month: 'long', day: 'numeric' }).format(seasonEndDate),
          })}
        </Text>
      ) : null}
      <View style={tw('gap-2 pt-5')}>
        <ProgressRuler
          progress={nextTier && span > 0 ? reached / span : 1}
          fields={3}
          ticksPerField={20}
          accessibilityLabel={strings('rewards.season.ruler')}
          accessibilityValueText={nextTier ? `${toNext} ${nextTier.name}` : currentTier?.name}
        />
        <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {currentTier?.name}
          </Text>
          {nextTier ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {toNext}{' '}
              <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
                {nextTier.name}
              </Text>
            </Text>
          ) : (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('rewards.season.highest')}
            </Text>
          )}
        </View>
      </View>
      {failure}
    </View>
  );
}
