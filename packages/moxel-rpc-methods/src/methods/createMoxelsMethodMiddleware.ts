import type { Middleware } from '@nembra/json-rpc-engine';
import { rpcErrors } from '@nembra/primitives';
import {
  cancelBackgroundEventHandler,
  clearStateHandler,
  closeWebSocketHandler,
  createInterfaceHandler,
  getBackgroundEventsHandler,
  getClientStatusHandler,
  getFileHandler,
  getServicesHandler,
  getWebSocketsHandler,
  invokeMoxelSugarHandler,
  listEntropySourcesHandler,
  openWebSocketHandler,
  resolveInterfaceHandler,
  scheduleBackgroundEventHandler,
  sendWebSocketMessageHandler,
  trackErrorHandler,
  updateInterfaceHandler,
} from './handlers';
import type { MoxelMethodHandler, MoxelMethodHooks } from './types';

const openHandlers = new Map<string, MoxelMethodHandler>([['wallet_invokeMoxel', invokeMoxelSugarHandler]]);
const moxelHandlers = new Map<string, MoxelMethodHandler>([
  ['moxel_clearState', clearStateHandler],
  ['moxel_getClientStatus', getClientStatusHandler],
  ['moxel_getFile', getFileHandler],
  ['moxel_getServices', getServicesHandler],
  ['moxel_createInterface', createInterfaceHandler],
  ['moxel_updateInterface', updateInterfaceHandler],
  ['moxel_resolveInterface', resolveInterfaceHandler],
  ['moxel_listEntropySources', listEntropySourcesHandler],
  ['moxel_scheduleBackgroundEvent', scheduleBackgroundEventHandler],
  ['moxel_cancelBackgroundEvent', cancelBackgroundEventHandler],
  ['moxel_getBackgroundEvents', getBackgroundEventsHandler],
  ['moxel_trackError', trackErrorHandler],
  ['moxel_openWebSocket', openWebSocketHandler],
  ['moxel_closeWebSocket', closeWebSocketHandler],
  ['moxel_sendWebSocketMessage', sendWebSocketMessageHandler],
  ['moxel_getWebSockets', getWebSocketsHandler],
]);

/** Handles the requests of Moxels to the wallet, and lets other callers use the Moxels that they are connected to. */
export function createMoxelsMethodMiddleware(isMoxel: boolean, hooks: MoxelMethodHooks): Middleware {
  return async (request, response, next, end) => {
    const { method } = request;
    const handler = openHandlers.get(method) ?? (isMoxel ? moxelHandlers.get(method) : undefined);
    if (handler) {
      const { actionNames, hookNames } = handler;
      const own = Object.fromEntries(Object.entries(hooks).filter(([name]) => hookNames?.has(name as never)));
      const messenger = hooks.getMessenger({ actions: actionNames });
      await handler.implementation(request, response, next, end, own as MoxelMethodHooks, messenger);
      return;
    }
    // Unknown methods of this namespace must not be passed on to a node.
    if (method.startsWith('moxel_')) throw rpcErrors.methodNotFound();
    next();
  };
}
