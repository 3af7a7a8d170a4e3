import {
  AnimationDuration,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { strings } from '~/locales/i18n';
import { getFeedAudienceOptionTestId, FeedViewSelectorsIDs as ids } from '../testIds';
import { FEED_AUDIENCES, type FeedAudience } from './useTraderFeed';

type Props = { audience: FeedAudience; onChange: (audience: FeedAudience) => void };

/** Switches between the trades of followed traders and those of all traders. */
export function FeedAudienceToggle({ audience, onChange }: Props) {
  const tw = useTailwind();
  const isAll = audience === 'all';
  const slideProgress = useSharedValue(isAll ? 1 : 0);
  const followingXSV = useSharedValue(0);
  const followingWidthSV = useSharedValue(0);
  const allWidthSV = useSharedValue(0);
  useEffect(() => {
    slideProgress.value = withTiming(isAll ? 1 : 0, { duration: AnimationDuration.Fast });
  }, [isAll, slideProgress]);
  const pillStyle = useAnimatedStyle(
    () => ({
      transform: [{ translateX: followingXSV.value + slideProgress.value * followingWidthSV.value }],
      width: interpolate(slideProgress.value, [0, 1], [followingWidthSV.value, allWidthSV.value]),
    }),
    [],
  );

  return (
    <View
      accessibilityRole="radiogroup"
      accessibilityLabel={strings('social_leaderboard.feed_view.audience')}
      style={tw('flex-row self-start rounded-lg')}
      testID={ids.AUDIENCE_TOGGLE}
    >
      <Animated.View style={[tw('absolute bottom-0 left-0 top-0 rounded-lg bg-muted'), pillStyle]} />
      {FEED_AUDIENCES.map((value, index) => (
        <Touchable
          key={value}
          accessibilityRole="radio"
          aria-checked={value === audience}
          accessibilityLabel={strings(`social_leaderboard.feed_view.${value}`)}
          onPress={() => onChange(value)}
          onLayout={({ nativeEvent: { layout } }) => {
            if (index === 0) followingXSV.value = layout.x;
            (index === 0 ? followingWidthSV : allWidthSV).value = layout.width;
          }}
          drawnSize={36}
          style={tw('min-h-9 justify-center px-3')}
          testID={getFeedAudienceOptionTestId(value)}
        >
          <OptionLabel text={strings(`social_leaderboard.feed_view.${value}`)} place={index} progress={slideProgress} />
        </Touchable>
      ))}
    </View>
  );
}

/** Both text styles are drawn on top of each other, so that one can fade into the other. */
function OptionLabel({ text, place, progress }: { text: string; place: number; progress: SharedValue<number> }) {
  const tw = useTailwind();
  const chosen = useAnimatedStyle(() => ({ opacity: clampShare(1 - Math.abs(place - progress.value)) }), [place]);
  const other = useAnimatedStyle(() => ({ opacity: clampShare(Math.abs(place - progress.value)) }), [place]);
  const common = { variant: TextVariant.BodySm, fontWeight: FontWeight.Medium, numberOfLines: 1 } as const;
  return (
    <View>
      <Animated.View style={chosen}>
        <Text {...common}>{text}</Text>
      </Animated.View>
      <Animated.View
        style={[tw('absolute inset-0'), other]}
        aria-hidden
        importantForAccessibility="no-hide-descendants"
      >
        <Text {...common} color={TextColor.TextAlternative}>
          {text}
        </Text>
      </Animated.View>
    </View>
  );
}

function clampShare(share: number): number {
  'worklet';
  return Math.min(Math.max(share, 0), 1);
}
