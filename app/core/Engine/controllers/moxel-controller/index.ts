/*
 * Assembles what Moxels need to run: the controller that manages them, the execution service that
 * hosts them in web views, the registry and the scheduler of their cronjobs. They work together
 * through messenger actions: the MoxelController starts and calls Moxels through the execution
 * service and looks them up in the registry, and the CronjobController sends its requests back to
 * the MoxelController. A request that a Moxel makes to the wallet enters through a bridge on its
 * connection stream. Requests for the message signer Moxel take a detour through a local signer
 * until that Moxel can run.
 */
import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import { MESSAGE_SIGNER_MOXEL_ID, MessageSigner } from '@nembra/message-signer';
import {
  CronjobController,
  type CronjobControllerMessenger,
  detectMoxelLocation,
  type ExecutionServiceMessenger,
  MoxelController,
  type MoxelControllerMessenger,
  MoxelRegistryController,
  type MoxelRegistryControllerMessenger,
  WebViewExecutionService,
} from '@nembra/moxel-controller';
import { getMnemonicSeed } from '@nembra/moxel-rpc-methods';
import { setCronjobControllerState } from '~/actions/cronjobController';
import { preinstalledMoxels } from '~/constants/preinstalledMoxels';
import { MoxelBridge } from '~/core/BackgroundBridge';
import { encryptorFactory } from '~/core/Encryptor';
import {
  EndowmentPermissions,
  ExcludedMoxelEndowments,
  ExcludedMoxelPermissions,
  ensureMoxelsMayStart,
  getClientConfig,
  keyringMoxelPermissionsBuilder,
  sandboxHost,
} from '~/core/Moxels';
import { getRpcMethodMiddleware } from '~/core/RPCMethods';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings, environmentKind } from '~/platform/build-settings';
import { streamFetch } from '~/platform/stream-fetch';
import { selectCronjobControllerStorage } from '~/selectors/cronjobController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

/** How long an idle Moxel keeps running after its last answer. */
const IDLE_LIMIT_MS = 30_000;
/** Few iterations are enough, because the password is already a full-strength key. */
const STATE_KEY_ROUNDS = 10_000;

/**
 * Carries what init needs for itself: analytics for the tracking callback, and keyring access for
 * the seed and the local signer.
 */
type MoxelControllerInitMessenger = Messenger<
  'MoxelControllerInit',
  AnalyticsControllerActions | KeyringControllerActions
>;

export const moxelController: MessengerClient<MoxelController, MoxelControllerMessenger, MoxelControllerInitMessenger> =
  {
    getMessenger: getMoxelControllerMessenger,
    getInitMessenger: getMoxelControllerInitMessenger,
    init: moxelControllerInit,
  };

export function getMoxelControllerMessenger(parent: RootMessenger): MoxelControllerMessenger {
  const messenger: MoxelControllerMessenger = new Messenger({ namespace: 'MoxelController', parent });
  // The only keyring action here is getState. The seed reaches the controller through the getSeed
  // callback instead, so keyring access stays with the init messenger.
  parent.delegate({
    messenger,
    actions: [
      'AnalyticsController:trackEvent',
      'ApprovalController:addRequest',
      'ApprovalController:hasRequest',
      'ApprovalController:updateRequestState',
      'ExecutionService:executeMoxel',
      'ExecutionService:handleMoxelRequest',
      'ExecutionService:terminateMoxel',
      'KeyringController:getState',
      'MoxelInterfaceController:createInterface',
      'MoxelInterfaceController:getInterface',
      'MoxelRegistryController:get',
      'MoxelRegistryController:getMetadata',
      'MoxelRegistryController:resolveVersion',
      'PermissionController:getEndowments',
      'PermissionController:getPermission',
      'PermissionController:getPermissions',
      'PermissionController:getSubjectNames',
      'PermissionController:grantPermissions',
      'PermissionController:hasPermission',
      'PermissionController:revokeAllPermissions',
      'PermissionController:revokePermission',
      'PermissionController:revokePermissions',
      'PermissionController:updateCaveat',
      'StorageService:getItem',
      'StorageService:removeItem',
      'StorageService:setItem',
      'SubjectMetadataController:addSubjectMetadata',
    ],
    events: [
      'ExecutionService:outboundRequest',
      'ExecutionService:outboundResponse',
      'ExecutionService:unhandledError',
      'KeyringController:lock',
      'KeyringController:unlock',
      'MoxelRegistryController:registryUpdated',
    ],
  });
  return messenger;
}

