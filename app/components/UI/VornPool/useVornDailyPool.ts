import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useMemo } from 'react';
import { useVornService } from '~/components/UI/VornProgramme';
import { getVornDailyPool, getVornPrivateClaims } from '~/core/VornEarning';

type Subject = { config: VornPublicConfig; wallet: Hex; isConnected: boolean };

/** What the programme has booked for the wallet in its daily pool. */
export function useVornDailyPool({ config, wallet, isConnected }: Subject) {
  const pool = useMemo(() => getVornDailyPool(config, wallet), [config, wallet]);
  return { pool, ...useVornService(pool, isConnected) };
}

export type VornDailyPoolInUse = ReturnType<typeof useVornDailyPool>;

/** The claim of private points that is under way, if any. */
export function useVornPrivateClaim({ config, wallet, isConnected }: Subject) {
  const claims = useMemo(() => getVornPrivateClaims(config, wallet), [config, wallet]);
  const state = useVornService(claims, isConnected);
  return { claims, isBusy: state.action !== undefined && state.action !== 'refresh', ...state };
}
