import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useMemo } from 'react';
import { useVornService } from '~/components/UI/VornProgramme';
import { getVornDailyPool, getVornPrivateClaims } from '~/core/VornEarning';

type Subject = { config: VornPublicConfig; wallet: Hex; isConnected: boolean };

/** The wallet's account in the programme's daily pool. */
export function useVornDailyPool({ config, wallet, isConnected }: Subject) {
  const pool = useMemo(() => getVornDailyPool(config, wallet), [config, wallet]);
  return { pool, ...useVornService(pool, isConnected) };
}

export type VornDailyPoolInUse = ReturnType<typeof useVornDailyPool>;

/** The open claim of private points, if any. */
export function useVornPrivateClaim({ config, wallet, isConnected }: Subject) {
  const claims = useMemo(() => getVornPrivateClaims(config, wallet), [config, wallet]);
  const state = useVornService(claims, isConnected);
  return { claims, isBusy: state.action !== undefined && state.action !== 'refresh', ...state };
}
