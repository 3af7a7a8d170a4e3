import { UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import type { SecurityDataType } from '@nembra/bridge-controller';
import type { TokenSecurity } from '~/components/UI/TokenSecurity';

export type TokenVerdict = {
  type?: SecurityDataType;
  /** The trade has to wait, because a token that has not been checked may be malicious. */
  isPending: boolean;
  /** The security service did not answer, or its answer cannot be read. */
  hasFailed: boolean;
};

export function toTokenVerdict({ securityData, isLoading, error }: TokenSecurity, isLate: boolean): TokenVerdict {
  const isUnreadable = securityData?.resultType === UNREADABLE_VERDICT;
  return {
    type: isUnreadable ? undefined : (securityData?.resultType as SecurityDataType | undefined),
    isPending: isLoading && !isLate,
    hasFailed: isUnreadable || error !== null || (isLoading && isLate),
  };
}
