import type { Middleware, ObjectStream } from '@nembra/json-rpc-engine';
import { SubjectType } from '@nembra/permission-controller';
import { isObject, type Json } from '@nembra/primitives';
import { clearApprovals } from '~/core/RPCMethods';
import { AppLogger } from '~/util/logger';
import { BackgroundBridge } from './BackgroundBridge';

export type MoxelBridgeOptions = {
  moxelId: string;
  /** Carries the messages from and to the Moxel. */
  connectionStream: ObjectStream;
  getRPCMethodMiddleware(options: { hostname: string; getProviderState(): Promise<Json> }): Middleware;
};

/** The wallet's end of a running Moxel. The origin is always the Moxel itself, whatever its messages claim. */
export class MoxelBridge {
  readonly #options: MoxelBridgeOptions;

  constructor(options: MoxelBridgeOptions) {
    AppLogger.log('[MOXEL BRIDGE] Initializing MoxelBridge for Moxel:', options.moxelId);
    this.#options = options;
  }

  setupProviderConnection(): void {
    AppLogger.log('[MOXEL BRIDGE] Setting up provider connection');
    const { moxelId, connectionStream, getRPCMethodMiddleware } = this.#options;
    const bridge = new BackgroundBridge({
      url: moxelId,
      channelId: moxelId,
      subjectType: SubjectType.Moxel,
      sendMessage: (message) => connectionStream.write(message),
      getRpcMethodMiddleware: ({ getProviderState }) => getRPCMethodMiddleware({ hostname: moxelId, getProviderState }),
    });
    connectionStream.onData((message) => {
      if (isObject(message) && typeof message.name === 'string')
        bridge.onMessage({ name: message.name, data: message.data });
    });
    connectionStream.onClose((error) => {
      if (error) AppLogger.log('[MOXEL BRIDGE] Error with provider stream:', error);
      bridge.onDisconnect();
      // The Moxel is gone, so nothing would receive the answers of its dialogs.
      clearApprovals(({ origin }) => origin === moxelId);
    });
  }
}
