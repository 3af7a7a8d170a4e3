/*
 * Unwraps a permission request step by step, from the outer object to the value of its one caveat,
 * and throws an invalid-params error at the first step that does not fit.
 */
import { isObject, rpcErrors } from '@nembra/primitives';
import { MoxelCaveatType, WALLET_MOXEL_PERMISSION_KEY } from './permissions';
import type { RequestedMoxels } from './types';

/** Returns the Moxels that a site requests. Throws if the request has an invalid format. */
export function verifyRequestedMoxelPermissions(requested: unknown): RequestedMoxels {
  // Does not narrow types, hence the casts below. Each check must run before the line that
  // destructures its value, or undefined would cause a plain TypeError.
  const check = (holds: boolean, message: string) => {
    if (!holds) throw rpcErrors.invalidParams(message);
  };
  check(isObject(requested), 'Requested permissions must be an object.');
  const { [WALLET_MOXEL_PERMISSION_KEY]: wanted } = requested as Record<string, unknown>;
  check(isObject(wanted), `${WALLET_MOXEL_PERMISSION_KEY} is missing from the requested permissions.`);
  const { caveats } = wanted as Record<string, unknown>;
  // None or two caveats fail too, so the destructuring below takes the only one.
  const isSingle = Array.isArray(caveats) && caveats.length === 1;
  check(isSingle, `${WALLET_MOXEL_PERMISSION_KEY} must have a caveat property with a single-item array value.`);
  const [caveat] = caveats as [Record<string, unknown>];
  const isOfMoxels = isObject(caveat) && caveat.type === MoxelCaveatType.MoxelIds && isObject(caveat.value);
  check(isOfMoxels, `The requested permissions do not have a valid ${MoxelCaveatType.MoxelIds} caveat.`);
  return caveat.value as RequestedMoxels;
}
