import type { Permission } from '@nembra/permission-controller';
import type { CaipChainId } from '@nembra/primitives';
import { MoxelCaveatType } from './names';
import type {
  CronjobSpecification,
  KeyringOrigins,
  LookupMatchers,
  ProtocolScopes,
  RpcOrigins,
} from './permissionValues';

type HeldPermission = Pick<Permission, 'caveats'> | undefined;

const reader =
  <Value>(type: MoxelCaveatType) =>
  (permission: HeldPermission): Value | null =>
    (permission?.caveats?.find((caveat) => caveat.type === type)?.value as Value | undefined) ?? null;

// Each gives null for a permission without the caveat.
export const getChainIdsCaveat = reader<CaipChainId[]>(MoxelCaveatType.ChainIds);
export const getCronjobCaveatJobs = reader<CronjobSpecification[]>(MoxelCaveatType.Cronjob);
export const getTransactionOriginCaveat = reader<boolean>(MoxelCaveatType.TransactionOrigin);
export const getSignatureOriginCaveat = reader<boolean>(MoxelCaveatType.SignatureOrigin);
export const getMaxRequestTimeCaveat = reader<number>(MoxelCaveatType.MaxRequestTime);
export const getRpcCaveatOrigins = reader<RpcOrigins>(MoxelCaveatType.RpcOrigin);
export const getKeyringCaveatOrigins = reader<KeyringOrigins>(MoxelCaveatType.KeyringOrigin);
export const getLookupMatchersCaveat = reader<LookupMatchers>(MoxelCaveatType.LookupMatchers);
export const getProtocolCaveatScopes = reader<ProtocolScopes>(MoxelCaveatType.ProtocolScopes);