export function getMoxelControllerInitMessenger(parent: RootMessenger): MoxelControllerInitMessenger {
  const messenger: MoxelControllerInitMessenger = new Messenger({ namespace: 'MoxelControllerInit', parent });
  parent.delegate({
    messenger,
    actions: ['AnalyticsController:trackEvent', 'KeyringController:withKeyringV2Unsafe'],
  });
  return messenger;
}

export function moxelControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
  getState,
}: InitRequest<MoxelControllerMessenger, MoxelControllerInitMessenger>) {
  const controller = new MoxelController({
    messenger: controllerMessenger,
    state: persistedState.MoxelController,
    controllerFlags: {
      autoUpdatePreinstalledMoxels: true,
      requireAllowlist: true,
      forcePreinstalledMoxels: false,
      rejectInvalidPlatformVersion: true,
    },
    // Read at each call, so the setting counts without a restart. With basic functionality off,
    // disableMoxels is true.
    getPlatformFlags: () => ({ disableMoxels: !selectBasicFunctionalityEnabled(getState()) }),
    waitForPlatformReady: ensureMoxelsMayStart,
    // Writes out just the MoxelController part of the persisted state and hands back the result,
    // so that the controller can wait for it.
    flushState: () => flushPersistence('MoxelController'),
    idleLimit: IDLE_LIMIT_MS,
    // The controller's options are spread first, so the two values set here win over any of the
    // same name. Local locations are therefore refused in production whatever the options say.
    detectLocation: (location, options) =>
      detectMoxelLocation(location, {
        ...options,
        allowLocal: environmentKind !== 'production',
        packagesUrl: buildSettings.moxelPackagesUrl,
      }),
    fetchFunction: (url, init) => streamFetch(url, init),
    stateEncryptor: encryptorFactory(STATE_KEY_ROUNDS),
    // Evaluated on demand, so no seed is held here between calls.
    getSeed: () => getMnemonicSeed(initMessenger),
    endowmentPermissionNames: Object.values(EndowmentPermissions),
    excludedPermissionMessages: { ...ExcludedMoxelPermissions, ...ExcludedMoxelEndowments },
    dynamicPermissionNames: ['endowment:caip25', 'wallet_moxel'],
    // The builder returns a function for the given origin, and the second pair of parentheses
    // calls it to get the methods.
    getAllowedKeyringMethods: (origin) => keyringMoxelPermissionsBuilder(origin)(),
    clientConfig: getClientConfig(),
    preinstalledMoxels,
    // Successful and failed requests share one event name and differ in the success property. What
    // a request contained is not part of the event.
    trackRequestFinish: (moxelId, handler, success, origin) =>
      initMessenger.call('AnalyticsController:trackEvent', {
        name: 'Moxel Request Finished',
        properties: { moxel_id: moxelId, handler, success, origin },
        sensitiveProperties: {},
        saveDataRecording: false,
        hasProperties: true,
      }),
  });
  // The wallet signs in to the back end while it is being created, and also in tests without screens. Until the signer
  // Moxel can run, this object signs with the same key.
  const signer = new MessageSigner({ messenger: initMessenger });
  // The original method has to be bound before the property is replaced below. Looked up later, it
  // would be the replacement, which would then call itself without end.
  const handleRequest = controller.handleRequest.bind(controller);
  // Evaluated for each request, so the switch to the real Moxel needs no event. All three must
  // hold: the controller is ready, the host of the web views is drawn and the signer is among the
  // runnable Moxels. If one of them stops holding, requests go back to the local signer.
  const isSignerReady = () =>
    controller.state.isReady &&
    sandboxHost.isDrawn() &&
    controller.getRunnableMoxels().some(({ id }) => id === MESSAGE_SIGNER_MOXEL_ID);
  // Requests for other Moxels go to the original method even before the controller is ready. A
  // request for the signer does so only when isSignerReady is true; while the sandbox is not
  // drawn, for instance, MessageSigner answers it. Callers see no difference in how they make the
  // call.
  controller.handleRequest = (request) =>
    request.moxelId === MESSAGE_SIGNER_MOXEL_ID && !isSignerReady()
      ? signer.handleRequest(request)
      : handleRequest(request);
  return { controller };
}

export const executionService: MessengerClient<WebViewExecutionService, ExecutionServiceMessenger> = {
  getMessenger: getExecutionServiceMessenger,
  init: executionServiceInit,
};

export function getExecutionServiceMessenger(parent: RootMessenger): ExecutionServiceMessenger {
  // Nothing is delegated, because this service is the one being called: the MoxelController uses
  // its actions to execute, call and terminate Moxels and listens to its events.
  return new Messenger({ namespace: 'ExecutionService', parent });
}

