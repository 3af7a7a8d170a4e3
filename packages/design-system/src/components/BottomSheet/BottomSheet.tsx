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
  /** Called when the sheet has closed: the way back from a sheet that is a screen of its own. */
  goBack?: () => void;
  /** Called when the sheet has closed. */
  onClose?: (hasCallback: boolean) => void;
  onOpen?: () => void;
  /** Off for a sheet that only its own buttons may close. */
  isInteractable?: boolean;
  /** For content without a list of its own, which may be taller than the screen. */
  isScrollable?: boolean;
  accessibilityLabel?: string;
  testID?: string;
  /** Of the shade, which closes the sheet. */
  backdropTestID?: string;
};

/** A sheet over a shade, which keeps in sight what is behind it. It opens when it is mounted and fills its parent. */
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
      // A closed sheet may stay mounted: the keyboard must not reach its buttons below the edge.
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
      {/* Above the keyboard a tall sheet gets shorter, so that its head stays in sight. */}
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
