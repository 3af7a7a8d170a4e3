import { type ReactNode, useEffect } from 'react';
import { Platform, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { AnimationDuration } from '../../tokens/AnimationDuration';
import { layout } from '../../tokens/layout';
import { TextOrChildren } from '../Box/TextOrChildren';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { useInsets } from '../useInsets';
import { FOCUSED_PANEL_STYLE, useModalPanel } from '../useModalPanel';
import { useWayOut } from '../useWayOut';

export type DialogProps = {
  title: string;
  description?: ReactNode;
  /** The buttons. */
  children: ReactNode;
  /** Called on Back, Escape or a press beside the dialog. Without it, only the buttons close the dialog. */
  onDismiss?: () => void;
  testID?: string;
};

/** A question in the middle of the screen, over a backdrop. It fills its parent. */
export function Dialog({ title, description, children, onDismiss, testID }: DialogProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { top, bottom } = useInsets();
  const panel = useModalPanel({ isOpen: true, name: title });
  useWayOut({ isOpen: true, onLeave: onDismiss });

  const opacity = useSharedValue(0);
  useEffect(() => {
    opacity.value = withTiming(1, { duration: AnimationDuration.Fast });
  }, [opacity]);
  const faded = useAnimatedStyle(() => ({ opacity: opacity.value }), []);

  return (
    <Animated.View
      style={[
        StyleSheet.absoluteFill,
        tw('z-10 justify-center px-4'),
        // Enlarged text needs all the height that the phone has.
        { paddingTop: Math.max(top, 16), paddingBottom: Math.max(bottom, 16) },
        faded,
      ]}
    >
      <Pressable
        style={[StyleSheet.absoluteFill, { backgroundColor: colors['overlay-default'] }]}
        onPress={onDismiss}
        accessible={false}
        {...(Platform.OS === 'web' && { tabIndex: -1 })}
      />
      <View
        {...panel}
        role="alertdialog"
        accessibilityLabel={title}
        testID={testID}
        style={[
          tw('shrink gap-6 p-6'),
          { backgroundColor: colors['background-elevated1'], borderRadius: layout.radius.sheet },
          FOCUSED_PANEL_STYLE,
        ]}
      >
        <ScrollView style={{ flexGrow: 0 }} contentContainerStyle={tw('gap-2')} persistentScrollbar>
          <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
            {title}
          </Text>
          <TextOrChildren textProps={{ color: TextColor.TextAlternative }}>{description}</TextOrChildren>
        </ScrollView>
        {children}
      </View>
    </Animated.View>
  );
}
