/*
 * Ties the entry points of a Moxel to the permissions they need, and groups them by who calls them
 * and by whether their answers can hold an interface. `HandlerType` supplies the names, and the
 * table and both lists are built from its values. This is data only: the code that calls a handler
 * has to look it up here. Null in the table means that no permission is needed, not that anyone
 * may call: `onUserInput`, `onClientRequest` and `onWebSocketEvent` are null, yet all three are in
 * `CLIENT_ONLY_HANDLERS`.
 */
import { MoxelEndowments } from './permissions';

/** The entry points that a Moxel can export. */
export const HandlerType = {
  OnRpcRequest: 'onRpcRequest',
  OnSignature: 'onSignature',
  OnTransaction: 'onTransaction',
  OnCronjob: 'onCronjob',
  OnInstall: 'onInstall',
  OnUpdate: 'onUpdate',
  OnStart: 'onStart',
  OnActive: 'onActive',
  OnInactive: 'onInactive',
  OnNameLookup: 'onNameLookup',
  OnKeyringRequest: 'onKeyringRequest',
  OnHomePage: 'onHomePage',
  OnSettingsPage: 'onSettingsPage',
  OnUserInput: 'onUserInput',
  OnAssetsLookup: 'onAssetsLookup',
  OnAssetsConversion: 'onAssetsConversion',
  OnAssetHistoricalPrice: 'onAssetHistoricalPrice',
  OnAssetsMarketData: 'onAssetsMarketData',
  OnProtocolRequest: 'onProtocolRequest',
  OnClientRequest: 'onClientRequest',
  OnWebSocketEvent: 'onWebSocketEvent',
} as const;
/**
 * The union of the values, not of the keys: 'onCronjob' fits, 'OnCronjob' does not. As
 * `handlerEndowments` is a `Record` over it, a new handler does not compile until it has an entry
 * there. The two lists have no such check.
 */
export type HandlerType = (typeof HandlerType)[keyof typeof HandlerType];

/** The permission that a Moxel needs for each handler. Null: none. */
export const handlerEndowments: Readonly<Record<HandlerType, MoxelEndowments | null>> = Object.freeze({
  onRpcRequest: MoxelEndowments.Rpc,
  onSignature: MoxelEndowments.SignatureInsight,
  onTransaction: MoxelEndowments.TransactionInsight,
  onCronjob: MoxelEndowments.Cronjob,
  onInstall: MoxelEndowments.LifecycleHooks,
  onUpdate: MoxelEndowments.LifecycleHooks,
  onStart: MoxelEndowments.LifecycleHooks,
  onActive: MoxelEndowments.LifecycleHooks,
  onInactive: MoxelEndowments.LifecycleHooks,
  onNameLookup: MoxelEndowments.NameLookup,
  onKeyringRequest: MoxelEndowments.Keyring,
  onHomePage: MoxelEndowments.HomePage,
  onSettingsPage: MoxelEndowments.SettingsPage,
  onUserInput: null,
  onAssetsLookup: MoxelEndowments.Assets,
  onAssetsConversion: MoxelEndowments.Assets,
  onAssetHistoricalPrice: MoxelEndowments.Assets,
  onAssetsMarketData: MoxelEndowments.Assets,
  onProtocolRequest: MoxelEndowments.Protocol,
  onClientRequest: null,
  onWebSocketEvent: null,
});

/** Only the wallet calls these, never a dapp or another Moxel. */
export const CLIENT_ONLY_HANDLERS: readonly HandlerType[] = Object.freeze([
  HandlerType.OnClientRequest,
  HandlerType.OnSignature,
  HandlerType.OnTransaction,
  HandlerType.OnCronjob,
  HandlerType.OnNameLookup,
  HandlerType.OnHomePage,
  HandlerType.OnSettingsPage,
  HandlerType.OnUserInput,
  HandlerType.OnAssetsLookup,
  HandlerType.OnAssetsConversion,
  HandlerType.OnAssetHistoricalPrice,
  HandlerType.OnAssetsMarketData,
  HandlerType.OnWebSocketEvent,
]);

/** Handlers whose answers can contain an interface to draw. */
export const INTERFACE_HANDLERS: readonly HandlerType[] = Object.freeze([
  HandlerType.OnHomePage,
  HandlerType.OnSettingsPage,
  HandlerType.OnSignature,
  HandlerType.OnTransaction,
]);
