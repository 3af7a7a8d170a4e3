/*
 * Offers one typed reader for each of several caveat types, all built by `reader` on top of
 * `getCaveatValue`.
 */
import { getCaveatValue, MoxelCaveatType } from '@nembra/moxel-utils';
import type { Permission } from '@nembra/permission-controller';
import type { KeyringOrigins, LookupMatchers, ProtocolScopes } from './permissionValues';

/**
 * `Value` is only a promise to the compiler. Nothing here checks the stored value, so the type
 * given must agree with what the caveat really holds.
 */
const reader =
  <Value>(type: MoxelCaveatType) =>
  (permission: Pick<Permission, 'caveats'> | undefined): Value | null =>
    getCaveatValue(permission, type);

// These functions return null for a permission without the caveat.
export const getTransactionOriginCaveat = reader<boolean>(MoxelCaveatType.TransactionOrigin);
export const getSignatureOriginCaveat = reader<boolean>(MoxelCaveatType.SignatureOrigin);
export const getMaxRequestTimeCaveat = reader<number>(MoxelCaveatType.MaxRequestTime);
export const getKeyringCaveatOrigins = reader<KeyringOrigins>(MoxelCaveatType.KeyringOrigin);
export const getLookupMatchersCaveat = reader<LookupMatchers>(MoxelCaveatType.LookupMatchers);
export const getProtocolCaveatScopes = reader<ProtocolScopes>(MoxelCaveatType.ProtocolScopes);
