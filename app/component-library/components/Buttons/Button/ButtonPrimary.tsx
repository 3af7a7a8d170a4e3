/*
 * Chooses the colours of a primary button from its state and the theme, then leaves the drawing to
 * `ButtonBase`.
 */
import { useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { ButtonBase } from './ButtonBase';
import { pickColors } from './pickColors';
import type { ButtonBaseProps } from './types';

export const BUTTONPRIMARY_TESTID = 'buttonprimary';

/** The one main button of a screen. */
export const ButtonPrimary = memo(function ButtonPrimary(props: ButtonBaseProps) {
  const theme = useThemeColors();
  // The first match wins: disabled, inverse, danger, default. A button that is both inverse and
  // danger therefore gets the plain inverse colours.
  const colors = props.isDisabled
    ? pickColors(theme, 'background-muted', 'background-muted', 'text-muted')
    : props.isInverse
      ? pickColors(theme, 'background-default', 'background-default-pressed', 'text-default')
      : props.isDanger
        ? pickColors(theme, 'error-default', 'error-default-pressed', 'error-inverse')
        : pickColors(theme, 'icon-default', 'icon-default-pressed', 'primary-inverse');
  // The test ID stands before the spread so that a caller can replace it; `colors` stands after
  // it.
  return <ButtonBase testID={BUTTONPRIMARY_TESTID} {...props} colors={colors} />;
});
