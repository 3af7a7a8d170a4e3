import { AnimationDuration, useReducedMotion } from '@nembra/design-system';
import { useCallback, useMemo, useState } from 'react';
import { Animated, Platform } from 'react-native';

export const ANIMATION_TIMINGS = {
  CARD_EXIT_DURATION: AnimationDuration.Regularly,
  CARD_ENTER_DELAY: AnimationDuration.Quickly,
  CARD_ENTER_DURATION: AnimationDuration.Promptly,
  EMPTY_STATE_IDLE_TIME: 2_000,
  EMPTY_STATE_FADE_DURATION: AnimationDuration.Promptly,
  EMPTY_STATE_FOLD_DELAY: AnimationDuration.Immediately,
  EMPTY_STATE_FOLD_DURATION: AnimationDuration.Promptly,
  EMPTY_STATE_HEIGHT_DURATION: AnimationDuration.Regularly,
} as const;

const useNativeDriver = Platform.OS !== 'web';
type Resting = { opacity: number; scale: number; offset: number };

export const TOP_RESTING: Resting = { opacity: 1, scale: 1, offset: 0 };
export const BEHIND_RESTING: Resting = { opacity: 0.7, scale: 0.96, offset: 8 };
/** The final card stays invisible until it is on top. */
export const BEHIND_RESTING_EMPTY: Resting = { ...BEHIND_RESTING, opacity: 0 };

function createCard({ opacity, scale, offset }: Resting) {
  return { opacity: new Animated.Value(opacity), scale: new Animated.Value(scale), offset: new Animated.Value(offset) };
}
export type CardValues = ReturnType<typeof createCard>;

export function setResting(card: CardValues, { opacity, scale, offset }: Resting): void {
  card.opacity.setValue(opacity);
  card.scale.setValue(scale);
  card.offset.setValue(offset);
}

export const useCardValues = () =>
  useState(() => ({ top: createCard(TOP_RESTING), behind: createCard(BEHIND_RESTING) }))[0];

const move = (value: Animated.Value, toValue: number, duration: number, delay = 0) =>
  Animated.timing(value, { toValue, duration, delay, useNativeDriver });

const play = (animation: Animated.CompositeAnimation) =>
  new Promise<void>((resolve, reject) => {
    animation.start(({ finished }) => (finished ? resolve() : reject(new Error('The cards were stopped'))));
  });

/** Moves the top card away and the next one up. */
export function useTransitionToNextCard({ top, behind }: { top: CardValues; behind: CardValues }) {
  const isStill = useReducedMotion();
  const executeTransition = useCallback(
    (_to: 'nextCard') => {
      const { CARD_EXIT_DURATION, CARD_ENTER_DURATION, CARD_ENTER_DELAY } = ANIMATION_TIMINGS;
      const exit = isStill ? 0 : CARD_EXIT_DURATION;
      const [enter, delay] = isStill ? [0, 0] : [CARD_ENTER_DURATION, CARD_ENTER_DELAY];
      return play(
        Animated.parallel([
          move(top.opacity, 0, exit),
          move(top.offset, -24, exit),
          move(behind.opacity, TOP_RESTING.opacity, enter, delay),
          move(behind.scale, TOP_RESTING.scale, enter, delay),
          move(behind.offset, TOP_RESTING.offset, enter, delay),
        ]),
      );
    },
    [isStill, top, behind],
  );
  return useMemo(() => ({ executeTransition }), [executeTransition]);
}

/** Fades the final card out, and then collapses its space. */
export function useTransitionToEmpty(height: number) {
  const isStill = useReducedMotion();
  const [values] = useState(() => ({ opacity: new Animated.Value(1), height: new Animated.Value(height) }));
  const fold = useCallback(async () => {
    const { EMPTY_STATE_FADE_DURATION, EMPTY_STATE_FOLD_DELAY, EMPTY_STATE_HEIGHT_DURATION } = ANIMATION_TIMINGS;
    // The native driver cannot animate heights, and one animation cannot mix both drivers.
    const step = (value: Animated.Value, duration: number, delay = 0) =>
      Animated.timing(value, { toValue: 0, duration: isStill ? 0 : duration, delay, useNativeDriver: false });
    await play(
      Animated.sequence([
        step(values.opacity, EMPTY_STATE_FADE_DURATION),
        step(values.height, EMPTY_STATE_HEIGHT_DURATION, EMPTY_STATE_FOLD_DELAY),
      ]),
    );
  }, [isStill, values]);
  return { ...values, fold };
}
