import { NetworkBadge, type NetworkBadgeProps } from '../NetworkBadge';

export const BadgeVariant = { Network: 'Network' } as const;
export type BadgeVariant = (typeof BadgeVariant)[keyof typeof BadgeVariant];

type BadgeProps = { variant: typeof BadgeVariant.Network } & NetworkBadgeProps;

export function Badge({ variant: _variant, ...props }: BadgeProps) {
  return <NetworkBadge {...props} />;
}
