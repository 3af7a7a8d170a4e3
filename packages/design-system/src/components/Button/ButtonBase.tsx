import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { hasOnlyText } from '../Box/TextOrChildren';
import { GlyphDrawing } from '../Icon/GlyphDrawing';
import { pointsByIconSize } from '../Icon/Icon';
import { IconSize } from '../Icon/types';
import { Spinner } from '../Spinner/Spinner';
import { Text } from '../Text/Text';
import { TextVariant } from '../Text/types';
import { Touchable } from '../Touchable/Touchable';
import { type ButtonBaseProps, ButtonBaseSize, type ButtonColors } from './types';

// Minimum heights, so that the button grows with enlarged text.
export const TWCLASSMAP_BUTTONBASE_SIZE_DIMENSION: Record<ButtonBaseSize, string> = {
  [ButtonBaseSize.Sm]: 'min-h-9',
  [ButtonBaseSize.Md]: 'min-h-12',
  [ButtonBaseSize.Lg]: 'min-h-14',
};

const PADDING: Record<ButtonBaseSize, string> = {
  [ButtonBaseSize.Sm]: 'rounded-lg px-3 py-1 gap-1.5',
  [ButtonBaseSize.Md]: 'rounded-xl px-4 py-2 gap-2',
  [ButtonBaseSize.Lg]: 'rounded-xl px-4 py-3 gap-2',
};

/** The shape and behaviour of every button; the caller passes the colours. */
export const ButtonBase = memo(function ButtonBase({
  children,
  size = ButtonBaseSize.Lg,
  colors,
  isDisabled,
  isLoading,
  isFullWidth,
  startIconName,
  endIconName,
  startAccessory,
  endAccessory,
  iconProps,
  textProps,
  twClassName,
  style,
  ...props
}: ButtonBaseProps) {
  const tw = useTailwind();
  const theme = useThemeColors();
  const shown: ButtonColors = colors ?? {
    fill: theme['background-muted'] ?? '',
    fillPressed: theme['background-muted-pressed'] ?? '',
    label: theme['text-default'] ?? '',
  };
  const isSmall = size === ButtonBaseSize.Sm;

  return (
    <Touchable
      {...props}
      isDisabled={isDisabled || isLoading}
      aria-busy={isLoading || undefined}
      drawnSize={isSmall ? 36 : undefined}
      style={[
        tw(
          'flex-row items-center justify-center',
          isFullWidth ? 'self-stretch' : 'self-start',
          TWCLASSMAP_BUTTONBASE_SIZE_DIMENSION[size],
          PADDING[size],
        ),
        { backgroundColor: shown.fill },
        tw(twClassName),
        style,
      ]}
      pressedStyle={{ backgroundColor: shown.fillPressed }}
    >
      {(isPressed) => {
        const color = (isPressed && shown.labelPressed) || shown.label;
        const icon = { size: pointsByIconSize[isSmall ? IconSize.Sm : IconSize.Md], color, ...drawingProps(iconProps) };
        const hidden = isLoading && { opacity: 0 };
        return (
          <>
            {startIconName ? <GlyphDrawing name={startIconName} {...icon} style={hidden} /> : startAccessory}
            {hasOnlyText(children) ? (
              <Text
                variant={isSmall ? TextVariant.ButtonLabelMd : TextVariant.ButtonLabelLg}
                fontWeight={FontWeight.Bold}
                {...textProps}
                style={[{ color, textAlign: 'center', flexShrink: 1, minWidth: 0 }, hidden, textProps?.style]}
              >
                {children}
              </Text>
            ) : (
              children
            )}
            {endIconName ? <GlyphDrawing name={endIconName} {...icon} style={hidden} /> : endAccessory}
            {isLoading ? (
              <View style={[StyleSheet.absoluteFill, tw('items-center justify-center')]}>
                <Spinner spinnerIconProps={{ style: { color } }} />
              </View>
            ) : null}
          </>
        );
      }}
    </Touchable>
  );
});

function drawingProps({ size, testID }: ButtonBaseProps['iconProps'] = {}) {
  return { ...(size && { size: pointsByIconSize[size] }), ...(testID && { testID }) };
}
