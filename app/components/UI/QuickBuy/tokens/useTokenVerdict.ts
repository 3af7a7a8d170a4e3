import type { BridgeToken } from '@nembra/bridge-controller';
import { useEffect, useState } from 'react';
import { useTokenSecurityData } from '~/components/UI/TokenSecurity';
import { SECOND } from '~/constants/time';
import { getAssetIdOfBridgeToken } from '~/util/swaps';
import { type TokenVerdict, toTokenVerdict } from './toTokenVerdict';

const PATIENCE_MS = 5 * SECOND;

/** The security verdict on the token to buy. Native coins need none. */
export function useTokenVerdict(token: BridgeToken | undefined): TokenVerdict {
  const id = token && getAssetIdOfBridgeToken(token);
  const assetId = id?.includes('/slip44:') ? undefined : id;
  const security = useTokenSecurityData({ assetId });
  return toTokenVerdict(security, useIsLate(assetId));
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