export function executionServiceInit({ controllerMessenger }: InitRequest<ExecutionServiceMessenger>) {
  const controller = new WebViewExecutionService({
    messenger: controllerMessenger,
    // Gives a Moxel its way to the wallet's RPC methods. The bridge is connected at once and not
    // kept in a variable, as the stream and its callbacks tie it to the Moxel.
    setupMoxelProvider(moxelId, connectionStream) {
      AppLogger.log('[ENGINE LOG] Engine+setupMoxelProvider: Setup stream for Moxel', moxelId);
      new MoxelBridge({
        moxelId,
        connectionStream,
        // A Moxel has no browser page, so the title is fixed and there is no icon. The middleware
        // tells one Moxel from another by the hostname that the bridge supplies.
        getRPCMethodMiddleware: ({ hostname, getProviderState }) =>
          getRpcMethodMiddleware({
            hostname,
            getProviderState,
            title: { current: 'Moxel' },
            icon: { current: undefined },
            url: { current: '' },
            isWalletConnect: false,
            analytics: {},
          }),
      }).setupProviderConnection();
    },
    // Looked up at each call, because tests without screens replace these functions.
    createWebView: (moxelId, options) => sandboxHost.createWebView(moxelId, options),
    removeWebView: (moxelId) => sandboxHost.removeWebView(moxelId),
  });
  return { controller };
}

export const moxelRegistryController: MessengerClient<MoxelRegistryController, MoxelRegistryControllerMessenger> = {
  getMessenger: getMoxelRegistryControllerMessenger,
  init: moxelRegistryControllerInit,
};

export function getMoxelRegistryControllerMessenger(parent: RootMessenger): MoxelRegistryControllerMessenger {
  // The registry needs no actions of others. The MoxelController calls it to get entries, metadata
  // and versions, and hears of changes through registryUpdated.
  return new Messenger({ namespace: 'MoxelRegistryController', parent });
}

export function moxelRegistryControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<MoxelRegistryControllerMessenger>) {
  // The registry address, the signature address and the public key come from the same build
  // settings and belong together; changing one alone would leave them mismatched.
  const controller = new MoxelRegistryController({
    messenger: controllerMessenger,
    state: persistedState.MoxelRegistryController,
    url: { registry: buildSettings.moxelRegistryUrl, signature: buildSettings.moxelRegistrySignatureUrl },
    publicKey: buildSettings.moxelRegistryPublicKey,
    clientConfig: getClientConfig(),
    refetchOnAllowlistMiss: true,
  });
  return { controller };
}

export const cronjobController: MessengerClient<CronjobController, CronjobControllerMessenger> = {
  getMessenger: getCronjobControllerMessenger,
  init: cronjobControllerInit,
};

export function getCronjobControllerMessenger(parent: RootMessenger): CronjobControllerMessenger {
  const messenger: CronjobControllerMessenger = new Messenger({ namespace: 'CronjobController', parent });
  // The handleRequest action is how a due job reaches its Moxel. The five events cover the points
  // at which a Moxel's jobs can appear or disappear.
  parent.delegate({
    messenger,
    actions: ['PermissionController:getPermissions', 'MoxelController:handleRequest'],
    events: [
      'MoxelController:moxelInstalled',
      'MoxelController:moxelUpdated',
      'MoxelController:moxelUninstalled',
      'MoxelController:moxelEnabled',
      'MoxelController:moxelDisabled',
    ],
  });
  return messenger;
}

/**
 * Keeps the cronjob state in a slice of the Redux store, through a state manager, instead of
 * taking it from persistedState as the neighbouring clients do.
 */
export function cronjobControllerInit({ controllerMessenger }: InitRequest<CronjobControllerMessenger>) {
  const controller = new CronjobController({
    messenger: controllerMessenger,
    stateManager: {
      // Without a store there is no earlier state, and undefined is returned instead of touching
      // the store.
      getInitialState: () =>
        ReduxService.hasStore ? selectCronjobControllerStorage(ReduxService.store.getState()) : undefined,
      // Each write is dispatched to the store as it stands at that moment, so the store must exist
      // by the first write.
      set: (state) => ReduxService.store.dispatch(setCronjobControllerState(state)),
    },
  });
  // Both keys are null because the state already goes through the Redux slice above; as const
  // keeps the exact null types for whoever reads the result.
  return { controller, persistedStateKey: null, memStateKey: null } as const;
}
