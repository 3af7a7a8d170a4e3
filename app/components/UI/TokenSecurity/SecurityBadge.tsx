import { Icon, IconSize } from '@nembra/design-system';
import { getResultTypeConfig } from './resultTypes';
import { TokenSecuritySelectorsIDs } from './testIds';

/** Marks a token whose verdict stands out. A token without one has no mark. */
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
