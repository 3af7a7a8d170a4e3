import { type BridgeToken, SecurityDataType } from '~/util/assets';

const NEGATIVE: readonly (string | undefined)[] = [
  SecurityDataType.Malicious,
  SecurityDataType.Spam,
  SecurityDataType.Warning,
];

/** Whether a token is warned of before a trade. */
export const isNegativeSecurityType = (type: string | null | undefined): boolean =>
  NEGATIVE.includes(type ?? undefined);

/** What is said against a token, as analytics counts it. */
export const getSecurityWarnings = (token: Pick<BridgeToken, 'securityData'> | undefined): string[] =>
  (token?.securityData?.metadata?.features ?? []).flatMap(({ featureId, type }) =>
    featureId && isNegativeSecurityType(type) ? [featureId] : [],
  );
