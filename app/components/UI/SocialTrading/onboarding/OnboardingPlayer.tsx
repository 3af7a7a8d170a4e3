/*
 * Draws the trader cards and the buttons of the introduction from texts that arrive from outside.
 * The parent receives a handle whose setText stores a text under its path, and rendering looks up
 * the paths for the current step and for each rank. The step comes in as a prop, and presses go
 * back through the two callbacks. Until its text arrives, a card line shows a space and the
 * secondary button is left out.
 */
import {
  FontWeight,
  Text,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useIsWindowShort,
  useLoop,
  useReducedMotion,
  useTailwind,
} from '@nembra/design-system';
import { type Ref, useCallback, useImperativeHandle, useState } from 'react';
import { Animated, Easing, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { RankMedal } from '../parts/RankMedal';
import { SocialLeaderboardOnboardingSelectorsIDs as ids } from '../testIds';
import { riveStepTextBinding, riveTraderBinding } from './steps';

export type OnboardingPlayerHandle = { setText(path: string, value: string): void };

type Props = {
  ref: Ref<OnboardingPlayerHandle>;
  /** Counted from 0. */
  step: number;
  onPrimary: () => void;
  onSecondary: () => void;
};

const RANKS = [1, 2, 3];
const ROUND_MS = 5_000;
const WHITE = '#ffffff';
const QUIET_WHITE = 'rgba(255, 255, 255, 0.8)';
const GLASS = 'rgba(255, 255, 255, 0.14)';

/**
 * Plays the introduction's animation, with three traders and the buttons. Texts are set through their binding paths.
 */
export function OnboardingPlayer({ ref, step, onPrimary, onSecondary }: Props) {
  const tw = useTailwind();
  const [texts, setTexts] = useState<Readonly<Record<string, string>>>({});
  // The functional update lets several calls in a row build on one another, as when the bindings
  // each set two texts. The function never changes, so the handle made from it stays the same
  // between renders.
  const setText = useCallback((path: string, value: string) => setTexts((known) => ({ ...known, [path]: value })), []);
  useImperativeHandle(ref, () => ({ setText }), [setText]);
  const isStill = useReducedMotion();
  const round = useLoop({ roundMs: ROUND_MS, easing: Easing.linear, isPlaying: !isStill });
  const isEnlarged = useIsTextEnlarged();
  // The hook must stand before the &&: behind it, the call would be skipped for normal text, and
  // React needs the same hooks in each render. If both hold, one card is drawn instead of three.
  const isCrowded = useIsWindowShort() && isEnlarged;
  // Without a text there is no button, but its box keeps a height of 56, so the primary button
  // stays in place between steps.
  const secondary = texts[riveStepTextBinding(step, 'secondaryButton')];

  return (
    <View style={tw('flex-1 justify-end gap-10 px-6 pb-10')} testID={ids.RIVE_ANIMATION}>
      <View style={tw('gap-3')} aria-hidden={step !== 0}>
        {(isCrowded ? RANKS.slice(0, 1) : RANKS).map((rank) => {
          // From the second step on, the first trader carries the check mark and stays fully
          // opaque, while the others fade to 0.45.
          const isFollowed = step > 0 && rank === 1;
          // Halfway through a round, ranks 1 and 3 are 5 points up and rank 2 is 5 points down.
          // Start and end are both 0, so the loop repeats without a jump.
          const lift = round.interpolate({
            inputRange: [0, 0.5, 1],
            outputRange: [0, rank % 2 === 0 ? 5 : -5, 0],
          });
          return (
            <Animated.View
              key={rank}
              style={[
                tw('flex-row items-center gap-4 rounded-xl px-4 py-3'),
                {
                  backgroundColor: GLASS,
                  marginHorizontal: (rank - 1) * 10,
                  opacity: step === 0 || isFollowed ? 1 : 0.45,
                  transform: [{ translateY: lift }],
                },
              ]}
            >
              <RankMedal rank={rank} size={34} testID={`onboarding-medal-${rank}`} />
              <View style={tw('flex-1')}>
                <Text fontWeight={FontWeight.Medium} numberOfLines={1} style={{ color: WHITE }}>
                  {texts[riveTraderBinding(rank, 'name')] ?? ' '}
                </Text>
                <Text variant={TextVariant.BodySm} numberOfLines={1} style={{ color: QUIET_WHITE }}>
                  {texts[riveTraderBinding(rank, 'profitAmount')] ?? ' '}
                </Text>
              </View>
              {isFollowed ? <Followed /> : null}
            </Animated.View>
          );
        })}
      </View>
      <View style={tw('gap-2')}>
        <Touchable
          onPress={onPrimary}
          style={[tw('h-14 items-center justify-center rounded-xl'), { backgroundColor: WHITE }]}
          testID="social-leaderboard-onboarding-primary-button"
        >
          <Text fontWeight={FontWeight.Medium} style={{ color: '#14161c' }}>
            {texts[riveStepTextBinding(step, 'primaryButton')]}
          </Text>
        </Touchable>
        <View style={{ height: 56 }}>
          {secondary ? (
            <Touchable
              onPress={onSecondary}
              style={tw('h-14 items-center justify-center rounded-xl')}
              testID="social-leaderboard-onboarding-secondary-button"
            >
              <Text fontWeight={FontWeight.Medium} style={{ color: WHITE }}>
                {secondary}
              </Text>
            </Touchable>
          ) : null}
        </View>
      </View>
    </View>
  );
}

const Followed = () => (
  <Svg width={28} height={28} viewBox="0 0 28 28" fill="none">
    <Circle cx={14} cy={14} r={13} fill={WHITE} />
    <Path d="M8.5 14.5l3.5 3.5 7.5-8" stroke="#6b2bb8" strokeWidth={2.2} strokeLinecap="round" strokeLinejoin="round" />
  </Svg>
);
