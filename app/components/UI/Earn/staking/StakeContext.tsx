import type { Hex } from '@nembra/primitives';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { createPooledStaking, type PooledStaking } from './pooledStaking';

export type StakeContextValue = PooledStaking & { chainId: Hex };

/** The staking pool of one chain, for the components below. */
export const StakeContext = createContext<StakeContextValue | undefined>(undefined);

export function StakeSDKProvider({ chainId, children }: { chainId: Hex; children: ReactNode }) {
  const value = useMemo(() => ({ chainId, ...createPooledStaking(chainId) }), [chainId]);
  return <StakeContext.Provider value={value}>{children}</StakeContext.Provider>;
}

export function useStakeContext(): StakeContextValue {
  const context = useContext(StakeContext);
  if (!context) throw new Error('useStakeContext must be used within a StakeProvider');
  return context;
}
