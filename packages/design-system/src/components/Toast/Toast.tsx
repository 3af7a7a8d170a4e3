import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { typography } from '../../tokens/typography';
import { useTextScale } from '../../useTextScale';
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
  /** Shows the severity's icon when there is no `startAccessory`. */
  severity?: ToastSeverity;
  /** An action below the text. */
  action?: ReactNode;
  /** Shown after the text, such as a close button. */
  endAccessory?: ReactNode;
  /** The end accessory is a text button: centred beside the text, or below it where the two do not fit. */
  hasTrailingTextButton?: boolean;
  /** The toast stays until it is swiped away, dismissed or replaced. */
  hasNoTimeout?: boolean;
  /** The time that the toast stays after its entry, if the default does not fit. */
  durationMs?: number;
  /** Called once the toast is gone, also when another one has replaced it. */
  onDismiss?: () => void;
  testID?: string;
};

const ICON: Record<ToastSeverity, IconName | undefined> = {
  default: undefined,
  success: 'Check',
  warning: 'Danger',
  danger: 'Error',
};
// The toast has the same background in both themes; these colours suit a white icon on it.
const GROUND: Record<ToastSeverity, string> = {
  default: 'transparent',
  success: '#13795b',
  warning: '#9a6200',
  danger: '#cf2f3f',
};

/** The width that a long word of the title needs at the normal text size. */
const WORD_WIDTH = 120;

/** A message of one or two lines about what has just happened. */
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
  const wordWidth = WORD_WIDTH * useTextScale();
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
      <View
        style={tw(
          'flex-1 flex-row gap-x-3 gap-y-2',
          isTopAligned ? 'items-start' : 'items-center',
          hasTrailingTextButton && 'flex-wrap',
        )}
      >
        <View style={[tw('shrink grow items-start'), { flexBasis: wordWidth }]}>
          {/* The text is read out as one element; the controls beside it stay reachable. */}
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
        {endAccessory ? <View style={tw(hasTrailingTextButton && 'shrink')}>{endAccessory}</View> : null}
      </View>
    </View>
  );
});
