import type { MoxelControllerActions, MoxelRpcRequest } from '@nembra/moxel-utils';

type MoxelCaller = {
  call(
    type: 'MoxelController:handleRequest',
    request: MoxelRpcRequest,
  ): ReturnType<Extract<MoxelControllerActions, { type: 'MoxelController:handleRequest' }>['handler']>;
};

/** Asks a Moxel, and gives its answer or its error as it is. */
export function handleMoxelRequest(messenger: MoxelCaller, request: MoxelRpcRequest): Promise<unknown> {
  return messenger.call('MoxelController:handleRequest', request);
}
