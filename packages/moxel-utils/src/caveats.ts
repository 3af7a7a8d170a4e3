import { MoxelCaveatType } from './permissions';
import type { MoxelJsonRpcRequest } from './types';

type Held = { caveats?: readonly { type: string; value: unknown }[] | null };

/** The value of one caveat, or null. */
export function getCaveatValue<Value>(permission: Held | undefined, type: MoxelCaveatType): Value | null {
  return (permission?.caveats?.find((caveat) => caveat.type === type)?.value as Value | undefined) ?? null;
}

export function getChainIdsCaveat(permission: Held | undefined): string[] | null {
  return getCaveatValue(permission, MoxelCaveatType.ChainIds);
}

/** `expression` is a cron expression, `duration` an ISO 8601 duration of at least a second. */
export type CronjobSpecification = { request: MoxelJsonRpcRequest } & (
  | { expression: string; duration?: undefined }
  | { duration: string; expression?: undefined }
);

export function getCronjobCaveatJobs(permission: Held | undefined): CronjobSpecification[] | null {
  return getCaveatValue<{ jobs: CronjobSpecification[] }>(permission, MoxelCaveatType.MoxelCronjob)?.jobs ?? null;
}
