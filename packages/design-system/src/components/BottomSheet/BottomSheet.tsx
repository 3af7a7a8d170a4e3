import { type ReactNode, type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { KeyboardAvoidingView, Platform, Pressable, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { useInsets } from '../useInsets';
import { useWayOut } from '../useWayOut';
import { BottomSheetDialog, type BottomSheetDialogRef, roomAbove } from './BottomSheetDialog';
import { DEFAULT_OVERLAY_ANIMATION_DURATION } from './constants';

export type BottomSheetRef = {
  onOpenBottomSheet(callback?: () => void): void;
  /** Closes the sheet and then runs the callback. */
  onCloseBottomSheet(callback?: () => void): void;
};

export type BottomSheetProps = {
  ref?: Ref<BottomSheetRef>;
  children?: ReactNode;
  /** Called when a sheet that is a route of its own has closed. */
  goBack?: () => void;
  onClose?: (hasCallback: boolean) => void;
  onOpen?: () => void;
  /** False when only the sheet's own buttons may close it. */
  isInteractable?: boolean;
  /** For content that may be taller than the screen and has no list of its own. */
  isScrollable?: boolean;
  accessibilityLabel?: string;
  testID?: string;
  /** The test id of the backdrop, which closes the sheet. */
  backdropTestID?: string;
};

/** A sheet over a backdrop. It opens when it is mounted and fills its parent. */
export function BottomSheet({
  ref,
  children,
  goBack,
  onClose,
  onOpen,
  isInteractable = true,
  isScrollable,
  accessibilityLabel,
  testID,
  backdropTestID,
}: BottomSheetProps) {
  const tw = useTailwind();
  const { top } = useInsets();
  const colors = useThemeColors();
  const dialog = useRef<BottomSheetDialogRef>(null);
  const [isOpen, setIsOpen] = useState(true);
  const shade = useSharedValue(0);

  const open = (callback?: () => void) => {
    setIsOpen(true);
    shade.value = withTiming(1, { duration: DEFAULT_OVERLAY_ANIMATION_DURATION });
    dialog.current?.onOpenDialog(callback);
  };
  const close = (callback?: () => void) => dialog.current?.onCloseDialog(callback);

  useImperativeHandle(ref, () => ({ onOpenBottomSheet: open, onCloseBottomSheet: close }));

  const openAtFirst = useEffectEvent(open);
  useEffect(() => openAtFirst(), []);

  useWayOut({ isOpen, onLeave: isInteractable ? close : undefined });

  const shaded = useAnimatedStyle(() => ({ opacity: shade.value }), []);

  return (
    <View
      style={[StyleSheet.absoluteFill, tw('z-10 justify-end overflow-hidden')]}
      pointerEvents={isOpen ? 'auto' : 'none'}
      aria-hidden={!isOpen}
      // A closed sheet may stay mounted: the keyboard must not reach its buttons below the edge of the screen.
      {...(Platform.OS === 'web' && { inert: !isOpen })}
    >
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: colors['overlay-default'] }, shaded]}>
        <Pressable
          style={StyleSheet.absoluteFill}
          onPress={isInteractable ? () => close() : undefined}
          accessible={false}
          testID={backdropTestID}
          {...(Platform.OS === 'web' && { tabIndex: -1 })}
        />
      </Animated.View>
      {/* A tall sheet shrinks above the keyboard, so that its header stays visible. */}
      <KeyboardAvoidingView
        behavior="padding"
        pointerEvents="box-none"
        style={[tw('shrink justify-end'), { paddingTop: roomAbove(top) }]}
      >
        <BottomSheetDialog
          ref={dialog}
          testID={testID}
          accessibilityLabel={accessibilityLabel}
          isInteractable={isInteractable}
          isScrollable={isScrollable}
          isOpen={isOpen}
          onOpen={onOpen}
          onWillClose={() => {
            shade.value = withTiming(0, { duration: DEFAULT_OVERLAY_ANIMATION_DURATION });
          }}
          onClose={(hasCallback) => {
            setIsOpen(false);
            goBack?.();
            onClose?.(hasCallback);
          }}
        >
          {children}
        </BottomSheetDialog>
      </KeyboardAvoidingView>
    </View>
  );
}
