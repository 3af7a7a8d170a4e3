import {
  type Caip25Authorization,
  Caip25CaveatType,
  Caip25EndowmentPermissionName,
  getAuthorizationDifference,
  getCaipAccountIdsFromCaip25CaveatValue,
  getEvmChainIdOfScope,
  getSessionProperties,
  getSessionScopes,
  type SessionScopeOptions,
} from '@nembra/caip25';
import { Messenger, withTimeLimit } from '@nembra/controller-host';
import {
  createEngineStream,
  JsonRpcEngine,
  type JsonRpcNotification,
  type JsonRpcRequest,
  type Middleware,
  ObjectStream,
  pipeline,
} from '@nembra/json-rpc-engine';
import { isMoxelId, MoxelCaveatType, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import { type NetworkClient, NetworkStatus, query } from '@nembra/network-controller';
import { CAIP_CHANNEL, EIP1193_CHANNEL, NOTIFICATION_NAMES, type ProviderMessage } from '@nembra/page-provider';
import { type Permissions, SubjectType } from '@nembra/permission-controller';
import {
  ApprovalType,
  areAddressesEqual,
  type CaipChainId,
  type Hex,
  type Json,
  JsonRpcError,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { NEMBRA_DOMAIN } from '~/constants/origins';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineEvents } from '~/core/Engine/types';
import { createChainGate, createMoxelMiddleware } from '~/core/Moxels';
import {
  getAuthorizedScopes,
  getCaip25Value,
  getPermittedAccounts,
  removePermittedChain,
  sortMultichainAccountsByLastSelected,
} from '~/core/Permissions';
import { type GuardedAnswer, RequestGuard } from '~/core/RequestGuard';
import {
  createEip5792Middleware,
  createSanitizationMiddleware,
  getSessionCapabilities,
  isInternalOrigin,
  MESSAGE_TYPE,
} from '~/core/RPCMethods';
import { ReduxService } from '~/core/redux/ReduxService';
import { NETWORK_ID_LOADING } from '~/reducers/inpageProvider';
import { AppLogger } from '~/util/logger';
import { AccountChangeNotifier, SOLANA, TRON } from './AccountChangeNotifier';
import { createDupeReqFilterStream } from './createDupeReqFilterStream';
import { followNetworkId } from './followNetworkId';
import { hideEndpoint } from './hideEndpoint';
import { createNodeMiddleware } from './middleware/createNodeMiddleware';
import {
  createLoggerMiddleware,
  createOriginMiddleware,
  createTracingMiddleware,
  createUnsupportedMethodMiddleware,
} from './middleware/general';
import { createGasPriceMiddleware } from './middleware/polyfillGasPrice';
import {
  createMultichainApiMethodMiddleware,
  MultichainApiNotifications,
} from './multichain/createMultichainApiMethodMiddleware';
import {
  type BridgePort,
  Port,
  type PortWindow,
  RemotePort,
  WalletConnectPort,
  type WalletConnectRequestActions,
} from './ports';
import { SubscriptionManager } from './SubscriptionManager';

export type ProviderNetworkState = { chainId: Hex; networkVersion: string };
export type ProviderState = ProviderNetworkState & {
  accounts: Hex[];
  isUnlocked: boolean;
  /** The id of the wallet's own selected network, for older pages. */
  legacyNetworkId: string;
};

export type BackgroundBridgeOptions = {
  /** The page's address. For a remote app, one that names its transport. */
  url: string;
  /** The channel id of a remote connection. */
  channelId?: string;
  isWalletConnect?: boolean;
  /** The name that a remote app gives itself. */
  originMetadata?: { transport: string; selfReportedOrigin: string };
  /** Only a Moxel's connection has a Moxel's id as its origin. */
  subjectType?: SubjectType;
  isMainFrame?: boolean;
  webview?: PortWindow | null;
  /** Sends a message to a remote app. */
  sendMessage?(message: ProviderMessage): unknown;
  wcRequestActions?: WalletConnectRequestActions;
  getRpcMethodMiddleware(options: { getProviderState(): Promise<Json> }): Middleware;
  /** Whether this connection may ask the user now. */
  isTabActive?(): boolean;
  /** For dapps that name a network with each request. If it returns undefined, the dapp's current network is used. */
  getNetworkClientIdOfRequest?(id: unknown): string | undefined;
  /** For connections that store their requests: returns the key under which this request will be looked up. */
  getKeyOfRequest?(id: unknown): string | undefined;
};

/** A change of chain is announced without the network version if the node is slower than this. */
const VERSION_PATIENCE_MS = 500;
/** A session is described without an account's capabilities if the node is slower than this. */
const CAPABILITIES_PATIENCE_MS = 3_000;

const PAYMENTS: readonly string[] = [ApprovalType.Transaction, ApprovalType.TransactionBatch];

const WATCHED_EVENTS = [
  'AccountTreeController:selectedAccountGroupChange',
  'AccountsController:selectedAccountChange',
  'AccountsController:selectedEvmAccountChange',
  'KeyringController:lock',
  'KeyringController:unlock',
  'NetworkController:stateChange',
  'PermissionController:stateChange',
  'SelectedNetworkController:stateChange',
] as const satisfies EngineEvents['type'][];
type WatchedEvents = Extract<EngineEvents, { type: (typeof WATCHED_EVENTS)[number] }>;

/**
 * The wallet's end of one dapp's connection: a page, a WalletConnect session or a remote app. It takes requests on two
 * channels, the Ethereum provider's and that of multichain sessions, and notifies the dapp of changes.
 */
export class BackgroundBridge {
  /** The subject whose permissions and network apply. */
  readonly channelIdOrOrigin: string;
  engine: JsonRpcEngine | undefined;
  /** Undefined until the dapp first uses the multichain channel. */
  multichainEngine: JsonRpcEngine | undefined;
  lastChainIdSent: Hex;
  networkVersionSent = NETWORK_ID_LOADING;

  readonly #options: BackgroundBridgeOptions;
  readonly #port: BridgePort;
  readonly #targetOrigin: string;
  readonly #channels = new Map<string, ObjectStream>();
  readonly #guard: RequestGuard;
  readonly #rpcMethods: Middleware;
  readonly #moxelMethods: Middleware[];
  readonly #subscriptions = new SubscriptionManager((notification) => this.sendNotificationEip1193(notification));
  /** The subscriptions of the multichain channel, by scope. */
  readonly #scopeSubscriptions = new Map<string, SubscriptionManager>();
  /** Subscribes for this connection only, and is cleared when it ends. */
  readonly #messenger: Messenger<'BackgroundBridge', never, WatchedEvents>;
  readonly #deprecatedNetworkVersions = new Map<string, string | null>();
  #accountsSent: Hex[];
  #sessionChangedGeneration = 0;
  #isDisconnected = false;

  constructor(options: BackgroundBridgeOptions) {
    const { url, channelId, webview = null, isMainFrame = true, sendMessage, wcRequestActions = {} } = options;
    this.#options = options;
    this.#targetOrigin = new URL(url).origin;
    this.channelIdOrOrigin = channelId ?? this.#targetOrigin;
    if (isInternalOrigin(this.channelIdOrOrigin) || this.channelIdOrOrigin === 'null') {
      throw new Error('Connections from nembra origin are not allowed');
    }
    const { subjectType = SubjectType.Website } = options;
    if (isMoxelId(this.channelIdOrOrigin) !== (subjectType === SubjectType.Moxel)) {
      throw new Error('Only a Moxel speaks under its id');
    }
    this.#guard = new RequestGuard({
      subject: this.channelIdOrOrigin,
      isInFront: options.isTabActive,
      getKeyOfRequest: options.getKeyOfRequest,
    });
    if (options.isWalletConnect) this.#port = new WalletConnectPort(wcRequestActions, () => this.#getAccounts());
    else this.#port = sendMessage ? new RemotePort(sendMessage) : new Port(webview, isMainFrame);
    const { controllerMessenger } = EngineHolder;
    this.#messenger = new Messenger({ namespace: 'BackgroundBridge', parent: controllerMessenger });
    controllerMessenger.delegate({ messenger: this.#messenger, events: WATCHED_EVENTS });
    this.#rpcMethods = options.getRpcMethodMiddleware({ getProviderState: () => this.getState() as Promise<Json> });
    this.#moxelMethods = createMoxelMiddleware(this.channelIdOrOrigin, subjectType);
    this.lastChainIdSent = this.#getChainId();
    this.#accountsSent = this.#getAccounts();
    this.setupProviderConnectionEip1193(this.#openChannel(EIP1193_CHANNEL));
    // An app on another device does not notice a restart of the wallet, and goes on waiting for notifications.
    if (options.originMetadata && getCaip25Value(this.channelIdOrOrigin)?.isMultichainOrigin) this.#openCaipChannel();
    this.#watchWallet();
    followNetworkId();
  }

  /** Handles a message of the dapp on the channel that it names. */
  onMessage({ name, data }: ProviderMessage): void {
    if (this.#isDisconnected) return;
    if (name === CAIP_CHANNEL && !this.#channels.has(name)) this.#openCaipChannel();
    this.#channels.get(name)?.push(data);
  }

  /** Call this when the dapp is gone: nothing more is sent to it, and its open requests to the user are withdrawn. */
  onDisconnect(): void {
    if (this.#isDisconnected) return;
    this.#isDisconnected = true;
    this.#messenger.unsubscribeAll();
    for (const stream of this.#channels.values()) stream.destroy();
    this.#channels.clear();
    this.#subscriptions.destroy();
    for (const manager of this.#scopeSubscriptions.values()) manager.destroy();
    this.#scopeSubscriptions.clear();
    this.#guard.end();
  }

  /** For requests to the user that come from outside the two channels. The approval must have `id` as its id or key. */
  guardRequest<Result>(id: unknown, answer: GuardedAnswer<Result>): Promise<Result> {
    return this.#guard.run(id, answer);
  }

  /** Call this when the dapp no longer waits for the request, so that the user cannot approve it any more. */
  withdrawRequest(id: unknown): void {
    this.#guard.withdraw(undefined, id);
  }

  /** Call this when the user switches to another page: requests of this one must not cover it. */
  withdrawRequests(): void {
    this.#guard.withdraw();
  }

  /** The state that a provider requests when it starts. */
  async getState(): Promise<ProviderState> {
    const { chainId, networkVersion } = await this.getProviderNetworkState(this.channelIdOrOrigin);
    const accounts = this.#getAccounts();
    const { isUnlocked } = EngineHolder;
    return { accounts, chainId, networkVersion, isUnlocked, legacyNetworkId: this.legacyNetworkId() };
  }

  /** The id of the wallet's selected network, in the form that older pages know. */
  legacyNetworkId(): string {
    const { selectedNetworkClientId, networksMetadata } = EngineHolder.context.NetworkController.state;
    const isAvailable = networksMetadata[selectedNetworkClientId]?.status === NetworkStatus.Available;
    return isAvailable ? ReduxService.store.getState().inpageProvider.networkId : NETWORK_ID_LOADING;
  }

  async getProviderNetworkState(
    origin: string = NEMBRA_DOMAIN,
    networkClientId = EngineHolder.context.SelectedNetworkController.getNetworkClientIdForDomain(origin),
  ): Promise<ProviderNetworkState> {
    const client = getClient(networkClientId);
    const known = this.#deprecatedNetworkVersions.get(networkClientId) || undefined;
    const networkVersion = known ?? (await this.#readNetworkVersion(networkClientId, client));
    return { chainId: client.configuration.chainId, networkVersion: networkVersion ?? NETWORK_ID_LOADING };
  }

  /** Announces a new chain at once, and its network version as soon as that is known. */
  async onStateUpdate(): Promise<void> {
    const networkClientId = this.#getNetworkClientId();
    const { chainId } = getClient(networkClientId).configuration;
    if (chainId !== this.lastChainIdSent) {
      this.lastChainIdSent = chainId;
      this.#withdrawPayments();
      this.networkVersionSent = this.#deprecatedNetworkVersions.get(networkClientId) || NETWORK_ID_LOADING;
      this.notifyChainChanged({ chainId, networkVersion: this.networkVersionSent });
    }
    const state = await this.getProviderNetworkState(this.channelIdOrOrigin, networkClientId);
    const isOvertaken = this.#isDisconnected || this.#getNetworkClientId() !== networkClientId;
    if (isOvertaken || [this.networkVersionSent, NETWORK_ID_LOADING].includes(state.networkVersion)) return;
    this.networkVersionSent = state.networkVersion;
    this.notifyChainChanged(state);
  }

  /** Announces the selected account, if the dapp may see it. */
  notifySelectedAddressChanged(address: string): void {
    try {
      const accounts = this.#getAccounts();
      const selected = accounts.find((account) => areAddressesEqual(account, address));
      if (selected) this.#announceAccounts([selected, ...accounts.filter((account) => account !== selected)]);
    } catch (error) {
      AppLogger.error(error, 'BackgroundBridge: failed to notify of the selected account');
    }
  }

  notifyChainChanged(state: ProviderNetworkState): void {
    this.sendNotificationEip1193({ method: NOTIFICATION_NAMES.chainChanged, params: state });
  }

  sendNotificationEip1193(notification: JsonRpcNotification): void {
    this.engine?.emit('notification', notification);
  }

  setupProviderConnectionEip1193(connection: ObjectStream): void {
    this.engine = this.setupProviderEngineEip1193();
    connect(connection, this.engine, { getChainId: () => this.#getChainId() });
  }

  setupProviderConnectionCaip(connection: ObjectStream): void {
    const engine = this.setupProviderEngineCaip();
    this.multichainEngine = engine;
    connect(connection, engine, {
      onEnd: () => {
        this.multichainEngine = undefined;
      },
    });
  }

  setupProviderEngineEip1193(): JsonRpcEngine {
    const engine = new JsonRpcEngine({ translateError: hideEndpoint });
    engine.push(
      ...this.#createFirstMiddleware(),
      ...this.#createMethodMiddleware(this.#subscriptions.createMiddleware(getClient), createGasPriceMiddleware()),
    );
    return engine;
  }

  setupProviderEngineCaip(): JsonRpcEngine {
    const origin = this.channelIdOrOrigin;
    const { PermissionController } = EngineHolder.context;
    const engine = new JsonRpcEngine({ translateError: hideEndpoint });
    engine.push(
      ...this.#createFirstMiddleware(),
      createChainGate(origin, this.#options.subjectType ?? SubjectType.Website),
      (request, response, next, end) =>
        request.method === MESSAGE_TYPE.WALLET_CREATE_SESSION ? this.#rpcMethods(request, response, next, end) : next(),
      createMultichainApiMethodMiddleware({
        getSession: () => {
          const value = getCaip25Value(origin);
          return value && hideWhileLocked(value);
        },
        getSessionScopes: (value) => getSessionScopes(value, this.#scopeOptions),
        describeSession: async (value) => ({
          sessionScopes: getSessionScopes(value, this.#scopeOptions),
          // The site is connected, whether or not its chains answer.
          sessionProperties: await readSessionProperties(value).catch(() => value.sessionProperties),
        }),
        isScopeSupported(scope) {
          const { MultichainRoutingService, NetworkController } = EngineHolder.context;
          const chainId = getEvmChainIdOfScope(scope);
          // If no account handles a chain's requests, there is nothing to connect.
          if (!chainId) return MultichainRoutingService.getSupportedMethods(scope as CaipChainId).length > 0;
          return NetworkController.getNetworkConfigurationByChainId(chainId) !== undefined;
        },
        requestPermissions: (requested, { key }) =>
          PermissionController.requestPermissions({ origin }, requested, { metadata: key ? { requestKey: key } : {} }),
        revokePermission: (name) => PermissionController.revokePermission(origin, name),
        removeChains(scopes) {
          for (const scope of scopes) if (getCaip25Value(origin)) removePermittedChain(origin, scope as CaipChainId);
        },
        invoke: (request, scope, accounts) => {
          const chainId = getEvmChainIdOfScope(scope);
          if (chainId) return this.#invoke(request, chainId);
          const { originMetadata } = this.#options;
          const key = crypto.randomUUID();
          request.claim?.(key);
          const { method, params } = request;
          return EngineHolder.context.MultichainRoutingService.handleRequest({
            key,
            claim: request.claim,
            connectedAddresses: accounts,
            origin,
            originMetadata,
            scope: scope as CaipChainId,
            request: { method, params: params as Json },
          });
        },
      }),
    );
    return engine;
  }

  /** These subscriptions all end with the connection. */
  setupCaipEventSubscriptions(): void {
    const getSession = () => getCaip25Value(this.channelIdOrOrigin);
    const [solana, tron] = [SOLANA, TRON].map(
      (kind) =>
        new AccountChangeNotifier(kind, getSession, (addresses, scope) => {
          if (EngineHolder.isUnlocked) this._notifyMultichainAccountChange(addresses, scope);
        }),
    ) as [AccountChangeNotifier, AccountChangeNotifier];
    this.#watchScopes((value, previous) => this.handleCaipSessionScopeChanges(value, previous));
    for (const notifier of [solana, tron]) {
      this.#watchScopes(notifier.handleScopeChanges);
      this.#messenger.subscribe('AccountsController:selectedAccountChange', notifier.handleSelectedAccountChange);
      this.#messenger.subscribe(
        'AccountTreeController:selectedAccountGroupChange',
        notifier.handleSelectedAccountGroupChange,
      );
    }
    const tellOfSession = () => {
      const session = getSession();
      if (session) this.notifyCaipAuthorizationChange(session);
    };
    this.#messenger.subscribe('AccountTreeController:selectedAccountGroupChange', tellOfSession);
    if (!this.#keepsAccountsWhileLocked) this.#messenger.subscribe('KeyringController:lock', tellOfSession);
    this.#messenger.subscribe('KeyringController:unlock', () => {
      tellOfSession();
      for (const notifier of [solana, tron]) notifier.notifyCurrentAccount();
    });
    for (const notifier of [solana, tron]) notifier.notifyCurrentAccount();
    const session = getSession();
    if (session) this.#followScopes(session);
  }

  handleCaipSessionScopeChanges(value: Caip25Authorization, previous: Caip25Authorization | undefined): void {
    const { changedAuthorization, removedAuthorization } = getAuthorizationDifference(
      value,
      previous ?? { requiredScopes: {}, optionalScopes: {}, sessionProperties: {} },
    );
    for (const scope of Object.keys(getSessionScopes(removedAuthorization, this.#scopeOptions))) {
      this.removeMultichainApiEthSubscriptionMiddleware({ scope });
    }
    this.#followScopes(changedAuthorization);
    // The notification has the whole session: the changes alone do not say which scopes are left.
    this.notifyCaipAuthorizationChange(value);
  }

  /** Sends the dapp its current session. Never fails. */
  async notifyCaipAuthorizationChange(value: Caip25Authorization): Promise<void> {
    if (!this.multichainEngine) return;
    this.#sessionChangedGeneration += 1;
    const generation = this.#sessionChangedGeneration;
    const seen = hideWhileLocked(value);
    try {
      const sessionScopes = getSessionScopes(seen, this.#scopeOptions);
      let sessionProperties: Record<string, Json> | undefined;
      try {
        sessionProperties = await readSessionProperties(seen);
      } catch (error) {
        AppLogger.error(error, 'BackgroundBridge: failed to compute session properties for wallet_sessionChanged');
      }
      // A slow look-up must not put an older session over a newer one.
      if (generation !== this.#sessionChangedGeneration) return;
      this.multichainEngine?.emit('notification', {
        method: MultichainApiNotifications.sessionChanged,
        params: { sessionScopes, ...(sessionProperties && { sessionProperties }) },
      });
    } catch (error) {
      AppLogger.error(error, 'BackgroundBridge: failed to notify CAIP authorization change');
    }
  }

  _notifyMultichainAccountChange(addresses: string[], scope: string): void {
    const notification = { method: NOTIFICATION_NAMES.accountsChanged, params: addresses };
    this.#notifyScope(scope, notification);
  }

  addMultichainApiEthSubscriptionMiddleware({ scope }: { scope: string }): void {
    if (this.#scopeSubscriptions.has(scope)) return;
    this.#scopeSubscriptions.set(
      scope,
      new SubscriptionManager((notification) => this.#notifyScope(scope, notification)),
    );
  }

  removeMultichainApiEthSubscriptionMiddleware({ scope }: { scope: string }): void {
    this.#scopeSubscriptions.get(scope)?.destroy();
    this.#scopeSubscriptions.delete(scope);
  }

  readonly #scopeOptions: SessionScopeOptions = {
    getNonEvmSupportedMethods: (scope) => EngineHolder.context.MultichainRoutingService.getSupportedMethods(scope),
    sortAccountIdsByLastSelected: sortMultichainAccountsByLastSelected,
  };

  #openCaipChannel(): void {
    this.setupProviderConnectionCaip(this.#openChannel(CAIP_CHANNEL));
    this.setupCaipEventSubscriptions();
  }

  #openChannel(name: string): ObjectStream {
    const channel = new ObjectStream({
      write: (data) => {
        try {
          this.#port.postMessage({ name, data }, this.#targetOrigin);
        } catch (error) {
          // A message that cannot be delivered must not end the connection.
          AppLogger.error(error, 'BackgroundBridge: failed to reach the dapp');
        }
      },
    });
    this.#channels.set(name, channel);
    return channel;
  }

  /**
   * A dapp would look for its payment on the new network, not find it, and perhaps request it again. Dapps that name a
   * network with each request know where to look.
   */
  #withdrawPayments(): void {
    if (!this.#options.getNetworkClientIdOfRequest) this.#guard.withdraw(({ type }) => PAYMENTS.includes(type));
  }

  #createFirstMiddleware(): Middleware[] {
    const origin = this.channelIdOrOrigin;
    return [
      createOriginMiddleware({ origin }),
      createLoggerMiddleware({ origin }),
      this.#guard.createMiddleware(),
      (request, _response, next) => {
        const named = this.#options.getNetworkClientIdOfRequest?.(request.id);
        request.networkClientId =
          named ?? EngineHolder.context.SelectedNetworkController.getNetworkClientIdForDomain(origin);
        request.isNembraInternal = request.method === MESSAGE_TYPE.GET_PROVIDER_STATE;
        next();
      },
    ];
  }

  #createMethodMiddleware(...reads: Middleware[]): Middleware[] {
    return [
      createTracingMiddleware(),
      createUnsupportedMethodMiddleware(),
      ...this.#moxelMethods,
      createEip5792Middleware(),
      this.#rpcMethods,
      ...reads,
      createSanitizationMiddleware(),
      createNodeMiddleware(),
    ];
  }

  async #invoke(request: JsonRpcRequest, chainId: Hex): Promise<unknown> {
    const networkClientId = EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId);
    const subscriptions = this.#scopeSubscriptions.get(toEvmCaipChainId(chainId));
    const engine = new JsonRpcEngine({ translateError: hideEndpoint });
    engine.push(...this.#createMethodMiddleware(...(subscriptions ? [subscriptions.createMiddleware(getClient)] : [])));
    const { error, result } = await engine.respond({ ...request, id: request.id ?? 0, networkClientId });
    if (error) throw new JsonRpcError(error.code, error.message, error.data);
    return result;
  }

  #followScopes(value: Caip25Authorization): void {
    for (const [scope, { methods, notifications }] of Object.entries(getSessionScopes(value, this.#scopeOptions))) {
      const isOffered = notifications.includes('eth_subscription') && methods.includes('eth_subscribe');
      if (isOffered && getEvmChainIdOfScope(scope)) this.addMultichainApiEthSubscriptionMiddleware({ scope });
      else this.removeMultichainApiEthSubscriptionMiddleware({ scope });
    }
  }

  #notifyScope(scope: string, notification: JsonRpcNotification): void {
    const params = { scope, notification };
    this.multichainEngine?.emit('notification', { method: MultichainApiNotifications.walletNotify, params });
  }

  #watchWallet(): void {
    const subject = this.channelIdOrOrigin;
    // Either controller can change the chain. With a selector, each event would miss what the other has changed.
    const checkChain = () => (this.#getChainId() === this.lastChainIdSent ? undefined : this.onStateUpdate());
    this.#messenger.subscribe('NetworkController:stateChange', checkChain);
    this.#messenger.subscribe('SelectedNetworkController:stateChange', checkChain);
    this.#watchScopes(() => this.#announceAccounts(this.#getAccounts()));
    this.#messenger.subscribe(
      'PermissionController:stateChange',
      (permissions: Permissions | undefined, previous: Permissions | undefined) => {
        const left = listHeld(permissions);
        if (listHeld(previous).every((name) => left.includes(name))) return;
        // The permission request that causes this change is still being answered, so it is kept. If no permission is
        // left, it is withdrawn too.
        this.#guard.withdraw(({ type }) => left.length === 0 || type !== ApprovalType.RequestPermissions);
      },
      ({ subjects }) => (Object.hasOwn(subjects, subject) ? subjects[subject]?.permissions : undefined),
    );
    this.#messenger.subscribe('AccountsController:selectedEvmAccountChange', ({ address }) =>
      this.notifySelectedAddressChanged(address),
    );
    const tellOfLock = () => {
      const accounts = this.#getAccounts();
      this.#accountsSent = accounts;
      const params = { isUnlocked: EngineHolder.isUnlocked, accounts };
      this.sendNotificationEip1193({ method: NOTIFICATION_NAMES.unlockStateChanged, params });
    };
    this.#messenger.subscribe('KeyringController:unlock', tellOfLock);
    this.#messenger.subscribe('KeyringController:lock', () => {
      if (!this.#keepsAccountsWhileLocked) tellOfLock();
      // The next user to unlock may be somebody else, or may not remember what the request was for.
      this.#guard.withdraw();
    });
  }

  #announceAccounts(accounts: Hex[]): void {
    if (accounts.join() === this.#accountsSent.join()) return;
    this.#accountsSent = accounts;
    this.sendNotificationEip1193({ method: NOTIFICATION_NAMES.accountsChanged, params: accounts });
  }

  /**
   * A phone locks long before the user of an app on another device is done. The app would take them for disconnected,
   * though its requests wait for the unlock.
   */
  get #keepsAccountsWhileLocked(): boolean {
    return this.#options.originMetadata !== undefined;
  }

  #getAccounts(): Hex[] {
    return getPermittedAccounts(this.channelIdOrOrigin);
  }

  #getNetworkClientId(): string {
    return EngineHolder.context.SelectedNetworkController.getNetworkClientIdForDomain(this.channelIdOrOrigin);
  }

  #getChainId(): Hex {
    return getClient(this.#getNetworkClientId()).configuration.chainId;
  }

  async #readNetworkVersion(networkClientId: string, { provider }: NetworkClient): Promise<string | null> {
    const asked = query<unknown>(provider, 'net_version').then(
      (version) => (typeof version === 'string' && version ? version : null),
      () => null,
    );
    void asked.then((version) => this.#deprecatedNetworkVersions.set(networkClientId, version));
    return withTimeLimit(asked, VERSION_PATIENCE_MS, () => null);
  }

  #watchScopes(handler: (value: Caip25Authorization, previous: Caip25Authorization | undefined) => void): void {
    this.#messenger.subscribe('PermissionController:stateChange', handler, getAuthorizedScopes(this.channelIdOrOrigin));
  }
}

function getClient(networkClientId: string): NetworkClient {
  return EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
}

/** Every permission, account and Moxel that a dapp may use. */
function listHeld(permissions: Permissions = {}): string[] {
  const read = (name: string, caveatType: string) =>
    permissions[name]?.caveats?.find(({ type }) => type === caveatType)?.value;
  const scopes = read(Caip25EndowmentPermissionName, Caip25CaveatType) as Caip25Authorization | undefined;
  const moxels = read(WALLET_MOXEL_PERMISSION_KEY, MoxelCaveatType.MoxelIds) as object | undefined;
  return [
    ...Object.keys(permissions),
    ...(scopes ? getCaipAccountIdsFromCaip25CaveatValue(scopes) : []),
    ...Object.keys(moxels ?? {}),
  ];
}

/** On both channels, a dapp sees no accounts while the wallet is locked. */
function hideWhileLocked<Value extends Caip25Authorization>(value: Value): Value {
  if (EngineHolder.isUnlocked) return value;
  const empty = (scopes: Value['requiredScopes']) =>
    Object.fromEntries(Object.entries(scopes).map(([scope, granted]) => [scope, { ...granted, accounts: [] }]));
  return { ...value, requiredScopes: empty(value.requiredScopes), optionalScopes: empty(value.optionalScopes) };
}

function readSessionProperties(value: Caip25Authorization): Promise<Record<string, Json>> {
  const properties = getSessionProperties(value, { getCapabilities: getSessionCapabilities });
  return withTimeLimit(properties, CAPABILITIES_PATIENCE_MS, () => value.sessionProperties);
}

/** Connects a channel to its engine until either ends. */
function connect(
  connection: ObjectStream,
  engine: JsonRpcEngine,
  { getChainId, onEnd }: { getChainId?: () => string; onEnd?: () => void },
): void {
  const answers = createEngineStream({ engine });
  pipeline([connection, createDupeReqFilterStream(answers, getChainId), answers, connection], (error) => {
    engine.destroy();
    onEnd?.();
    if (error) AppLogger.log('Error with provider stream conn', error);
  });
}
