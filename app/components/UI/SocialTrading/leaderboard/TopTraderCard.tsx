/*
 * Draws a trader as a card and, for the time of loading, a placeholder with the same outline. The
 * figure and the win share come from the helpers that the rows use, so both forms of display
 * follow the same rules for text and colour. The card has two separate press targets: the upper
 * part hands the profile ID to `onPress`, and the button below toggles the follow state held by
 * useFollowTrader.
 */
import {
  ButtonSize,
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { TraderAvatar } from '~/components/UI/TradingSignals';
import { strings } from '~/locales/i18n';
import { useFollowTrader } from '../follow/useFollowTrader';
import { CardButton } from '../parts/CardButton';
import { RankMedal } from '../parts/RankMedal';
import { describeMetric, describeWins, type TraderRowProps } from './TraderRow';

/**
 * Shared with the skeleton, so the padding and background don't change when the data arrive.
 * `flex-1` divides the row equally: three cards take a third each, two take half each.
 */
const CARD = 'flex-1 items-center justify-between gap-1 rounded-xl bg-section px-2 pb-2 pt-5';

/**
 * `memo` skips a render while trader, sort and onPress are the same references. A change of the
 * follow state still gets through, because it comes from a hook inside the card.
 */
export const TopTraderCard = memo(function TopTraderCard({ trader, sort, onPress }: TraderRowProps) {
  const tw = useTailwind();
  const { address, imageUrl, profileId, rank, username } = trader;
  const { isFollowing, toggleFollow } = useFollowTrader(profileId);
  const { label, color } = describeMetric(trader, sort);
  // The medal is positioned absolutely, 8 beyond the right edge of the avatar's box and 6 below
  // it, so it overlaps the avatar without pushing the name down. A long name is cut after one
  // line, while the figure shrinks to fit, because a figure with missing digits would mislead.
  return (
    <View style={tw(CARD)}>
      <Touchable
        onPress={() => onPress(profileId)}
        accessibilityLabel={[strings('social_leaderboard.rank', { rank }), username, label].join(', ')}
        testID={`top-trader-${profileId}`}
        style={tw('w-full items-center gap-0.5 rounded-lg')}
        pressedStyle={tw('bg-muted')}
      >
        <View style={tw('mb-2')}>
          <TraderAvatar address={address} name={username} imageUrl={imageUrl} size="xl" />
          <View style={{ position: 'absolute', right: -8, bottom: -6 }}>
            <RankMedal rank={rank} size={26} />
          </View>
        </View>
        <Text variant={TextVariant.BodySm} numberOfLines={1}>
          {username}
        </Text>
        <Text fontWeight={FontWeight.Medium} color={color} numberOfLines={1} adjustsFontSizeToFit>
          {label}
        </Text>
        <Text
          variant={TextVariant.BodyXs}
          color={TextColor.TextAlternative}
          numberOfLines={2}
          twClassName="text-center"
        >
          {describeWins(trader)}
        </Text>
      </Touchable>
      <CardButton
        size={ButtonSize.Md}
        isQuiet={isFollowing}
        isFullWidth
        twClassName="mt-2 px-1"
        textProps={{ variant: TextVariant.BodySm }}
        accessibilityLabel={strings(
          isFollowing ? 'social_leaderboard.unfollow_name' : 'social_leaderboard.follow_name',
          { name: username },
        )}
        onPress={toggleFollow}
        testID={`trader-follow-${profileId}`}
      >
        {strings(isFollowing ? 'social_leaderboard.following' : 'social_leaderboard.follow')}
      </CardButton>
    </View>
  );
});

/**
 * Needs no trader, so it can stand in before anything is known. Its blocks follow the card's
 * order: avatar, name, figure, win share and button.
 */
export function TopTraderCardSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw(CARD)}>
      <Skeleton height={48} width={48} twClassName="mb-2 rounded-full" />
      <Skeleton height={20} width={72} />
      <Skeleton height={24} width={80} />
      <Skeleton height={16} width={48} />
      <Skeleton height={40} width="100%" twClassName="mt-2 rounded-lg" />
    </View>
  );
}
