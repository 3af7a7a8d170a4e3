/*
 * Draws a square button that holds only an icon. The one `size` prop sets the side of the square,
 * the size reported to `Touchable` and, through a lookup, the icon inside.
 */
import { Touchable, useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { Icon, IconColor, IconSize } from '../../Icons/Icon';
import { type ButtonIconProps, ButtonIconSizes } from './types';

export const DEFAULT_BUTTONICON_SIZE = ButtonIconSizes.Md;
export const DEFAULT_BUTTONICON_ICONCOLOR = IconColor.Default;

/**
 * Typed as a full `Record`, so a new button size does not compile until it has an icon size.
 */
export const ICONSIZE_BY_BUTTONICONSIZE: Record<ButtonIconSizes, IconSize> = {
  [ButtonIconSizes.Xs]: IconSize.Sm,
  [ButtonIconSizes.Sm]: IconSize.Md,
  [ButtonIconSizes.Md]: IconSize.Lg,
  [ButtonIconSizes.Lg]: IconSize.Xl,
};

export const ButtonIcon = memo(function ButtonIcon({
  iconName,
  iconColor = DEFAULT_BUTTONICON_ICONCOLOR,
  size = DEFAULT_BUTTONICON_SIZE,
  isDisabled,
  style,
  ...props
}: ButtonIconProps) {
  const colors = useThemeColors();
  // Sizes are strings of points: `Md` is '32', which gives a side of 32 and an `Lg` icon.
  const side = Number(size);
  return (
    <Touchable
      {...props}
      isDisabled={isDisabled}
      drawnSize={side}
      style={[
        { width: side, height: side, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
        isDisabled && { opacity: 0.5 },
        style,
      ]}
      pressedStyle={{ backgroundColor: colors['background-pressed'] }}
    >
      <Icon name={iconName} size={ICONSIZE_BY_BUTTONICONSIZE[size]} color={iconColor} />
    </Touchable>
  );
});
