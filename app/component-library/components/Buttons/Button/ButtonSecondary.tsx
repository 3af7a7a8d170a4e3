/*
 * Chooses the colours of a secondary button from its state, adds an outline where one is needed,
 * and leaves the drawing to `ButtonBase`.
 */
import { useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { ButtonBase } from './ButtonBase';
import { pickColors } from './pickColors';
import type { ButtonBaseProps } from './types';

export const ButtonSecondary = memo(function ButtonSecondary({ style, ...props }: ButtonBaseProps) {
  const theme = useThemeColors();
  const { isDisabled, isInverse, isDanger } = props;
  // The pair of inverse and danger must be tested before either flag alone, or its own colours
  // would never be reached.
  const colors = isDisabled
    ? pickColors(theme, 'background-muted', 'background-muted', 'text-muted')
    : isInverse && isDanger
      ? pickColors(theme, 'background-default', 'background-default-pressed', 'error-default')
      : isInverse
        ? pickColors(theme, 'transparent', 'background-pressed', 'primary-inverse')
        : isDanger
          ? pickColors(theme, 'error-muted', 'error-muted', 'error-default')
          : pickColors(theme, 'background-muted', 'background-muted-pressed', 'text-default');
  // The outline takes the label's colour, so it turns muted with the label when the button is
  // disabled.
  const border = isInverse && !isDanger ? { borderWidth: 1, borderColor: colors.label } : undefined;
  return <ButtonBase {...props} colors={colors} style={[border, style]} />;
});
