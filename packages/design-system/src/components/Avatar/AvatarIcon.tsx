/*
 * Shows an icon on a tinted ground in the avatar frame. The severity selects the ground and the
 * icon colour as a pair, and the avatar size selects the icon size.
 */
import { Icon } from '../Icon/Icon';
import { IconColor, type IconName, type IconSize } from '../Icon/types';
import { AvatarBase, type AvatarBaseProps, AvatarBaseSize } from './AvatarBase';

/**
 * Icon sizes do not follow avatar sizes one to one: `sm` and `md` avatars share the `sm` icon.
 */
const GLYPH: Record<AvatarBaseSize, IconSize> = { xs: 'xs', sm: 'sm', md: 'sm', lg: 'md', xl: 'lg' };

export const AvatarIconSeverity = {
  Neutral: 'neutral',
  Info: 'info',
  Success: 'success',
  Warning: 'warning',
  Danger: 'danger',
} as const;
export type AvatarIconSeverity = (typeof AvatarIconSeverity)[keyof typeof AvatarIconSeverity];

const LOOK: Record<AvatarIconSeverity, { ground: string; color: IconColor }> = {
  neutral: { ground: 'bg-muted', color: IconColor.IconDefault },
  info: { ground: 'bg-primary-muted', color: IconColor.PrimaryDefault },
  success: { ground: 'bg-success-muted', color: IconColor.SuccessDefault },
  warning: { ground: 'bg-warning-muted', color: IconColor.WarningDefault },
  danger: { ground: 'bg-error-muted', color: IconColor.ErrorDefault },
};

export type AvatarIconProps = Omit<AvatarBaseProps, 'children' | 'fallbackText' | 'fallbackTextProps'> & {
  iconName: IconName;
  severity?: AvatarIconSeverity;
};

/** An icon in the shape of an avatar. */
export function AvatarIcon({
  iconName,
  severity = AvatarIconSeverity.Neutral,
  size = AvatarBaseSize.Lg,
  twClassName = '',
  ...props
}: AvatarIconProps) {
  // The ground replaces the frame's own `bg-alternative` because the frame puts `twClassName`
  // after its classes. A background in the caller's classes comes later still and wins over both.
  const { ground, color } = LOOK[severity];
  return (
    <AvatarBase {...props} size={size} twClassName={`${ground} ${twClassName}`}>
      <Icon name={iconName} size={GLYPH[size]} color={color} />
    </AvatarBase>
  );
}
