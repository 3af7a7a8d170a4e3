import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { cancelAnimation, useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { BAR_HEIGHT, barTop } from '../Header/topBar';
import { useInsets } from '../useInsets';
import {
  TOAST_REPLACE_DELAY,
  TOAST_SPRING_CONFIG,
  TOAST_SWIPE_ACTIVE_OFFSET_Y,
  TOAST_SWIPE_FAIL_OFFSET_X,
  TOAST_TOP_PADDING,
  TOAST_VISIBILITY_DURATION,
} from './constants';
import { isSwipedAway } from './isSwipedAway';
import { Toast, type ToastOptions } from './Toast';
import { doToastsRestOnBar, registerToaster } from './toast';

type Timer = ReturnType<typeof setTimeout>;
type ShownToast = ToastOptions & { number: number; hasNoTimeout: boolean; isOnBar?: boolean };

const FAR_ABOVE = -2000;
const MARGINS = { start: 16, end: 16 };

/**
 * Shows one toast at a time at the top of the screen. It appears below the bar, so that the back button stays
 * reachable, unless the page lets toasts cover the bar. Mount it once, above everything else.
 */
export function Toaster({ topOffset: belowBar = BAR_HEIGHT }: { topOffset?: number }) {
  const { top } = useInsets();
  const [current, setCurrent] = useState<ShownToast>();
  const topOffset = current?.isOnBar ? 0 : belowBar;
  // Equals `current`, for callbacks that run between two renders.
  const shown = useRef<ShownToast>(undefined);
  // The toast that is shown or about to be. Its `onDismiss` must be called in any case.
  const asked = useRef<ShownToast>(undefined);
  const askedCount = useRef(0);
  const showTimer = useRef<Timer>(undefined);
  const dismissTimer = useRef<Timer>(undefined);
  const hasEntered = useRef(false);
  const visibleSince = useRef<number>(undefined);

  const translateYProgress = useSharedValue(FAR_ABOVE);
  const visibleTranslateY = useSharedValue(0);
  const hiddenTranslateY = useSharedValue(FAR_ABOVE);
  const toastHeight = useSharedValue(0);
  const gestureStartY = useSharedValue(0);
  const isDismissing = useSharedValue(false);
  const isSwipeActive = useSharedValue(false);
  const toastGeneration = useSharedValue(0);

  const bumpToastGeneration = () => {
    toastGeneration.value += 1;
  };

  const clearScheduledAutoDismiss = () => clearTimeout(dismissTimer.current);

  const resetState = () => {
    clearScheduledAutoDismiss();
    hasEntered.current = false;
    visibleSince.current = undefined;
    isDismissing.value = false;
    isSwipeActive.value = false;
    // The next toast is rendered off screen first, since it has to be measured before it can enter.
    translateYProgress.value = FAR_ABOVE;
    shown.current = undefined;
    setCurrent(undefined);
  };

  const replaceAsked = (next?: ShownToast) => {
    const ended = asked.current;
    asked.current = next;
    ended?.onDismiss?.();
  };

  const showToast = (options: ToastOptions) => {
    bumpToastGeneration();
    askedCount.current += 1;
    const next: ShownToast = {
      ...options,
      number: askedCount.current,
      hasNoTimeout: options.hasNoTimeout ?? false,
    };
    const isReplacing = shown.current !== undefined;
    if (isReplacing) {
      cancelAnimation(translateYProgress);
      resetState();
    }
    clearTimeout(showTimer.current);
    showTimer.current = setTimeout(
      () => {
        showTimer.current = undefined;
        next.isOnBar = doToastsRestOnBar();
        shown.current = next;
        setCurrent(next);
      },
      isReplacing ? TOAST_REPLACE_DELAY : 0,
    );
    replaceAsked(next);
  };

  const resetAfter = (generation: number) => {
    // The animation may end after another toast has replaced this one.
    if (generation !== toastGeneration.value) return;
    resetState();
    replaceAsked();
  };

  const startDismissAnimation = () => {
    bumpToastGeneration();
    clearScheduledAutoDismiss();
    isDismissing.value = true;
    visibleSince.current = undefined;
    const generation = toastGeneration.value;
    translateYProgress.value = withSpring(hiddenTranslateY.value, TOAST_SPRING_CONFIG, (isFinished) => {
      'worklet';
      if (isFinished) scheduleOnRN(resetAfter, generation);
    });
  };

  const scheduleAutoDismiss = (delayMs: number) => {
    clearScheduledAutoDismiss();
    dismissTimer.current = setTimeout(startDismissAnimation, delayMs);
  };

  const getDurationMs = () => shown.current?.durationMs ?? TOAST_VISIBILITY_DURATION;

  const beginAutoDismiss = () => {
    visibleSince.current = Date.now();
    scheduleAutoDismiss(getDurationMs());
  };

  const beginAutoDismissAfter = (generation: number) => {
    if (generation === toastGeneration.value) beginAutoDismiss();
  };

  const onAnimatedViewLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { height } = nativeEvent.layout;
    hiddenTranslateY.value = getHiddenTranslateY(height, topOffset);
    visibleTranslateY.value = barTop(top + TOAST_TOP_PADDING);
    toastHeight.value = height;
    if (hasEntered.current) return;

    hasEntered.current = true;
    const generation = toastGeneration.value;
    const hasTimeout = !shown.current?.hasNoTimeout;
    translateYProgress.value = hiddenTranslateY.value;
    translateYProgress.value = withSpring(visibleTranslateY.value, TOAST_SPRING_CONFIG, (isFinished) => {
      'worklet';
      if (isFinished && hasTimeout) scheduleOnRN(beginAutoDismissAfter, generation);
    });
  };

  const resumeAutoDismissAfterSwipe = () => {
    if (shown.current?.hasNoTimeout || isDismissing.value) return;
    if (visibleSince.current === undefined) return beginAutoDismiss();
    const leftMs = getDurationMs() - (Date.now() - visibleSince.current);
    if (leftMs <= 0) startDismissAnimation();
    else scheduleAutoDismiss(leftMs);
  };

  const resumeAutoDismissFromSwipe = (generation: number) => {
    if (generation === toastGeneration.value) resumeAutoDismissAfterSwipe();
  };
  const dismissToastFromSwipe = (generation: number) => {
    if (generation === toastGeneration.value) startDismissAnimation();
  };
  const clearScheduledAutoDismissFromSwipe = (generation: number) => {
    if (generation === toastGeneration.value) clearScheduledAutoDismiss();
  };

  const springBackAfterSwipe = () => {
    'worklet';
    const generation = toastGeneration.value;
    translateYProgress.value = withSpring(visibleTranslateY.value, TOAST_SPRING_CONFIG, (isFinished) => {
      'worklet';
      if (isFinished) scheduleOnRN(resumeAutoDismissFromSwipe, generation);
    });
  };

  const swipe = Gesture.Pan()
    .activeOffsetY(TOAST_SWIPE_ACTIVE_OFFSET_Y)
    .failOffsetX([-TOAST_SWIPE_FAIL_OFFSET_X, TOAST_SWIPE_FAIL_OFFSET_X])
    .onStart(() => {
      if (isDismissing.value) return;
      isSwipeActive.value = true;
      scheduleOnRN(clearScheduledAutoDismissFromSwipe, toastGeneration.value);
      cancelAnimation(translateYProgress);
      gestureStartY.value = translateYProgress.value;
    })
    .onUpdate(({ translationY }) => {
      if (isDismissing.value || !isSwipeActive.value) return;
      translateYProgress.value = Math.min(gestureStartY.value + translationY, visibleTranslateY.value);
    })
    .onEnd(({ translationY, velocityY }) => {
      if (!isSwipeActive.value) return;
      isSwipeActive.value = false;
      if (isDismissing.value) return;
      if (isSwipedAway({ translationY, velocityY, height: toastHeight.value })) {
        scheduleOnRN(dismissToastFromSwipe, toastGeneration.value);
      } else {
        springBackAfterSwipe();
      }
    })
    .onFinalize(() => {
      if (!isSwipeActive.value) return;
      isSwipeActive.value = false;
      if (!isDismissing.value) springBackAfterSwipe();
    });

  const dismissToast = () => {
    // A toast that was requested but is not visible yet must not appear after it was dismissed.
    clearTimeout(showTimer.current);
    // A toast that is rendered but not measured yet would otherwise start to enter after the dismissal.
    if (!hasEntered.current) resetAfter(toastGeneration.value);
    else if (!isDismissing.value) startDismissAnimation();
  };

  const latest = useRef({ show: showToast, dismiss: dismissToast });
  latest.current = { show: showToast, dismiss: dismissToast };
  useEffect(() => {
    const unregister = registerToaster({
      show: (options) => latest.current.show(options),
      dismiss: () => latest.current.dismiss(),
    });
    return () => {
      unregister();
      clearTimeout(showTimer.current);
      clearTimeout(dismissTimer.current);
      const ended = asked.current;
      asked.current = undefined;
      ended?.onDismiss?.();
    };
  }, []);

  const moved = useAnimatedStyle(
    () => ({ transform: [{ translateY: translateYProgress.value + topOffset }] }),
    [topOffset],
  );

  return (
    <View pointerEvents="box-none" style={{ position: 'absolute', top: 0, ...MARGINS, zIndex: 1000 }}>
      {current ? (
        // Without a key, a busy phone may draw the next toast into the view of the last one. If that keeps its size, no
        // layout is reported, and the toast never enters.
        <GestureDetector key={current.number} gesture={swipe}>
          <Animated.View onLayout={onAnimatedViewLayout} style={moved}>
            <Toast {...current} />
          </Animated.View>
        </GestureDetector>
      ) : null}
    </View>
  );
}

/** The offset at which a toast of this height is completely above the screen, with its shadow. */
export function getHiddenTranslateY(height: number, topOffset: number): number {
  return -height - topOffset - 16;
}
