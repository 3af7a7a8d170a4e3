import { wait } from '@nembra/controller-host';
import { isPublicKey, SessionError } from '@nembra/mobile-wallet-protocol';
import { disconnectAll, resetApprovedHosts, resetConnections, resetDappConnections } from '~/actions/sdk';
import { BuildConstants } from '~/constants/BuildConstants';
import { EngineHolder } from '~/core/Engine/holder';
import { endStrays, openRelay } from '~/core/RelaySessions';
import {
  checkRemoteSubject,
  connectionsChanged,
  RemoteTransport,
  revokePermissions,
  waitForKeychainUnlocked,
} from '~/core/RemoteConnections';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { type AppPhase, appState } from '~/platform/app-state';
import { backgroundTimer } from '~/platform/background-timer';
import { buildSettings } from '~/platform/build-settings';
import type { ConnectionProps, DappConnection, OriginatorInfo } from '~/reducers/sdk';
import { flushSlices } from '~/store/persistSlices';
import { AppLogger, DevLogger } from '~/util/logger';
import { closeSheet } from '~/util/navigation/closeSheet';
import { Connection } from './Connection';
import { DEFAULT_SESSION_TIMEOUT_MS, RELAY_NAME } from './constants';
import { DeeplinkProtocolService } from './DeeplinkProtocolService';
import { getSDKConnect, holdSDKConnect } from './holder';

const { SDK_REMOTE_ORIGIN } = BuildConstants.QX_SDK;
const { MODAL, ONBOARDING, LOCK_SCREEN, SHEET } = RouteNames;

/** An answer that the user has just given can still be sent after they have switched to the other app. */
const BACKGROUND_GRACE_MS = 30_000;
const RESUME_PAUSE_MS = 500;

const UNTOUCHED_ROUTES: readonly unknown[] = [LOCK_SCREEN, ONBOARDING.LOGIN, SHEET.ACCOUNT_CONNECT];

export type SocketRequest = {
  channelId: string;
  origin: string;
  otherPublicKey: string;
  originatorInfo: OriginatorInfo;
  protocolVersion?: number;
  trigger?: string;
};

/** Holds every channel of the first protocol version, their approvals, and what is shown while they connect. */
export class SDKConnect {
  state = {
    navigation: undefined as NavigationReference | undefined,
    connections: {} as Record<string, ConnectionProps>,
    connected: {} as Record<string, Connection>,
    connecting: {} as Record<string, true>,
    approvedHosts: {} as Record<string, number>,
    disabledHosts: {} as Record<string, number>,
    dappConnections: {} as Record<string, DappConnection>,
    sdkLoadingState: {} as Record<string, true>,
    paused: false,
    reconnected: false,
    appStateListener: undefined as (() => void) | undefined,
    timeout: undefined as (() => void) | undefined,
    _initializing: undefined as Promise<void> | undefined,
    _initialized: false,
    deeplinkingServiceStarted: false,
  };
  deeplinkingService: DeeplinkProtocolService | undefined;

  static getInstance(): SDKConnect {
    const instance = getSDKConnect() ?? new SDKConnect();
    holdSDKConnect(instance);
    return instance;
  }

