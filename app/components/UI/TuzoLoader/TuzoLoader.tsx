/*
 * Plays the logo animation and tells the caller when it is over. `TuzoLoader` picks one of two
 * variants: the animated one reports completion when `SplashMark` ends, the test one renders
 * nothing and reports at once. Both hide the system's splash screen in an effect, so only after
 * their first render is committed, and a failed hide is logged without holding up completion.
 */
import { SplashMark, useTailwind } from '@nembra/design-system';
import { useCallback, useEffect, useRef } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { splashScreen } from '~/platform/splash-screen';
import { hasTestOverrides } from '~/util/environment';
import { AppLogger } from '~/util/logger';
import { TuzoLoaderSelectorsIDs } from './testIds';

/** Side of the square that contains the logo. */
export const TUZO_SIZE = 143;

export type TuzoLoaderProps = { onAnimationComplete?: () => void };

/** Replaces the system's splash screen, with the same background. Automated tests skip the animation. */
export const TuzoLoader = (props: TuzoLoaderProps) =>
  hasTestOverrides ? <TuzoLoaderE2E {...props} /> : <TuzoLoaderAnimation {...props} />;

function TuzoLoaderE2E({ onAnimationComplete }: TuzoLoaderProps) {
  // Holds the newest callback, so the effect can run once on mount and still call what the last
  // render passed.
  const latest = useRef(onAnimationComplete);
  latest.current = onAnimationComplete;
  useEffect(() => {
    splashScreen.hide().catch((error) => AppLogger.error(error, 'Failed to hide splash screen in E2E mode'));
    latest.current?.();
  }, []);
  return null;
}

function TuzoLoaderAnimation({ onAnimationComplete }: TuzoLoaderProps) {
  const tw = useTailwind();
  const { width, height } = useWindowDimensions();
  const latest = useRef(onAnimationComplete);
  latest.current = onAnimationComplete;
  // Stays the same function for `SplashMark`, whatever callback the parent passes on each render.
  const complete = useCallback(() => latest.current?.(), []);

  useEffect(() => {
    splashScreen.hide().catch((error) => AppLogger.error(error, 'Failed to hide splash screen'));
  }, []);

  return (
    <View testID={TuzoLoaderSelectorsIDs.CONTAINER} style={tw('flex-1 bg-default')}>
      <View
        testID={TuzoLoaderSelectorsIDs.ANIMATION_WRAPPER}
        style={[tw('absolute items-center justify-center'), placeInMiddle({ width, height })]}
      >
        <SplashMark onEnd={complete} accessibilityLabel="Vornel" />
      </View>
    </View>
  );
}

/** Rounded to whole points, so that the lines stay sharp. */
export function placeInMiddle({ width, height }: { width: number; height: number }) {
  // A window of 390 by 844 gives left 123.5, rounded to 124, and top 350.5, rounded to 351.
  return {
    width: TUZO_SIZE,
    height: TUZO_SIZE,
    top: Math.round((height - TUZO_SIZE) / 2),
    left: Math.round((width - TUZO_SIZE) / 2),
  };
}
