/*
 * Draws a trader as a list row and words the figures that the cards show too. describeMetric picks
 * the figure and its colour for the current sort order, and describeWins gives the share of wins.
 * The row then places both according to the width of the window. The follow state comes from
 * useFollowTrader by profile ID and not through the props, so the list needn't know about it.
 */
import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  IconColor,
  ListItem,
  layout,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { memo } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { TraderAvatar } from '~/components/UI/TradingSignals';
import { strings } from '~/locales/i18n';
import { useFollowTrader } from '../follow/useFollowTrader';
import { EM_DASH, formatPercent } from '../utils/formatters';
import type { LeaderboardSort } from './filters';
import { getTraderMetricDisplay, type RankedTrader } from './ranking';

/** In a narrower window, the figure beside the texts would cut them. It is then placed below the name. */
export const ROOM_FOR_FIGURE = 400;

/**
 * Shared with the card. `onPress` gets the profile ID and should keep its identity between
 * renders, or `memo` has no effect.
 */
export type TraderRowProps = { trader: RankedTrader; sort: LeaderboardSort; onPress: (traderId: string) => void };

/** A row for a trader below the top three. */
export const TraderRow = memo(function TraderRow({ trader, sort, onPress }: TraderRowProps) {
  const tw = useTailwind();
  const { address, imageUrl, profileId, rank, username } = trader;
  const { isFollowing, toggleFollow } = useFollowTrader(profileId);
  const { label, color } = describeMetric(trader, sort);
  const wins = describeWins(trader);
  // The layout with enough room: the figure is the row's value, and the win share is its
  // description.
  const figure = { value: label, valueProps: { color }, description: wins };
  // A width of 390 moves the figure below the name, while 400 or more leaves it at the side, as
  // does sorting by win rate at any width. The hook stands first in the condition so that it runs
  // on each render; behind `&&` it would be skipped at times, which React forbids.
  const isNarrow = useWindowDimensions().width < ROOM_FOR_FIGURE && sort !== 'winRate';
  // Passes no value, so nothing takes up room at the side. The figure is nested in the outer text,
  // so it keeps its own colour but flows and wraps together with the win share.
  const figureBelow = {
    description: (
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={color}>
          {label}
        </Text>
        {` · ${wins}`}
      </Text>
    ),
  };
  // The follow button is a sibling of the list item and not part of it, so pressing it doesn't
  // open the trader. The rank has a minimum width of 20 so that narrow numbers don't shift the
  // avatar, and its text grows by 1.2 at most.
  return (
    <View style={tw('flex-row items-center gap-3')}>
      <View style={tw('flex-1')}>
        <ListItem
          testID={`trader-row-${profileId}`}
          onPress={() => onPress(profileId)}
          accessoryGap={3}
          avatar={
            <View style={tw('flex-row items-center gap-3')}>
              <Text
                variant={TextVariant.BodySm}
                color={TextColor.TextAlternative}
                maxFontSizeMultiplier={1.2}
                accessibilityLabel={strings('social_leaderboard.rank', { rank })}
                style={{ minWidth: 20 }}
              >
                {rank}
              </Text>
              <TraderAvatar address={address} name={username} imageUrl={imageUrl} />
            </View>
          }
          title={username}
          {...(isNarrow ? figureBelow : figure)}
        />
      </View>
      <ButtonIcon
        iconName={isFollowing ? 'UserCheck' : 'UserPlus'}
        size={ButtonIconSize.Lg}
        iconProps={{ color: isFollowing ? IconColor.PrimaryDefault : IconColor.IconDefault }}
        twClassName={isFollowing ? '' : 'bg-muted'}
        accessibilityLabel={strings(
          isFollowing ? 'social_leaderboard.unfollow_name' : 'social_leaderboard.follow_name',
          { name: username },
        )}
        onPress={toggleFollow}
        testID={`trader-follow-${profileId}`}
      />
    </View>
  );
});

/** The figure by which the list is sorted: green for a gain, red for a loss, neutral if there is none. */
export function describeMetric(trader: RankedTrader, sort: LeaderboardSort) {
  const { label, isPositive } = getTraderMetricDisplay(trader, sort);
  // Tests the text that is shown and not the number behind it. '+$0.00' has no digit from 1 to 9
  // and stays neutral, even if a tiny gain was rounded away; '-$0.05' has a 5 and takes its colour
  // from `isPositive`. A label without digits is neutral too.
  const isPlain = sort === 'winRate' || !/[1-9]/.test(label);
  const signed = isPositive ? TextColor.SuccessDefault : TextColor.ErrorDefault;
  return { label, color: isPlain ? TextColor.TextDefault : signed };
}

/**
 * Only `undefined` gives the dash. A win rate of 0 is a real result and is shown as a share.
 */
export const describeWins = ({ winRatePercent }: RankedTrader) =>
  winRatePercent === undefined
    ? EM_DASH
    : strings('social_leaderboard.won', { share: formatPercent(winRatePercent, { showSign: false, decimals: 0 }) });

/**
 * Takes its height and avatar size from the shared layout values, and its first block is as wide
 * as the minimum width of the rank.
 */
export function TraderRowSkeleton() {
  const tw = useTailwind();
  return (
    <View style={[tw('flex-row items-center gap-3'), { height: layout.row }]}>
      <Skeleton height={16} width={20} />
      <Skeleton height={layout.avatar} width={layout.avatar} twClassName="rounded-full" />
      <View style={tw('flex-1 gap-1')}>
        <Skeleton height={20} width={112} />
        <Skeleton height={16} width={64} />
      </View>
      <Skeleton height={20} width={72} />
    </View>
  );
}
