import { Icon, IconSize } from '@nembra/design-system';
import { getResultTypeConfig } from './resultTypes';
import { TokenSecuritySelectorsIDs } from './testIds';

/** Badge for a token whose security rating needs attention. Hidden for tokens without a rating. */
export function SecurityBadge({ resultType }: { resultType: string | undefined }) {
  const { badge, label } = getResultTypeConfig(resultType);
  if (!badge) return null;
  return (
    <Icon
      name={badge.icon}
      color={badge.iconColor}
      size={IconSize.Sm}
      accessibilityLabel={label}
      testID={TokenSecuritySelectorsIDs.BADGE}
    />
  );
}
