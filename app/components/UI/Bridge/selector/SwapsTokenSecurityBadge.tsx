/*
 * Looks up the security result of one asset and draws an icon if it is verified.
 */
import { SecurityDataType } from '@nembra/bridge-controller';
import { Icon, IconSize } from '@nembra/design-system';
import { getResultTypeConfig, useTokenListSecurityBadgeQuery } from '~/components/UI/TokenSecurity';

/** A badge for verified tokens; renders nothing for all others. */
export function SwapsTokenSecurityBadge({ caipAssetId }: { caipAssetId: string | undefined }) {
  const { data } = useTokenListSecurityBadgeQuery(caipAssetId);
  const { badge, label } = getResultTypeConfig(SecurityDataType.Verified);
  // Missing data counts as not verified, so the icon stays away until the lookup has answered. A
  // config without a badge also renders nothing.
  if (data?.resultType !== SecurityDataType.Verified || !badge) return null;
  return (
    <Icon
      name={badge.icon}
      color={badge.iconColor}
      size={IconSize.Md}
      accessibilityLabel={label}
      testID="swaps-token-verified-icon"
    />
  );
}
