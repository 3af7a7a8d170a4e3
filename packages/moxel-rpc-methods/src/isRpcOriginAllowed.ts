import { type InitialPermissions, isMoxelId, MoxelEndowments } from '@nembra/moxel-utils';
import type { RpcOrigins } from './permissionValues';

/** Whether the Moxel's manifest allows requests from this origin. */
export function isRpcOriginAllowed(initialPermissions: InitialPermissions | undefined, origin: string): boolean {
  const { dapps, moxels, allowedOrigins = [] } = (initialPermissions?.[MoxelEndowments.Rpc] ?? {}) as RpcOrigins;
  return Boolean(isMoxelId(origin) ? moxels : dapps) || allowedOrigins.includes(origin);
}
