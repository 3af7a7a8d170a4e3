import { KeyringTypes } from '@nembra/keyring-controller';
import { getPlatformVersion, MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import { isRecord, rpcErrors } from '@nembra/primitives';
import { createHandler } from './createHandler';
import { methodSchemas, type TrackableError } from './schemas';
import type { MethodMessenger, MoxelMethodHandler } from './types';

/** The permissions that allow a Moxel to show its own content. */
export const UI_PERMISSIONS: readonly string[] = Object.freeze([
  'moxel_dialog',
  'moxel_notify',
  MoxelEndowments.HomePage,
  MoxelEndowments.SettingsPage,
  MoxelEndowments.TransactionInsight,
  MoxelEndowments.SignatureInsight,
]);
const showing = {
  permissions: UI_PERMISSIONS,
  refusal: `This method can only be used if the Moxel has one of the following permissions: ${UI_PERMISSIONS.join(', ')}.`,
};
const scheduling = { permissions: [MoxelEndowments.Cronjob] };
const connecting = { permissions: [MoxelEndowments.NetworkAccess] };

/** Calls a Moxel for any origin that is connected to it. */
export const invokeMoxelSugarHandler: MoxelMethodHandler = {
  actionNames: ['PermissionController:executeRestrictedMethod'],
  async implementation({ origin = '', params }, response, _next, end, _hooks, messenger) {
    if (!isRecord(params)) throw rpcErrors.invalidParams('Expected params to be a single object.');
    if (typeof params.moxelId !== 'string' || !params.moxelId) {
      throw rpcErrors.invalidParams('Must specify a valid moxel ID.');
    }
    if (!isRecord(params.request)) throw rpcErrors.invalidParams('Expected request to be a single object.');
    response.result = await messenger.call(
      'PermissionController:executeRestrictedMethod',
      origin,
      WALLET_MOXEL_PERMISSION_KEY,
      params,
    );
    end();
  },
};

export const clearStateHandler = createHandler({
  permissions: ['moxel_manageState'],
  getSchema: () => methodSchemas.clearState,
  actionNames: ['MoxelController:clearMoxelState'],
  run: ({ origin, params, messenger }) => messenger.call('MoxelController:clearMoxelState', origin, params.encrypted),
});

export const getClientStatusHandler = createHandler({
  hookNames: ['getIsActive', 'getVersion'],
  actionNames: ['KeyringController:getState'],
  run: ({ hooks, messenger }) => ({
    locked: !messenger.call('KeyringController:getState').isUnlocked,
    active: hooks.getIsActive(),
    clientVersion: hooks.getVersion(),
    platformVersion: getPlatformVersion(),
  }),
});

export const getFileHandler = createHandler({
  getSchema: () => methodSchemas.getFile,
  complaint: 'Invalid "moxel_getFile" parameters',
  actionNames: ['MoxelController:getMoxelFile'],
  run: ({ origin, params, messenger }) =>
    messenger.call('MoxelController:getMoxelFile', origin, params.path, params.encoding),
});

/** The URLs of services, for preinstalled Moxels. Other Moxels contain their own URLs. */
export const getServicesHandler = createHandler({
  hookNames: ['getServices'],
  actionNames: ['MoxelController:getMoxel'],
  checkCaller: checkPreinstalled,
  run({ hooks }) {
    const services = hooks.getServices();
    if (!services) throw rpcErrors.methodNotFound();
    return services;
  },
});

export const createInterfaceHandler = createHandler({
  ...showing,
  getSchema: () => methodSchemas.createInterface,
  actionNames: ['MoxelInterfaceController:createInterface'],
  run: ({ origin, params, messenger }) =>
    messenger.call('MoxelInterfaceController:createInterface', origin, params.ui, params.context),
});

export const updateInterfaceHandler = createHandler({
  ...showing,
  getSchema: () => methodSchemas.updateInterface,
  actionNames: ['MoxelInterfaceController:updateInterface'],
  run: ({ origin, params: { id, ui, context }, messenger }) =>
    messenger.call('MoxelInterfaceController:updateInterface', origin, id, ui, context),
});

/** Answers a dialog that has buttons of its own, and closes it. */
export const resolveInterfaceHandler = createHandler({
  permissions: ['moxel_dialog'],
  getSchema: () => methodSchemas.resolveInterface,
  actionNames: ['MoxelInterfaceController:resolveInterface'],
  run: ({ origin, params, messenger }) =>
    messenger.call('MoxelInterfaceController:resolveInterface', origin, params.id, params.value),
});

export const listEntropySourcesHandler = createHandler({
  permissions: ['moxel_getBip32Entropy', 'moxel_getBip32PublicKey', 'moxel_getBip44Entropy', 'moxel_getEntropy'],
  hookNames: ['getUnlockPromise'],
  actionNames: ['KeyringController:getState'],
  async run({ hooks, messenger, signal }) {
    await hooks.getUnlockPromise(true, signal);
    return messenger
      .call('KeyringController:getState')
      .keyrings.flatMap(({ type, metadata: { id, name } }, index) =>
        type === KeyringTypes.hd ? { id, name, type: 'mnemonic', primary: index === 0 } : [],
      );
  },
});

export const scheduleBackgroundEventHandler = createHandler({
  ...scheduling,
  getSchema: () => methodSchemas.scheduleBackgroundEvent,
  actionNames: ['CronjobController:schedule'],
  run: ({ origin, params, messenger }) =>
    messenger.call('CronjobController:schedule', {
      moxelId: origin,
      schedule: params.date ?? params.duration,
      request: params.request,
    }),
});

export const cancelBackgroundEventHandler = createHandler({
  ...scheduling,
  getSchema: () => methodSchemas.byId,
  actionNames: ['CronjobController:cancel'],
  run: ({ origin, params, messenger }) => messenger.call('CronjobController:cancel', origin, params.id),
});

export const getBackgroundEventsHandler = createHandler({
  ...scheduling,
  actionNames: ['CronjobController:get'],
  run: ({ origin, messenger }) => messenger.call('CronjobController:get', origin),
});

export const trackErrorHandler = createHandler({
  getSchema: () => methodSchemas.trackError,
  hookNames: ['trackError'],
  actionNames: ['MoxelController:getMoxel'],
  checkCaller: checkPreinstalled,
  run: ({ params, hooks }) => hooks.trackError(rebuildError(params.error)),
});

export const openWebSocketHandler = createHandler({
  ...connecting,
  getSchema: () => methodSchemas.openWebSocket,
  actionNames: ['WebSocketService:open'],
  run: ({ origin, params, messenger }) => messenger.call('WebSocketService:open', origin, params.url, params.protocols),
});

export const closeWebSocketHandler = createHandler({
  ...connecting,
  getSchema: () => methodSchemas.byId,
  actionNames: ['WebSocketService:close'],
  run: ({ origin, params, messenger }) => messenger.call('WebSocketService:close', origin, params.id),
});

export const sendWebSocketMessageHandler = createHandler({
  ...connecting,
  getSchema: () => methodSchemas.sendWebSocketMessage,
  actionNames: ['WebSocketService:sendMessage'],
  run: ({ origin, params, messenger }) =>
    messenger.call('WebSocketService:sendMessage', origin, params.id, params.message),
});

export const getWebSocketsHandler = createHandler({
  ...connecting,
  actionNames: ['WebSocketService:getAll'],
  run: ({ origin, messenger }) => messenger.call('WebSocketService:getAll', origin),
});

function rebuildError({ message, name, stack, cause }: TrackableError): Error {
  const error = new Error(message, cause && { cause: rebuildError(cause) });
  return Object.assign(error, { name, stack });
}

function checkPreinstalled({ origin, messenger }: { origin: string; messenger: MethodMessenger }): void {
  if (!messenger.call('MoxelController:getMoxel', origin)?.preinstalled) throw rpcErrors.methodNotFound();
}
