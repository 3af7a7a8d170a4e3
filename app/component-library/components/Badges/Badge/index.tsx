import { NetworkBadge, type NetworkBadgeProps } from '../NetworkBadge';

export const BadgeVariant = { Network: 'Network' } as const;
export type BadgeVariant = (typeof BadgeVariant)[keyof typeof BadgeVariant];

type BadgeProps = { variant: typeof BadgeVariant.Network } & NetworkBadgeProps;

/** A badge for the corner of a picture. */
export function Badge({ variant: _variant, ...props }: BadgeProps) {
  return <NetworkBadge {...props} />;
}
