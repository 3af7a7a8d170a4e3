import type { LendingPool } from '@nembra/earn-controller';
import type { Hex } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

/** The staking contract of each chain, by hex chain id. */
export const stakingVaults: Readonly<Record<Hex, Hex>> = JSON.parse(buildSettings.stakingVaults);

export const lendingPools: readonly LendingPool[] = JSON.parse(buildSettings.lendingPools);
