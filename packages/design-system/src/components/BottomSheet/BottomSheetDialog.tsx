import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { type LayoutChangeEvent, Platform, useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { useInsets } from '../useInsets';
import { DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION } from './constants';
import { releaseTarget } from './releaseTarget';

type Callback = () => void;

export type BottomSheetDialogRef = {
  onOpenDialog(callback?: Callback): void;
  onCloseDialog(callback?: Callback): void;
};

export type BottomSheetDialogProps = {
  ref?: Ref<BottomSheetDialogRef>;
  children?: ReactNode;
  /** Off for a sheet that only its own buttons may close. */
  isInteractable?: boolean;
  onOpen?: Callback;
  /** The sheet has begun to close. */
  onWillClose?: Callback;
  /** The sheet lies wholly below the edge; `callbacks` are those of its close calls. */
  onClose?: (callbacks: Callback[]) => void;
  accessibilityLabel?: string;
  testID?: string;
};

const TIMING = { duration: DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION, easing: Easing.bezier(0.2, 0, 0, 1) };

/** The panel that comes from below, follows the finger and closes when it is drawn or flicked down. */
export function BottomSheetDialog({
  ref,
  children,
  isInteractable = true,
  onOpen,
  onWillClose,
  onClose,
  accessibilityLabel,
  testID,
}: BottomSheetDialogProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { top, bottom } = useInsets();
  const { height: windowHeight } = useWindowDimensions();
  const panel = useRef<View>(null);
  /** Set while an opening waits for the first layout. */
  const pendingOpen = useRef<{ callback?: Callback }>(undefined);
  const closeCallbacks = useRef<Callback[]>([]);
  const isClosing = useSharedValue(false);
  const isMeasured = useRef(false);

  const currentYOffset = useSharedValue(windowHeight);
  const topOfDialogYValue = useSharedValue(0);
  const bottomOfDialogYValue = useSharedValue(windowHeight);
  const gestureStartYOffset = useSharedValue(0);

  const opened = (callback?: Callback) => {
    onOpen?.();
    callback?.();
  };

  const onOpenDialog = (callback?: Callback) => {
    if (!isMeasured.current) {
      pendingOpen.current = { callback };
      return;
    }
    isClosing.value = false;
    closeCallbacks.current = [];
    currentYOffset.value = bottomOfDialogYValue.value;
    currentYOffset.value = withTiming(topOfDialogYValue.value, TIMING, () => {
      'worklet';
      scheduleOnRN(opened, callback);
    });
  };

  const closed = () => {
    // `onClose` may add a callback of its own, which runs with the others.
    const callbacks = closeCallbacks.current;
    onClose?.(callbacks);
    if (closeCallbacks.current === callbacks) closeCallbacks.current = [];
  };

  const onCloseDialog = (callback?: Callback) => {
    if (callback) closeCallbacks.current.push(callback);
    // A second press on a button that closes must not close what lies below as well.
    if (isClosing.value) return;
    isClosing.value = true;
    onWillClose?.();
    currentYOffset.value = withTiming(bottomOfDialogYValue.value, TIMING, (isFinished) => {
      'worklet';
      if (isFinished) scheduleOnRN(closed);
    });
  };

  useImperativeHandle(ref, () => ({ onOpenDialog, onCloseDialog }));

  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    bottomOfDialogYValue.value = nativeEvent.layout.height;
    isMeasured.current = true;
    const pending = pendingOpen.current;
    pendingOpen.current = undefined;
    if (pending) onOpenDialog(pending.callback);
  };

  const drag = Gesture.Pan()
    .enabled(isInteractable)
    // What lies in the sheet keeps its taps and its sideways swipes.
    .activeOffsetY([-8, 8])
    .failOffsetX([-24, 24])
    .onStart(() => {
      gestureStartYOffset.value = currentYOffset.value;
    })
    .onUpdate(({ translationY }) => {
      if (isClosing.value) return;
      const wanted = gestureStartYOffset.value + translationY;
      currentYOffset.value = Math.max(topOfDialogYValue.value, Math.min(wanted, bottomOfDialogYValue.value));
    })
    .onEnd(({ translationY, velocityY }) => {
      if (isClosing.value) return;
      const target = releaseTarget({
        position: gestureStartYOffset.value + translationY,
        velocity: velocityY,
        top: topOfDialogYValue.value,
        bottom: bottomOfDialogYValue.value,
      });
      if (target === bottomOfDialogYValue.value) scheduleOnRN(onCloseDialog);
      else currentYOffset.value = withTiming(topOfDialogYValue.value, TIMING);
    });

  // In a browser the keyboard goes on where the sheet is, and back to where it was.
  useEffect(() => {
    if (Platform.OS !== 'web') return;
    const before = document.activeElement as HTMLElement | null;
    (panel.current as unknown as HTMLElement | null)?.focus({ preventScroll: true });
    return () => before?.focus?.({ preventScroll: true });
  }, []);

  const moved = useAnimatedStyle(() => ({ transform: [{ translateY: currentYOffset.value }] }), []);

  return (
    <GestureDetector gesture={drag}>
      <Animated.View onLayout={onLayout} style={[{ maxHeight: windowHeight - Math.max(top, 36) - 24 }, moved]}>
        <View
          ref={panel}
          testID={testID}
          role="dialog"
          aria-modal
          accessibilityViewIsModal
          accessibilityLabel={accessibilityLabel}
          {...(Platform.OS === 'web' && { tabIndex: -1 })}
          style={[
            tw('shrink overflow-hidden pt-3'),
            {
              backgroundColor: colors['background-elevated1'],
              borderTopLeftRadius: layout.radius.sheet,
              borderTopRightRadius: layout.radius.sheet,
              paddingBottom: Math.max(bottom + 16, 32),
            },
            // The sheet as a whole takes the focus only so that the next key press lands in it.
            Platform.OS === 'web' && ({ outlineStyle: 'none' } as object),
          ]}
        >
          <View
            style={[tw('h-1 w-9 self-center rounded-full'), { backgroundColor: colors['tick-default'] }]}
            aria-hidden
          />
          {children}
        </View>
      </Animated.View>
    </GestureDetector>
  );
}
