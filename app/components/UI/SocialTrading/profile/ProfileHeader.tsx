import {
  Button,
  ButtonRow,
  ButtonVariant,
  Figure,
  FontWeight,
  ProgressRuler,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { nameOfTrader, type TraderProfile } from '@nembra/social-controllers';
import { View } from 'react-native';
import { SkeletonShell } from '~/component-library/components/SkeletonShell';
import { TraderAvatar, useNotificationPreferences } from '~/components/UI/TradingSignals';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { strings } from '~/locales/i18n';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { useFollowTrader } from '../follow/useFollowTrader';
import { useHearsOfTrades } from '../follow/useHearsOfTrades';
import { useTraderNavigation } from '../frame/useTraderNavigation';
import { TraderProfileViewSelectorsIDs as ids } from '../testIds';
import { formatTokenAmount } from '../utils/formatters';
import { getTraderHeadlineStatsDisplay } from './profileRules';
import { readPostAddress } from './readPostAddress';

export function ProfileHeader({ profile }: { profile: TraderProfile }) {
  const tw = useTailwind();
  const { address, followerCount, imageUrl, twitterUrl } = profile;
  const name = nameOfTrader(profile);
  const post = readPostAddress(twitterUrl);
  return (
    <View style={tw('flex-row items-center gap-4')} testID={ids.PROFILE_HEADER}>
      <TraderAvatar address={address} name={name} imageUrl={imageUrl} size="xl" />
      <View style={tw('flex-1')}>
        <Text variant={TextVariant.PageHeading} numberOfLines={2} accessibilityRole="header">
          {name}
        </Text>
        <View style={tw('flex-row flex-wrap items-center gap-x-2')}>
          {typeof followerCount === 'number' ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {followerCount === 1
                ? strings('social_leaderboard.profile.one_follower')
                : strings('social_leaderboard.profile.followers', { count: formatTokenAmount(followerCount) })}
            </Text>
          ) : null}
          {post ? (
            <TextButton
              endIconName="Arrow2UpRight"
              textProps={{ variant: TextVariant.BodySm }}
              accessibilityLabel={strings('social_leaderboard.profile.opens_profile', { name: post.handle })}
              onPress={() => openInBrowser(post.url)}
              testID={ids.TWITTER_LINK}
            >
              {post.handle}
            </TextButton>
          ) : null}
        </View>
      </View>
    </View>
  );
}

/** The trader's results of the last seven days. */
export function StatsRow({ profile }: { profile: TraderProfile }) {
  const tw = useTailwind();
  const { hasPnl, isPnlPositive, pnl, winRate } = getTraderHeadlineStatsDisplay(profile);
  const isZero = !/[1-9]/.test(pnl);
  return (
    <View style={tw('gap-3')} testID={ids.STATS_ROW}>
      <View>
        <Figure
          amount={pnl}
          color={!hasPnl || isZero ? TextColor.TextDefault : isPnlPositive ? 'success-default' : 'error-default'}
        />
        <Text color={TextColor.TextAlternative}>{strings('social_leaderboard.profile.profit')}</Text>
      </View>
      <View style={tw('gap-2')}>
        <ProgressRuler progress={profile.winRate7d ?? 0} fields={2} ticksPerField={25} isDecoration />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {winRate}
          </Text>{' '}
          {strings('social_leaderboard.profile.won')}
        </Text>
      </View>
    </View>
  );
}

/** The follow button, and a note on whether the user is notified of the trader's trades. */
export function ProfileActions({ profileId, onFailure }: { profileId: string; onFailure: () => void }) {
  const { isFollowing, toggleFollow } = useFollowTrader(profileId);
  return (
    <ButtonRow>
      <Button
        isFullWidth
        variant={isFollowing ? ButtonVariant.Secondary : ButtonVariant.Primary}
        startIconName={isFollowing ? 'Check' : undefined}
        onPress={toggleFollow}
        testID={ids.FOLLOW_BUTTON}
      >
        {strings(isFollowing ? 'social_leaderboard.following' : 'social_leaderboard.follow')}
      </Button>
      {isFollowing ? <MuteChip profileId={profileId} onFailure={onFailure} /> : null}
    </ButtonRow>
  );
}

function MuteChip({ profileId, onFailure }: { profileId: string; onFailure: () => void }) {
  const { openSignals } = useTraderNavigation();
  const hearsOfTrades = useHearsOfTrades();
  const { isTraderMuted, setTraderMuted } = useNotificationPreferences();
  const { value: isUnmuted, onValueChange } = useOptimisticToggleValue({
    remoteValue: !isTraderMuted(profileId),
    onPersist: (next) =>
      setTraderMuted(profileId, !next).catch((error) => {
        onFailure();
        throw error;
      }),
  });
  const isOn = isUnmuted && hearsOfTrades !== false;
  return (
    <Button
      isFullWidth
      variant={ButtonVariant.Secondary}
      isDisabled={hearsOfTrades === undefined}
      startIconName={isOn ? 'Notification' : 'NotificationOff'}
      aria-pressed={isOn}
      onPress={() => (hearsOfTrades ? onValueChange(!isOn) : openSignals())}
      testID={ids.MUTE_CHIP}
    >
      {strings(isOn ? 'social_leaderboard.profile.alerts_on' : 'social_leaderboard.profile.alerts_off')}
    </Button>
  );
}

export function ProfileHeaderSkeleton() {
  const tw = useTailwind();
  return (
    <SkeletonShell>
      <View style={tw('flex-row items-center gap-4')}>
        <Skeleton height={48} width={48} twClassName="rounded-full" />
        <View style={tw('gap-1')}>
          <Skeleton height={36} width={160} />
          <Skeleton height={20} width={120} />
        </View>
      </View>
    </SkeletonShell>
  );
}

export function StatsRowSkeleton() {
  const tw = useTailwind();
  return (
    <SkeletonShell>
      <View style={tw('gap-3')}>
        <Skeleton height={64} width={240} />
        <Skeleton height={24} width={180} />
        <Skeleton height={24} width="100%" />
      </View>
    </SkeletonShell>
  );
}
