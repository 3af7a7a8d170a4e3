import { HandlerType } from '@nembra/moxels-utils';
import { MoxelEndowments } from './names';

/** The permission without which a Moxel's handler is not called; null for one that needs none. */
export const handlerEndowments: Readonly<Record<HandlerType, MoxelEndowments | null>> = Object.freeze({
  [HandlerType.OnRpcRequest]: MoxelEndowments.Rpc,
  [HandlerType.OnSignature]: MoxelEndowments.SignatureInsight,
  [HandlerType.OnTransaction]: MoxelEndowments.TransactionInsight,
  [HandlerType.OnCronjob]: MoxelEndowments.Cronjob,
  [HandlerType.OnInstall]: MoxelEndowments.LifecycleHooks,
  [HandlerType.OnUpdate]: MoxelEndowments.LifecycleHooks,
  [HandlerType.OnStart]: MoxelEndowments.LifecycleHooks,
  [HandlerType.OnActive]: MoxelEndowments.LifecycleHooks,
  [HandlerType.OnInactive]: MoxelEndowments.LifecycleHooks,
  [HandlerType.OnNameLookup]: MoxelEndowments.NameLookup,
  [HandlerType.OnKeyringRequest]: MoxelEndowments.Keyring,
  [HandlerType.OnHomePage]: MoxelEndowments.HomePage,
  [HandlerType.OnSettingsPage]: MoxelEndowments.SettingsPage,
  [HandlerType.OnUserInput]: null,
  [HandlerType.OnAssetsLookup]: MoxelEndowments.Assets,
  [HandlerType.OnAssetsConversion]: MoxelEndowments.Assets,
  [HandlerType.OnAssetHistoricalPrice]: MoxelEndowments.Assets,
  [HandlerType.OnAssetsMarketData]: MoxelEndowments.Assets,
  [HandlerType.OnProtocolRequest]: MoxelEndowments.Protocol,
  [HandlerType.OnClientRequest]: null,
  [HandlerType.OnWebSocketEvent]: MoxelEndowments.NetworkAccess,
});
