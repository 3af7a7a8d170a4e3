import { IconColor, type IconName } from '@nembra/design-system';

export const TrustSignalDisplayState = {
  Loading: 'loading',
  Malicious: 'malicious',
  Petname: 'petname',
  Verified: 'verified',
  Warning: 'warning',
  Recognized: 'recognized',
  Unknown: 'unknown',
} as const;
export type TrustSignalDisplayState = (typeof TrustSignalDisplayState)[keyof typeof TrustSignalDisplayState];

export type TrustSignalIcon = { name: IconName; color: IconColor };

const ICONS: Partial<Record<TrustSignalDisplayState, TrustSignalIcon>> = {
  verified: { name: 'VerifiedFilled', color: IconColor.InfoDefault },
  malicious: { name: 'Danger', color: IconColor.ErrorDefault },
  warning: { name: 'Warning', color: IconColor.WarningDefault },
};

export function getTrustSignalIcon(state: TrustSignalDisplayState): TrustSignalIcon | undefined {
  return ICONS[state];
}
