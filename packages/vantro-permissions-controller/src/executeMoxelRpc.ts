/*
 * Sends JSON-RPC requests to a Moxel through the messenger. `requestMoxel` lets failures through
 * unchanged, while `executeMoxelRpc` logs them and wraps them in a provider error, so callers
 * choose between the raw and the uniform error.
 */
import { createModuleLogger, createProjectLogger } from '@nembra/controller-host';
import { type Json, ORIGIN_NEMBRA } from '@nembra/primitives';
import type { VantroPermissionsControllerMessenger } from './controllerTypes';
import { VantroPermissionsProviderError } from './errors';

export const projectLogger = createProjectLogger('vantro-permissions-controller');
const log = createModuleLogger(projectLogger, 'utils');

export const VantroPermissionsMoxelRpcMethod = {
  PermissionProviderGetGrantedPermissions: 'permissionsProvider_getGrantedPermissions',
  PermissionProviderSubmitRevocation: 'permissionsProvider_submitRevocation',
} as const;

type MoxelRpc = {
  messenger: VantroPermissionsControllerMessenger;
  moxelId: string;
  method: string;
  params?: Record<string, Json>;
};

/** Calls the Moxel that stores the permissions, on behalf of the wallet. */
export function requestMoxel({ messenger, moxelId, method, params }: MoxelRpc): Promise<unknown> {
  // `params` is left out entirely when not given, so the request has no key with an undefined
  // value.
  return messenger.call('MoxelController:handleRequest', {
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler: 'onRpcRequest',
    request: { jsonrpc: '2.0', method, ...(params && { params }) },
  });
}

export async function executeMoxelRpc(rpc: MoxelRpc): Promise<unknown> {
  try {
    // The `await` is needed: returning the bare promise would let a rejection bypass the `catch`
    // below.
    return await requestMoxel(rpc);
  } catch (cause) {
    log('Moxel RPC request failed', rpc.method, cause);
    throw new VantroPermissionsProviderError({ method: rpc.method, cause });
  }
}
