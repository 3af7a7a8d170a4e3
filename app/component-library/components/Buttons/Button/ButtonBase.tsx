/*
 * Turns the library's own button props into those of the design system's button, which does the
 * drawing. The variants pass their `colors` through here untouched, while `isDanger` and
 * `isInverse` are dropped because the variant has already turned them into colours.
 */
import {
  type ButtonColors,
  ButtonBase as DrawnButton,
  ButtonBaseSize as DrawnSize,
  type TextProps,
} from '@nembra/design-system';
import { memo } from 'react';
import { type ButtonBaseProps, ButtonSize, ButtonWidthTypes } from './types';

export const DEFAULT_BUTTONBASE_SIZE = ButtonSize.Md;
export const DEFAULT_BUTTONBASE_WIDTH = ButtonWidthTypes.Auto;

const DRAWN_SIZE: Record<ButtonSize, DrawnSize> = {
  [ButtonSize.Auto]: DrawnSize.Md,
  [ButtonSize.Sm]: DrawnSize.Sm,
  [ButtonSize.Md]: DrawnSize.Md,
  [ButtonSize.Lg]: DrawnSize.Lg,
};
const BARE = { minHeight: 0, paddingHorizontal: 0, paddingVertical: 0, borderRadius: 0 };

/** The base of all buttons in the library. Each variant sets its colours. */
export const ButtonBase = memo(function ButtonBase({
  label,
  size = DEFAULT_BUTTONBASE_SIZE,
  width = DEFAULT_BUTTONBASE_WIDTH,
  loading,
  isDanger: _isDanger,
  isInverse: _isInverse,
  style,
  ...props
}: ButtonBaseProps & { colors?: ButtonColors; textProps?: Partial<TextProps> }) {
  // The mapped props come after the spread so that they win. `Auto` is drawn as `Md` and then
  // stripped of height and padding by `BARE`; the caller's `style` is last and can override both.
  return (
    <DrawnButton
      {...props}
      size={DRAWN_SIZE[size]}
      isFullWidth={width === ButtonWidthTypes.Full}
      isLoading={loading}
      style={[size === ButtonSize.Auto && BARE, typeof width === 'number' && { width }, style]}
    >
      {label}
    </DrawnButton>
  );
});
