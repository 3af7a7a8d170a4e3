import { type BridgeToken, SecurityDataType } from '@nembra/bridge-controller';
import type { IconColor, IconName } from '@nembra/design-system';

const NEGATIVE: readonly (string | undefined)[] = [
  SecurityDataType.Malicious,
  SecurityDataType.Spam,
  SecurityDataType.Warning,
];

/** Whether the user is warned about a token before a trade. */
export const isNegativeSecurityType = (type: string | null | undefined): boolean =>
  NEGATIVE.includes(type ?? undefined);

/** A token's security warnings, for analytics. */
export const getSecurityWarnings = (token: Pick<BridgeToken, 'securityData'> | undefined): string[] =>
  (token?.securityData?.metadata?.features ?? []).flatMap(({ featureId, type }) =>
    featureId && isNegativeSecurityType(type) ? [featureId] : [],
  );

type SecurityDisplay = { iconName: IconName; iconColor: IconColor };

const WARNED: SecurityDisplay = { iconName: 'Danger', iconColor: 'warning-default' };
const DISPLAY: Partial<Record<string, SecurityDisplay>> = {
  [SecurityDataType.Malicious]: { iconName: 'Danger', iconColor: 'error-default' },
  [SecurityDataType.Spam]: WARNED,
  [SecurityDataType.Warning]: WARNED,
  [SecurityDataType.Verified]: { iconName: 'VerifiedFilled', iconColor: 'info-default' },
};

/** The icon and colour for a security verdict. A neutral verdict looks neither safe nor dangerous. */
export const getBridgeTokenSecurityConfig = (type: string | null | undefined): SecurityDisplay =>
  DISPLAY[type ?? ''] ?? { iconName: 'Info', iconColor: 'icon-alternative' };
