/*
 * Joins the staking service of one wallet to React and returns its state and its actions as a
 * single object.
 */
import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useMemo } from 'react';
import { useVornService } from '~/components/UI/VornProgramme';
import { getVornStaking } from '~/core/VornEarning';

type Subject = { config: VornPublicConfig; wallet: Hex; isConnected: boolean };

/** The wallet's stake, refreshed whenever the screen gets focus. */
export function useVornStaking({ config, wallet, isConnected }: Subject) {
  // A new config or wallet object asks for the service again, so callers should keep both
  // references stable.
  const staking = useMemo(() => getVornStaking(config, wallet), [config, wallet]);
  const state = useVornService(staking, isConnected);
  return useMemo(() => {
    // The methods are taken off the service here, so they must work without it as their receiver.
    const { load, stake, withdraw, claimReward, exit, compound, setAutoCompound } = staking;
    return { ...state, held: state.stake, load, stake, withdraw, claimReward, exit, compound, setAutoCompound };
  }, [staking, state]);
}

export type VornStakingInUse = ReturnType<typeof useVornStaking>;
