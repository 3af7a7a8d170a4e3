/*
 * Wraps a page in a pan gesture that is activated by hand, so that touches meant for the page can
 * still reach it. A touch gets a candidate type when it lands, is taken or given up as it moves,
 * drives the arrows or the reload disc through shared values, and takes effect on release if it
 * went far enough. The callbacks run on the UI thread and use the functions of the rules module;
 * navigation, analytics and haptics are scheduled on the React Native thread.
 */
import { Icon, IconSize, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { ImpactMoment, playImpact } from '~/util/haptics';
import {
  beginGesture,
  decideTouch,
  type GestureType,
  isComplete,
  MOST_PULL,
  PULL_MOVE_ACTIVATION,
  PULL_THRESHOLD,
  SCROLL_TOP_THRESHOLD,
  SWIPE_THRESHOLD,
} from './rules';

/** The space between the edge and the gesture arrows. Outside the edge they would make the page scrollable. */
const EDGE_ROOM = 12;
const RESET = { duration: 200 };

type GestureWebViewWrapperProps = {
  children: ReactNode;
  /** The page's scroll position. */
  scrollOffset: SharedValue<number>;
  canGoBack: boolean;
  canGoForward: boolean;
  onGoBack(): void;
  onGoForward(): void;
  onReload(): void;
};

/** A swipe from the left or right edge moves through the page's history, and a pull at its top reloads it. */
export function GestureWebViewWrapper({ children, scrollOffset, ...page }: GestureWebViewWrapperProps) {
  const tw = useTailwind();
  const { width } = useWindowDimensions();
  const { trackEvent, createEventBuilder } = useAnalytics();
  // The candidate or active gesture, null if there is none. A pull goes from pending_refresh to
  // refresh once it is taken; a swipe keeps its type, and direction records that it was taken.
  const type = useSharedValue<GestureType>(null);
  // Where and when the finger landed. Moves are measured from here, and so is the reported
  // duration.
  const start = useSharedValue({ x: 0, y: 0, at: 0 });
  const swipeProgress = useSharedValue(0);
  const pullProgress = useSharedValue(0);
  const direction = useSharedValue<'back' | 'forward' | null>(null);
  // Limits the haptic to one per touch, although onUpdate runs many times during a pull.
  const hasPlayed = useSharedValue(false);

  function handleSwipeNavigation(to: 'back' | 'forward', distance: number, durationMs: number): void {
    // The worklets do not consult the history, so a swipe with nowhere to go ends here, without an
    // event or a haptic.
    if (to === 'back' ? !page.canGoBack : !page.canGoForward) return;
    if (to === 'back') page.onGoBack();
    else page.onGoForward();
    const event = to === 'back' ? KestlyticsEvents.BROWSER_SWIPE_BACK : KestlyticsEvents.BROWSER_SWIPE_FORWARD;
    const properties = { swipe_distance: distance, swipe_duration: durationMs };
    trackEvent(createEventBuilder(event).addProperties(properties).build());
    void playImpact(ImpactMoment.PageNavigation);
  }
  const playPull = () => void playImpact(ImpactMoment.PullToRefreshEngage);
  // Taken out of page so that the onEnd worklet captures this function alone.
  const { onReload } = page;

  const gesture = Gesture.Pan()
    .manualActivation(true)
    .onTouchesDown(({ allTouches: [touch], numberOfTouches }, manager) => {
      // A second finger fails the gesture, which leaves touches with two fingers to the page.
      if (!touch || numberOfTouches > 1) return manager.fail();
      start.set({ x: touch.x, y: touch.y, at: Date.now() });
      // The edges are tested before the pull zone, so a touch in the top left corner, at x 5 and y
      // 10, starts a back swipe and not a pull.
      type.set(beginGesture(touch, { width, scrollY: scrollOffset.get() }));
      if (type.get() === null) manager.fail();
    })
    .onTouchesMove(({ allTouches: [touch] }, manager) => {
      const now = type.get();
      // A gesture that was taken is not judged again. decideTouch has no case for refresh and
      // would treat it as a swipe, so a pull straight down would be given up.
      if (now === 'refresh' || direction.get()) return;
      const { x, y } = start.get();
      const decision = touch ? decideTouch(now, { x: touch.x - x, y: touch.y - y }) : 'leave';
      // On wait neither branch runs, and the next move decides.
      if (decision === 'leave') {
        type.set(null);
        manager.fail();
      } else if (decision === 'take') {
        if (now === 'pending_refresh') type.set('refresh');
        else direction.set(now === 'back' ? 'back' : 'forward');
        manager.activate();
      }
    })
    .onUpdate(({ translationX, translationY }) => {
      const now = type.get();
      if (now === 'back' || now === 'forward') {
        const inward = now === 'back' ? translationX : -translationX;
        // Runs from 0 to 1 at the distance that completes the swipe. With a width of 400 that is
        // 120 points, so 60 points inward give 0.5, and a move outward stays at 0.
        swipeProgress.set(Math.max(0, Math.min(1, inward / (width * SWIPE_THRESHOLD))));
      } else if (now === 'refresh' && translationY < 0) {
        // The user has pushed the page back up to cancel.
        type.set(null);
        // With the type null, isComplete is false on release, and pulling down again in the same
        // touch does not revive the reload.
        pullProgress.set(withTiming(0, RESET));
      } else if (now === 'refresh') {
        if (translationY > PULL_MOVE_ACTIVATION && !hasPlayed.get()) {
          hasPlayed.set(true);
          scheduleOnRN(playPull);
        }
        // 40 points give 0.5 and 80 give 1, where release reloads. Beyond 120 points the value
        // stays at 1.5.
        pullProgress.set(Math.min(MOST_PULL, translationY / PULL_THRESHOLD));
      }
    })
    .onEnd(({ translationX, translationY }) => {
      // The type is still set here because onFinalize, which clears it, runs after onEnd.
      const now = type.get();
      if (!isComplete(now, { x: translationX, y: translationY }, width)) return;
      if (now === 'refresh') scheduleOnRN(onReload);
      else if (now === 'back' || now === 'forward') {
        scheduleOnRN(handleSwipeNavigation, now, Math.abs(translationX), Date.now() - start.get().at);
      }
    })
    .onFinalize(() => {
      // Runs for failed touches as well as finished ones, so the next touch starts from a clean
      // state.
      type.set(null);
      direction.set(null);
      hasPlayed.set(false);
      swipeProgress.set(withTiming(0, RESET));
      pullProgress.set(withTiming(0, RESET));
    });

  const pullStyle = useAnimatedStyle(() => {
    const isAtTop = scrollOffset.get() <= SCROLL_TOP_THRESHOLD;
    // At 0 the disc sits 80 points above its place, at 1 it is in place and turned by 180 degrees,
    // and at 1.5 it is 40 points below and turned by 270.
    const progress = pullProgress.get();
    return {
      display: isAtTop ? 'flex' : 'none',
      opacity: isAtTop ? Math.min(1, progress) : 0,
      transform: [{ translateY: progress * PULL_THRESHOLD - PULL_THRESHOLD }, { rotate: `${progress * 180}deg` }],
    };
  });
  // The arrow slides from 12 points left of its place to its place as progress goes from 0 to 1.
  // The forward arrow mirrors this.
  const backStyle = useAnimatedStyle(() => ({
    opacity: direction.get() === 'back' ? swipeProgress.get() : 0,
    transform: [{ translateX: (swipeProgress.get() - 1) * EDGE_ROOM }],
  }));
  const forwardStyle = useAnimatedStyle(() => ({
    opacity: direction.get() === 'forward' ? swipeProgress.get() : 0,
    transform: [{ translateX: (1 - swipeProgress.get()) * EDGE_ROOM }],
  }));
  const disc = tw('absolute h-11 w-11 items-center justify-center rounded-full bg-section');

  return (
    <GestureDetector gesture={gesture}>
      <View style={tw('flex-1 overflow-hidden')} collapsable={false}>
        {children}
        <View pointerEvents="none" style={tw('absolute bottom-0 left-0 right-0 top-0 items-center justify-center')}>
          <Animated.View style={[disc, { top: 16 }, pullStyle]}>
            <Icon name="Refresh" size={IconSize.Md} />
          </Animated.View>
          <Animated.View style={[disc, { left: EDGE_ROOM }, backStyle]}>
            <Icon name="ArrowLeft" size={IconSize.Md} />
          </Animated.View>
          <Animated.View style={[disc, { right: EDGE_ROOM }, forwardStyle]}>
            <Icon name="ArrowRight" size={IconSize.Md} />
          </Animated.View>
        </View>
      </View>
    </GestureDetector>
  );
}
