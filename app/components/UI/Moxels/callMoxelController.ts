/*
 * Sends a method name and its arguments through the engine's messenger, with types taken from the
 * controller's methods.
 */
import type { MoxelControllerMethods } from '@nembra/moxel-utils';
import { Engine } from '~/core/Engine';

/** Fails while the wallet has no extension platform. */
export async function callMoxelController<Method extends keyof MoxelControllerMethods>(
  method: Method,
  ...parameters: Parameters<MoxelControllerMethods[Method]>
): Promise<Awaited<ReturnType<MoxelControllerMethods[Method]>>> {
  // The casts skip type checks here; the signature checks callers.
  return Engine.controllerMessenger.call(`MoxelController:${method}` as never, ...(parameters as never)) as never;
}
