/*
 * Runs the introduction: it keeps the current step, loads the top traders and passes button texts,
 * names and profits to the player. The binding components draw nothing; they write texts through
 * the player's handle once it exists. The primary button moves on one step and finishes on the
 * last, while the secondary button finishes at once. The titles and descriptions are drawn here,
 * in an overlay above the player that lets touches through.
 */
import { AnimationDuration, fontFace, useReducedMotion, useTailwind } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { noteSocialLeaderboardOnboardingSeen } from '../frame/openTraders';
import { DEFAULT_LEADERBOARD_SORT, DEFAULT_TIMEFRAME } from '../leaderboard/filters';
import { useTopTraders } from '../leaderboard/useTopTraders';
import { SocialLeaderboardOnboardingSelectorsIDs as ids } from '../testIds';
import { formatSignedFullUsdNoDecimals } from '../utils/formatters';
import { RiveStepButtonsBinding, RiveTraderCardBinding } from './bindings';
import { OnboardingPlayer, type OnboardingPlayerHandle } from './OnboardingPlayer';
import { ONBOARDING_STEPS } from './steps';

const ONBOARDING_GRADIENT_COLORS = ['#3D065F', '#8F44E4'] as const;
const OVERLAY_TOP_OFFSET = 80;
/** Larger text would cover the traders below it. */
const LARGEST_SCALE = 1.3;
const RANKS = [1, 2, 3];

/** Introduces the traders' feature to new users. Leaving it at any step marks it as seen. */
export function SocialLeaderboardOnboarding() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const [step, setStep] = useState(0);
  // Kept in state and not in a ref object: when the player mounts and hands over its handle, the
  // component renders again, and the bindings' effects run with a handle that is no longer null.
  const [riveRef, setRiveRef] = useState<OnboardingPlayerHandle | null>(null);
  // These are also the filters the leaderboard starts with, so both ask with the same query key
  // and can share the cached result.
  const { traders } = useTopTraders({ type: 'all', timeframe: DEFAULT_TIMEFRAME, sort: DEFAULT_LEADERBOARD_SORT });
  // With three steps, this is true at step 2, which keeps step within the list.
  const isLast = step === ONBOARDING_STEPS.length - 1;
  // The function is returned as the effect's cleanup, so it runs on unmount and not on mount. This
  // covers leaving by other ways than the buttons, such as going back.
  useEffect(() => noteSocialLeaderboardOnboardingSeen, []);

  const finish = () => {
    // Marks it before navigating, without waiting for the unmount, which calls the same function
    // once more. It must therefore bear repeated calls.
    noteSocialLeaderboardOnboardingSeen();
    // Replaces this screen in the stack, so going back from the leaderboard does not return here.
    navigation.dispatch(StackActions.replace(RouteNames.SOCIAL_LEADERBOARD.VIEW));
  };
  return (
    <View style={tw('flex-1')} testID={ids.CONTAINER}>
      <Svg style={StyleSheet.absoluteFill} width="100%" height="100%">
        <Defs>
          <LinearGradient id="ground" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={ONBOARDING_GRADIENT_COLORS[0]} />
            <Stop offset="1" stopColor={ONBOARDING_GRADIENT_COLORS[1]} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#ground)" />
      </Svg>
      <OnboardingPlayer
        ref={setRiveRef}
        step={step}
        onPrimary={() => (isLast ? finish() : setStep(step + 1))}
        onSecondary={finish}
      />
      {ONBOARDING_STEPS.map(({ title }, slot) => {
        // The texts of all steps are bound at once, each under its own slot, so the player already
        // has them when the step changes.
        const isEnd = slot === ONBOARDING_STEPS.length - 1;
        const primaryButton = strings(
          isEnd ? 'social_leaderboard.onboarding.begin' : 'social_leaderboard.onboarding.next',
        );
        const secondaryButton = isEnd ? '' : strings('social_leaderboard.onboarding.skip');
        return (
          <RiveStepButtonsBinding
            key={title}
            riveRef={riveRef}
            slot={slot}
            buttons={{ primaryButton, secondaryButton }}
          />
        );
      })}
      {RANKS.map((rank) => {
        // Ranks count from 1, the list from 0. The entry is undefined while loading or with fewer
        // than three traders, and the card then receives no name.
        const trader = traders[rank - 1];
        return (
          <RiveTraderCardBinding
            key={rank}
            riveRef={riveRef}
            rank={rank}
            name={trader?.username}
            profitAmount={trader && formatSignedFullUsdNoDecimals(trader.pnlValue)}
          />
        );
      })}
      <StepTexts step={step} />
    </View>
  );
}

