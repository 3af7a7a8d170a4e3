import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { type LayoutChangeEvent, useWindowDimensions, View } from 'react-native';
// The platform's own scroll view would lose its drags to the sheet's gesture.
import { Gesture, GestureDetector, ScrollView } from 'react-native-gesture-handler';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { useInsets } from '../useInsets';
import { FOCUSED_PANEL_STYLE, useModalPanel } from '../useModalPanel';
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
  /** False when only the sheet's own buttons may close it. */
  isInteractable?: boolean;
  /**
   * For content without a list of its own: on a small phone, or with enlarged text, its buttons lie below the edge of
   * the screen.
   */
  isScrollable?: boolean;
  /** False while the closed sheet stays mounted below the edge of the screen. */
  isOpen?: boolean;
  onOpen?: Callback;
  onWillClose?: Callback;
  /** Called when the sheet is completely hidden, before the callback that was passed when closing it. */
  onClose?: (hasCallback: boolean) => void;
  accessibilityLabel?: string;
  testID?: string;
};

const TIMING = { duration: DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION, easing: Easing.bezier(0.2, 0, 0, 1) };

/** The space that stays free above the tallest sheet. */
export const roomAbove = (topInset: number) => Math.max(topInset, 36) + 24;

/**
 * The panel of a sheet. It slides up from the bottom, follows the finger and closes when it is dragged or flicked
 * down.
 */
export function BottomSheetDialog({
  ref,
  children,
  isInteractable = true,
  isScrollable = false,
  isOpen = true,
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
  const panel = useModalPanel({ isOpen, name: accessibilityLabel });
  /** Set while an opening waits for the first layout. */
  const pendingOpen = useRef<{ callback?: Callback }>(undefined);
  const afterClose = useRef<Callback>(undefined);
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
    afterClose.current = undefined;
    currentYOffset.value = bottomOfDialogYValue.value;
    currentYOffset.value = withTiming(topOfDialogYValue.value, TIMING, () => {
      'worklet';
      scheduleOnRN(opened, callback);
    });
  };

  const closed = () => {
    onClose?.(afterClose.current !== undefined);
    // Read after `onClose`, which may have set a callback.
    const callback = afterClose.current;
    afterClose.current = undefined;
    callback?.();
  };

  const onCloseDialog = (callback?: Callback) => {
    // A second press during the closing animation must neither run the callback twice nor close the layer below as
    // well.
    afterClose.current ??= callback;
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
    // Lets taps and sideways swipes through to the content. On Android a list starts to scroll after 8 points, and
    // not at all if the sheet has taken the gesture first.
    .activeOffsetY(24)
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

  const moved = useAnimatedStyle(() => ({ transform: [{ translateY: currentYOffset.value }] }), []);

  return (
    <GestureDetector gesture={drag}>
      <Animated.View onLayout={onLayout} style={[{ maxHeight: windowHeight - roomAbove(top), flexShrink: 1 }, moved]}>
        <View
          {...panel}
          testID={testID}
          role="dialog"
          accessibilityLabel={accessibilityLabel}
          style={[
            tw('shrink overflow-hidden pt-3'),
            {
              backgroundColor: colors['background-elevated1'],
              borderTopLeftRadius: layout.radius.sheet,
              borderTopRightRadius: layout.radius.sheet,
              paddingBottom: Math.max(bottom + 16, 32),
            },
            FOCUSED_PANEL_STYLE,
          ]}
        >
          <View
            style={[tw('h-1 w-9 self-center rounded-full'), { backgroundColor: colors['tick-default'] }]}
            aria-hidden
          />
          {isScrollable ? (
            <ScrollView
              style={{ flexGrow: 0 }}
              keyboardShouldPersistTaps="handled"
              showsVerticalScrollIndicator={false}
            >
              {children}
            </ScrollView>
          ) : (
            children
          )}
        </View>
      </Animated.View>
    </GestureDetector>
  );
}