  init({ navigation, context }: { navigation?: NavigationReference; context: string }): Promise<void> {
    const { state } = this;
    if (state._initializing) {
      DevLogger.log(`SDKConnect::init()[${context}] -- already initializing -- wait for completion`);
      return state._initializing;
    }
    if (state._initialized) {
      DevLogger.log(`SDKConnect::init()[${context}] -- SKIP -- already initialized`, state.connections);
      return Promise.resolve();
    }
    state._initializing = this.#start(navigation).finally(() => {
      state._initializing = undefined;
    });
    return state._initializing;
  }

  async postInit(): Promise<void> {
    this.deeplinkingService ??= new DeeplinkProtocolService(this);
    await this.deeplinkingService.ready;
    this.state.deeplinkingServiceStarted = true;
    this.state.appStateListener ??= appState.subscribe((phase) => void this.handleAppState(phase));
    await this.reconnectAll();
    connectionsChanged();
  }

  /** Opens a channel for an app from a link or a code, or resumes the existing one. */
  async connectToChannel(request: SocketRequest): Promise<void> {
    const { channelId, origin, otherPublicKey, originatorInfo, protocolVersion, trigger = 'deeplink' } = request;
    const { state } = this;
    await this.init({ context: 'connectToChannel' });
    checkRemoteSubject({ transport: RemoteTransport.SDKv1, subject: channelId });
    if (!isPublicKey(otherPublicKey) || state.dappConnections[channelId]) {
      throw new SessionError('The link does not name a channel of its own', 'invalid');
    }
    const known = state.connections[channelId];
    if (known) {
      // Only the app with the channel's key can resume it.
      if (known.otherPublicKey !== otherPublicKey)
        throw new SessionError('The channel belongs to another app', 'invalid');
      if (!state.connected[channelId]) {
        await this.reconnect({
          channelId,
          otherPublicKey,
          initialConnection: false,
          trigger,
          context: 'connectToChannel',
        });
      }
      return;
    }
    if (state.connecting[channelId]) return;
    revokePermissions(channelId);
    state.connecting[channelId] = true;
    await this.updateSDKLoadingState({ channelId, loading: true });
    const now = Date.now();
    const record: ConnectionProps = {
      id: channelId,
      origin,
      otherPublicKey,
      originatorInfo,
      protocolVersion,
      relayPersistence: true,
      connectedAt: now,
      validUntil: now + DEFAULT_SESSION_TIMEOUT_MS,
    };
    try {
      const connection = await this.#createConnection(record, { trigger, initialConnection: true });
      state.connected[channelId] = connection;
      state.connections[channelId] = record;
      await connection.connect({ withKeyExchange: true, authorized: false });
      ReduxService.store.dispatch(resetConnections({ ...state.connections }));
      connectionsChanged();
      // Stored at once, in case the app is killed. If that fails, which is reported there, the channel still works.
      await flushSlices().catch(() => undefined);
    } catch (error) {
      await this.removeChannel({ channelId });
      throw error;
    } finally {
      delete state.connecting[channelId];
      await this.updateSDKLoadingState({ channelId, loading: false });
    }
  }

  async reconnect(options: {
    channelId: string;
    otherPublicKey: string;
    protocolVersion?: number;
    initialConnection: boolean;
    trigger: string;
    context: string;
  }): Promise<void> {
    const { channelId, trigger, initialConnection, context } = options;
    const { connections, connected, connecting } = this.state;
    const record = connections[channelId];
    DevLogger.log(`SDKConnect::reconnect id=${channelId} context=${context}`);
    if (!record || connected[channelId] || connecting[channelId]) return;
    connecting[channelId] = true;
    try {
      // If this fails, the storage may work at the next start, so the channel is kept.
      const connection = await this.#createConnection(record, { trigger, initialConnection });
      connected[channelId] = connection;
      try {
        await connection.connect({ withKeyExchange: false, authorized: true });
      } catch (error) {
        // Its permission would otherwise remain without a connection that can ever work.
        await this.removeChannel({ channelId });
        throw error;
      }
    } finally {
      delete connecting[channelId];
    }
  }

  async reconnectAll(): Promise<void> {
    const { state } = this;
    DevLogger.log(`SDKConnect::reconnectAll paused=${state.paused} reconnected=${state.reconnected}`);
    if (state.reconnected) {
      DevLogger.log('SDKConnect::reconnectAll - already reconnected');
      return;
    }
    const records = Object.values(state.connections);
    for (const { id, origin, relayPersistence, protocolVersion, otherPublicKey } of records) {
      const isConnecting = state.connecting[id] === true;
      const isConnected = state.connected[id]?.remote.isConnected() ?? false;
      const rest = `origin=${origin} relayPersistence=${relayPersistence} protocolVersion=${protocolVersion}`;
      if (isConnecting || isConnected) {
        DevLogger.log(
          `SDKConnect::reconnectAll -- SKIP connected / connecting -- ${id} connected=${isConnected} connecting=${isConnecting} ${rest}`,
        );
        continue;
      }
      DevLogger.log(`SDKConnect::reconnectAll - reconnecting to ${id} ${rest}`);
      this.reconnect({
        channelId: id,
        protocolVersion,
        otherPublicKey,
        initialConnection: false,
        trigger: 'reconnect',
        context: 'reconnectAll',
      }).catch((error) => AppLogger.log(error, `SDKConnect::reconnectAll error reconnecting to ${id}`));
    }
    state.reconnected = true;
    DevLogger.log(`SDKConnect::reconnectAll - channelIds=${records.length} - done`);
  }

  approveHost({ host }: { host: string }): void {
    const { state } = this;
    const channelId = host.replace(SDK_REMOTE_ORIGIN, '');
    if (state.disabledHosts[host]) return;
    const lastAuthorized = Date.now() + DEFAULT_SESSION_TIMEOUT_MS;
    state.approvedHosts[host] = lastAuthorized;
    DevLogger.log(`SDKConnect approveHost ${host}`, state.approvedHosts);
    const record = state.connections[channelId];
    if (record) state.connections[channelId] = { ...record, lastAuthorized };
    const connection = state.connected[channelId];
    if (connection) connection.lastAuthorized = lastAuthorized;
    this.#store();
  }

  disapproveChannel(channelId: string): void {
    const { connections, approvedHosts } = this.state;
    const origin = SDK_REMOTE_ORIGIN + channelId;
    DevLogger.log(`SDKConnect::disapproveChannel - ${origin} - channelId=${channelId}`, connections);
    const record = connections[channelId];
    delete approvedHosts[origin];
    if (!record) return;
    connections[channelId] = { ...record, lastAuthorized: 0 };
    // Without this, the next start would find the expired approval.
    this.#store();
  }

  /** Deletes the stored connection: the app stays connected until it leaves, and is not restored later. */
  invalidateChannel({ channelId }: { channelId: string }): void {
    const { state } = this;
    const origin = SDK_REMOTE_ORIGIN + channelId;
    state.disabledHosts[origin] = 0;
    delete state.approvedHosts[origin];
    delete state.connecting[channelId];
    delete state.connections[channelId];
    this.#store();
  }

  /** Ends a channel, or the connection of an app that communicates by links. It has ended here at once. */
  async removeChannel({ channelId }: { channelId: string }): Promise<{ told: Promise<boolean> }> {
    const { state } = this;
    const connection = state.connected[channelId];
    delete state.connected[channelId];
    delete state.connecting[channelId];
    delete state.connections[channelId];
    delete state.approvedHosts[SDK_REMOTE_ORIGIN + channelId];
    if (state.dappConnections[channelId]) {
      delete state.dappConnections[channelId];
      ReduxService.store.dispatch(resetDappConnections({ ...state.dappConnections }));
      this.deeplinkingService?.removeConnection(channelId);
    }
    this.#store();
    revokePermissions(channelId);
    connectionsChanged();
    if (connection) return connection.removeConnection({ context: 'removeChannel' });
    await this.#forgetKeys(channelId);
    return { told: Promise.resolve(false) };
  }

  /** For callers that cannot wait, such as message handlers. */
  removeInBackground(channelId: string): void {
    this.removeChannel({ channelId }).catch((error) => AppLogger.error(error, 'A channel could not be removed'));
  }

  async removeAll(): Promise<boolean> {
    const { state } = this;
    const remove = (ids: string[]) => Promise.all(ids.map((channelId) => this.removeChannel({ channelId })));
    try {
      await Promise.all([
        remove(Object.keys(state.connections)),
        remove(Object.keys(this.loadDappConnections() ?? {})),
      ]);
      Object.assign(state, {
        approvedHosts: {},
        disabledHosts: {},
        connections: {},
        dappConnections: {},
        connected: {},
        connecting: {},
        paused: false,
      });
      this.#store();
      ReduxService.store.dispatch(resetDappConnections({}));
      return true;
    } catch {
      return false;
    }
  }

  getConnected = (): Record<string, Connection> => this.state.connected;

  loadDappConnections(): Record<string, DappConnection> | undefined {
    const { dappConnections } = ReduxService.store.getState().sdk;
    return Object.keys(dappConnections).length > 0 ? { ...dappConnections } : undefined;
  }

  async addDappConnection(record: DappConnection): Promise<void> {
    this.state.dappConnections[record.id] = record;
    ReduxService.store.dispatch(resetDappConnections({ ...this.state.dappConnections }));
    connectionsChanged();
  }

  updateOriginatorInfos({ channelId, originatorInfo }: { channelId: string; originatorInfo: OriginatorInfo }): void {
    const { connections } = this.state;
    const record = connections[channelId];
    if (!record) return;
    connections[channelId] = { ...record, originatorInfo, connected: true };
    DevLogger.log('SDKConnect::updateOriginatorInfos', connections);
    ReduxService.store.dispatch(resetConnections({ ...connections }));
  }

  async updateSDKLoadingState({ channelId, loading }: { channelId: string; loading: boolean }): Promise<void> {
    const { sdkLoadingState } = this.state;
    if (loading) sdkLoadingState[channelId] = true;
    else delete sdkLoadingState[channelId];
    const route = this.#currentRoute;
    DevLogger.log(`updateSDKLoadingState:: currentRouteName=${route} loading=${loading}`);
    if (UNTOUCHED_ROUTES.includes(route)) return;
    if (Object.keys(sdkLoadingState).length > 0) {
      const keyringController = EngineHolder.context.KeyringController;
      await waitForKeychainUnlocked({ keyringController, context: 'updateSDKLoadingState' });
      // The connection may have been established, or failed, while the wallet was locked.
      if (Object.keys(this.state.sdkLoadingState).length === 0 || this.#currentRoute === SHEET.SDK_LOADING) return;
      this.#navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.SDK_LOADING } as never);
      return;
    }
    await this.hideLoadingState().catch((error) =>
      DevLogger.log("SDKConnect::updateSDKLoadingState - can't hide loading state", error),
    );
  }

  async hideLoadingState(): Promise<void> {
    this.state.sdkLoadingState = {};
    const route = this.#currentRoute;
    DevLogger.log(`SDKConnect::hideLoadingState currentRoute=${route}`);
    // If another sheet covers it, this one closes right after that: the user could not close it later.
    closeSheet(SHEET.SDK_LOADING);
  }

  async handleAppState(phase: AppPhase): Promise<void> {
    const { state } = this;
    state.timeout?.();
    state.timeout = undefined;
    if (phase === 'background') state.timeout = backgroundTimer.start(BACKGROUND_GRACE_MS, () => this.pause());
    if (phase !== 'active' || !state.paused) return;
    state.paused = false;
    await Promise.all(Object.keys(state.connected).map((channelId) => this.resume({ channelId })));
  }

  pause(): void {
    const { state } = this;
    if (state.paused) return;
    for (const [id, connection] of Object.entries(state.connected)) {
      if (!connection.remote.isReady()) {
        DevLogger.log(`SDKConnect::pause - SKIP - non active connection ${id}`);
        continue;
      }
      DevLogger.log(`SDKConnect::pause - pausing ${id}`);
      connection.pause();
      DevLogger.log(`SDKConnect::pause - done - paused=${connection.remote.isPaused()}`);
    }
    state.paused = true;
    state.connecting = {};
    ReduxService.store.dispatch(disconnectAll());
  }

  async resume({ channelId }: { channelId: string }): Promise<void> {
    const { connected, connecting, paused } = this.state;
    const connection = connected[channelId];
    const session = connection?.remote;
    const isResumed = connection?.isResumed ?? false;
    const isConnected = session?.isConnected() ?? false;
    const isConnecting = connecting[channelId] === true;
    DevLogger.log(
      `SDKConnect::resume channel=${channelId} alreadyResumed=${isResumed} session=${session !== undefined} paused=${paused} connected=${isConnected} connecting=${isConnecting}`,
    );
    if (!connection || !session || isConnected || isResumed || isConnecting) {
      DevLogger.log(`SDKConnect::_handleAppState - SKIP - connection.resumed=${isResumed}`);
      return;
    }
    connection.resume();
    await wait(RESUME_PAUSE_MS);
    DevLogger.log(`SDKConnect::_handleAppState - done resuming - socket_connected=${session.isConnected()}`);
  }

  /** Stops everything and keeps what is stored, so that it can be started again. */
  async unmount(): Promise<void> {
    const { state } = this;
    AppLogger.log('SDKConnect::unmount()');
    state.appStateListener?.();
    state.timeout?.();
    for (const connection of Object.values(state.connected)) connection.close();
    this.deeplinkingService?.close();
    this.deeplinkingService = undefined;
    Object.assign(state, {
      appStateListener: undefined,
      timeout: undefined,
      _initialized: false,
      _initializing: undefined,
      reconnected: false,
      paused: false,
      deeplinkingServiceStarted: false,
      approvedHosts: {},
      disabledHosts: {},
      connections: {},
      connected: {},
      connecting: {},
    });
  }

  async #start(navigation: NavigationReference | undefined): Promise<void> {
    const { state } = this;
    state.navigation = navigation;
    const stored = ReduxService.store.getState().sdk;
    const now = Date.now();
    state.connections = Object.fromEntries(
      Object.entries(stored.connections).filter(([, { validUntil }]) => validUntil > now),
    );
    state.approvedHosts = { ...stored.approvedHosts };
    state.dappConnections = { ...stored.dappConnections };
    state._initialized = true;
    for (const id of Object.keys(stored.connections))
      if (!state.connections[id]) await this.removeChannel({ channelId: id });
    await openRelay({ name: RELAY_NAME, url: buildSettings.sdkRelayUrl })
      .then((relay) => endStrays(relay, Object.keys(state.connections)))
      .catch((error) => AppLogger.log('Sessions were left behind', error));
    await this.postInit();
  }

  async #createConnection(
    record: ConnectionProps,
    { trigger, initialConnection }: { trigger: string; initialConnection: boolean },
  ): Promise<Connection> {
    const relay = await openRelay({ name: RELAY_NAME, url: buildSettings.sdkRelayUrl });
    const { id, origin, otherPublicKey, originatorInfo, lastAuthorized } = record;
    return new Connection({
      id,
      origin,
      otherPublicKey,
      originatorInfo,
      lastAuthorized,
      trigger,
      initialConnection,
      navigation: this.#navigation,
      relay,
      socketConnect: this,
    });
  }

  async #forgetKeys(channelId: string): Promise<void> {
    const relay = await openRelay({ name: RELAY_NAME, url: buildSettings.sdkRelayUrl });
    await relay.sessionstore.delete(channelId);
    await relay.requests.endSession(channelId);
  }

  #store(): void {
    const { connections, approvedHosts } = this.state;
    ReduxService.store.dispatch(resetConnections({ ...connections }));
    ReduxService.store.dispatch(resetApprovedHosts({ ...approvedHosts }));
  }

  get #navigation(): NavigationReference | undefined {
    return this.state.navigation ?? NavigationHolder.navigation;
  }

  get #currentRoute(): string | undefined {
    return this.#navigation?.getCurrentRoute()?.name;
  }
}