/** The texts of a step fade in over those of the previous one. */
function StepTexts({ step }: { step: number }) {
  const isStill = useReducedMotion();
  const [shown, setShown] = useState({ step, last: step });
  // Setting state while rendering makes React render again at once, before anything is shown.
  // Going from step 0 to 1 stores { step: 1, last: 0 }; the condition is then false, which ends
  // the repetition.
  if (shown.step !== step) setShown({ step, last: shown.step });
  const progress = useSharedValue(1);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step fades in.
  useEffect(() => {
    // Starts again from 0, since the previous fade left the value at 1. With reduced motion, the
    // duration of 0 shows the new texts directly.
    progress.value = 0;
    progress.value = withTiming(1, { duration: isStill ? 0 : AnimationDuration.Regularly });
  }, [step, isStill, progress]);
  const coming = useAnimatedStyle(() => ({ opacity: progress.value }), []);
  // The mirror image of the style above: at 0.3, the new texts have an opacity of 0.3 and the old
  // ones 0.7.
  const going = useAnimatedStyle(() => ({ opacity: 1 - progress.value }), []);
  const now = ONBOARDING_STEPS[step];
  // On the first render this equals the current step, so no leaving texts are drawn.
  const before = ONBOARDING_STEPS[shown.last];
  // The new texts are a polite live region, so a screen reader announces them. The leaving ones
  // are hidden from it, and lie over the same place without taking up height.
  return (
    <View style={styles.overlay} pointerEvents="none">
      <Animated.View style={[styles.stack, coming]} accessibilityLiveRegion="polite">
        <Text
          maxFontSizeMultiplier={LARGEST_SCALE}
          style={styles.title}
          accessibilityRole="header"
          testID={ids.STEP_TITLE}
        >
          {now && strings(now.title)}
        </Text>
        <Text maxFontSizeMultiplier={LARGEST_SCALE} style={styles.description} testID={ids.STEP_DESCRIPTION}>
          {now && strings(now.text)}
        </Text>
      </Animated.View>
      {before && before !== now ? (
        <Animated.View
          style={[styles.stack, styles.leaving, going]}
          aria-hidden
          importantForAccessibility="no-hide-descendants"
        >
          <Text maxFontSizeMultiplier={LARGEST_SCALE} style={styles.title}>
            {strings(before.title)}
          </Text>
          <Text maxFontSizeMultiplier={LARGEST_SCALE} style={styles.description}>
            {strings(before.text)}
          </Text>
        </Animated.View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  overlay: {
    position: 'absolute',
    top: OVERLAY_TOP_OFFSET,
    left: 0,
    right: 0,
    alignItems: 'center',
    paddingHorizontal: 32,
  },
  stack: { width: '100%' },
  leaving: { position: 'absolute', top: 0 },
  title: {
    fontSize: 28,
    fontFamily: fontFace({ weight: 'bold' }),
    lineHeight: 34,
    color: '#ffffff',
    textAlign: 'center',
  },
  description: {
    fontSize: 15,
    fontFamily: fontFace({}),
    lineHeight: 20,
    color: 'rgba(255, 255, 255, 0.8)',
    textAlign: 'center',
    marginTop: 8,
  },
});
