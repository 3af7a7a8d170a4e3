import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { typography } from '../../tokens/typography';
import { TextOrChildren } from '../Box/TextOrChildren';
import { GlyphDrawing } from '../Icon/GlyphDrawing';
import type { IconName } from '../Icon/types';
import { TextColor, TextVariant } from '../Text/types';
import { shouldTopAlignToastContent } from './shouldTopAlignToastContent';
import { useLineCount } from './useLineCount';

export const ToastSeverity = {
  Default: 'default',
  Success: 'success',
  Warning: 'warning',
  Danger: 'danger',
} as const;
export type ToastSeverity = (typeof ToastSeverity)[keyof typeof ToastSeverity];

export type ToastOptions = {
  title?: ReactNode;
  description?: ReactNode;
  startAccessory?: ReactNode;
  /** Draws the severity's icon where there is no `startAccessory`. */
  severity?: ToastSeverity;
  /** What can be done about it, below the words. */
  action?: ReactNode;
  /** After the words, such as a close button. */
  endAccessory?: ReactNode;
  /** The end accessory is a word to press, which stands in the middle however tall the toast is. */
  hasTrailingTextButton?: boolean;
  /** The toast stays until it is swiped away, dismissed or replaced. */
  hasNoTimeout?: boolean;
  /** How long it stays once it has arrived, where the usual time does not fit. */
  durationMs?: number;
  /** Called once it is gone, whether it has left or another toast has taken its place. */
  onDismiss?: () => void;
  testID?: string;
};

const ICON: Record<ToastSeverity, IconName | undefined> = {
  default: undefined,
  success: 'Check',
  warning: 'Danger',
  danger: 'Error',
};
// The card has one dark and one light form; these grounds carry a white icon on both.
const GROUND: Record<ToastSeverity, string> = {
  default: 'transparent',
  success: '#13795b',
  warning: '#9a6200',
  danger: '#cf2f3f',
};

/** One toast: what has just happened, in one or two lines. */
export const Toast = memo(function Toast({
  title,
  description,
  startAccessory,
  severity = ToastSeverity.Default,
  action,
  endAccessory,
  hasTrailingTextButton = false,
  testID,
}: ToastOptions) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const icon = ICON[severity];
  const [titleLineCount, onTitleLayout] = useLineCount(typography.sBodyMD.lineHeight);
  const [descriptionLineCount, onDescriptionLayout] = useLineCount(typography.sBodySM.lineHeight);
  const isTopAligned = shouldTopAlignToastContent({
    titleLineCount,
    descriptionLineCount,
    hasDescription: Boolean(description),
    hasActionButton: Boolean(action),
    hasTrailingTextButton,
  });
  return (
    <View
      style={[
        tw('flex-row gap-3 rounded-2xl px-4 py-2.5', isTopAligned ? 'items-start' : 'items-center'),
        { backgroundColor: colors['icon-default'], minHeight: layout.button },
      ]}
    >
      {startAccessory ??
        (icon ? (
          <View
            style={[tw('h-10 w-10 items-center justify-center rounded-full'), { backgroundColor: GROUND[severity] }]}
          >
            <GlyphDrawing name={icon} size={20} color="#ffffff" />
          </View>
        ) : null)}
      <View style={tw('flex-1 items-start')}>
        {/* Read out as one; the controls beside it stay within reach. */}
        <View accessible role="status" aria-live="polite" testID={testID}>
          <View onLayout={onTitleLayout}>
            <TextOrChildren
              textProps={{
                variant: TextVariant.BodyMd,
                fontWeight: FontWeight.Medium,
                color: TextColor.PrimaryInverse,
              }}
            >
              {title}
            </TextOrChildren>
          </View>
          <View onLayout={onDescriptionLayout}>
            <TextOrChildren
              textProps={{ variant: TextVariant.BodySm, color: TextColor.PrimaryInverse, style: { opacity: 0.8 } }}
            >
              {description}
            </TextOrChildren>
          </View>
        </View>
        {action ? <View style={tw('mt-2')}>{action}</View> : null}
      </View>
      {endAccessory}
    </View>
  );
});
