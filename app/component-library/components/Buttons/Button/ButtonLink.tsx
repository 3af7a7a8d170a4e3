/*
 * Draws a link in one of two ways: as plain text, or through `ButtonBase` with a transparent fill
 * when it has an explicit size or is loading.
 */
import { TextButton, type TextColor, useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { ButtonBase } from './ButtonBase';
import { type ButtonBaseProps, ButtonSize, ButtonWidthTypes } from './types';

export const DEFAULT_BUTTONLINK_SIZE = ButtonSize.Auto;

/** A text button. With an explicit `size` it is as high as other buttons. */
export const ButtonLink = memo(function ButtonLink({ size = DEFAULT_BUTTONLINK_SIZE, ...props }: ButtonBaseProps) {
  const theme = useThemeColors();
  // Disabled comes before danger, so a disabled danger link is muted, not red.
  const color: TextColor = props.isDisabled ? 'text-muted' : props.isDanger ? 'error-default' : 'primary-default';
  // A loading link leaves this branch even at `Auto`, because `ButtonBase` is what receives
  // `loading` for the spinner.
  if (size === ButtonSize.Auto && !props.loading) {
    // These props are taken out so that `rest` does not carry them to `TextButton`; `isInverse`
    // has no effect on a link.
    const { label, isDanger, isInverse, loading, width, style, ...rest } = props;
    return (
      <TextButton
        {...rest}
        textProps={isDanger ? { color } : undefined}
        style={[
          width === ButtonWidthTypes.Full ? { justifyContent: 'center' } : { alignSelf: 'flex-start' },
          typeof width === 'number' && { width },
          style,
        ]}
      >
        {label}
      </TextButton>
    );
  }
  const colors = {
    fill: 'transparent',
    fillPressed: theme['background-pressed'] ?? '',
    label: theme[color] ?? '',
    labelPressed: theme[props.isDanger ? 'error-alternative' : 'primary-alternative'],
  };
  return <ButtonBase {...props} size={size} colors={colors} />;
});
