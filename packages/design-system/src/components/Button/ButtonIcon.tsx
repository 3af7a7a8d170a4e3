import { memo } from 'react';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { Icon } from '../Icon/Icon';
import { type IconColor, type IconName, type IconProps, IconSize } from '../Icon/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export const ButtonIconSize = { Sm: 'sm', Md: 'md', Lg: 'lg' } as const;
export type ButtonIconSize = (typeof ButtonIconSize)[keyof typeof ButtonIconSize];

const SIDE: Record<ButtonIconSize, number> = { sm: 24, md: 32, lg: 40 };
const GLYPH: Record<ButtonIconSize, IconSize> = { sm: IconSize.Sm, md: IconSize.Lg, lg: IconSize.Lg };

export type ButtonIconProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  iconName: IconName;
  size?: ButtonIconSize;
  iconProps?: Partial<IconProps> & { color?: IconColor };
  twClassName?: string;
  /** Names the button's action for screen readers. */
  accessibilityLabel: string;
};

export const ButtonIcon = memo(function ButtonIcon({
  iconName,
  size = ButtonIconSize.Md,
  iconProps,
  isDisabled,
  twClassName,
  style,
  ...props
}: ButtonIconProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  return (
    <Touchable
      {...props}
      isDisabled={isDisabled}
      drawnSize={SIDE[size]}
      style={[
        tw('items-center justify-center rounded-lg', isDisabled && 'opacity-50', twClassName),
        { width: SIDE[size], height: SIDE[size] },
        style,
      ]}
      pressedStyle={{ backgroundColor: colors['background-pressed'] }}
    >
      <Icon name={iconName} size={GLYPH[size]} {...iconProps} />
    </Touchable>
  );
});
