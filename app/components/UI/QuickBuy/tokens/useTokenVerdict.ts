import type { BridgeToken, SecurityDataType } from '@nembra/bridge-controller';
import { useEffect, useState } from 'react';
import { useTokenSecurityData } from '~/components/UI/TokenSecurity';
import { SECOND } from '~/constants/time';
import { getAssetIdOfBridgeToken } from '~/util/swaps';

const PATIENCE_MS = 5 * SECOND;

export type TokenVerdict = {
  type?: SecurityDataType;
  /** The trade has to wait, because a token that has not been checked may be malicious. */
  isPending: boolean;
  /** The security service did not answer. */
  hasFailed: boolean;
};

/** The security verdict on the token to buy. Native coins need none. */
export function useTokenVerdict(token: BridgeToken | undefined): TokenVerdict {
  const id = token && getAssetIdOfBridgeToken(token);
  const assetId = id?.includes('/slip44:') ? undefined : id;
  const { securityData, isLoading, error } = useTokenSecurityData({ assetId });
  const isLate = useIsLate(assetId);
  return {
    type: securityData?.resultType as SecurityDataType | undefined,
    isPending: isLoading && !isLate,
    hasFailed: error !== null || (isLoading && isLate),
  };
}

function useIsLate(assetId: string | undefined): boolean {
  const [lateId, setLateId] = useState<string>();
  useEffect(() => {
    if (!assetId) return;
    const timer = setTimeout(() => setLateId(assetId), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [assetId]);
  return assetId !== undefined && lateId === assetId;
}
