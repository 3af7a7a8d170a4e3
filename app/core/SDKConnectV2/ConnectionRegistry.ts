import { correctedNow, wait } from '@nembra/controller-host';
import { type KeyManager, SessionError } from '@nembra/mobile-wallet-protocol';
import { KestlyticsEvents, TransportType } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { endStrays } from '~/core/RelaySessions';
import {
  checkRemoteSubject,
  RemoteTransport,
  revokePermissions,
  waitForKeychainUnlocked,
} from '~/core/RemoteConnections';
import { appState } from '~/platform/app-state';
import { AppLogger, DevLogger } from '~/util/logger';
import { handleAgenticCliConnectDeeplink } from './agentic/connect';
import { type AgenticCliConnectionRequest, tryParseAgenticCliConnectionRequest } from './agentic/request';
import { Connection } from './Connection';
import type { ConnectionRecord, ConnectionStore } from './ConnectionStore';
import { isConnectionRequest, parseMwpConnectPayload, redactUrl } from './connectPayload';
import { DEEPLINK_PREFIX, MAX_CONNECTIONS } from './constants';
import type { HostApplicationAdapter } from './HostApplicationAdapter';
import { whenEngineRuns, whenOnboardingComplete, whenStoreReady } from './readiness';
import { trackMwpEvent } from './trackMwpEvent';

const SESSION_LIFE_MS = 30 * 86_400_000;
/** Gives the screens time to appear, because the error is shown above them. */
const NOT_FOUND_DELAY_MS = 1000;

/** Holds all connections of the second protocol version, and opens new ones from links and codes. */
export class ConnectionRegistry {
  readonly DEEPLINK_PREFIX = DEEPLINK_PREFIX;
  readonly connections = new Map<string, Connection>();
  readonly deeplinks = new Set<string>();
  readonly ready: Promise<void>;
  appStateSubscription: (() => void) | undefined;
  #isOver = false;

  constructor(
    readonly RELAY_URL: string,
    readonly keymanager: KeyManager,
    readonly hostapp: HostApplicationAdapter,
    readonly store: ConnectionStore,
  ) {
    this.ready = this.initialize();
    this.setupAppStateListener();
  }

  async initialize(): Promise<void> {
    await whenStoreReady();
    const records = await this.store.list().catch(() => undefined);
    for (const record of records ?? []) {
      try {
        if (record.expiresAt <= correctedNow()) {
          await this.#forget(record.id);
          continue;
        }
        const connection = await this.#create(record);
        const isResumed = await connection.resume();
        if (this.#isOver) return;
        // Without a session, the permission would remain where the user cannot see it.
        if (!isResumed) {
          await this.#forget(record.id);
          continue;
        }
        this.#serve(connection);
        DevLogger.log('Connection resumed', record.id);
      } catch (error) {
        AppLogger.log('Failed to resume connection', record.id, error);
      }
    }
    // If the list could not be read, its sessions must not be ended as strays.
    if (records) await this.#endStrays(records).catch((error) => AppLogger.log('Sessions were left behind', error));
    await this.trimToCapacity();
    this.#sync();
  }

  async trimToCapacity(): Promise<void> {
    const byExpiry = [...this.connections.values()].sort((one, other) => one.info.expiresAt - other.info.expiresAt);
    for (const { id } of byExpiry.slice(0, Math.max(byExpiry.length - MAX_CONNECTIONS, 0))) {
      DevLogger.log('Trimming excess connection on startup:', id);
      await this.disconnect(id).catch((error) => AppLogger.log('Failed to trim excess connection:', id, error));
    }
  }

  async evictIfAtCapacity(): Promise<void> {
    if (this.connections.size < MAX_CONNECTIONS) return;
    const oldest = [...this.connections.values()].reduce((first, other) =>
      other.info.expiresAt < first.info.expiresAt ? other : first,
    );
    DevLogger.log('Connection cap reached, evicting oldest connection:', oldest.id);
    await this.disconnect(oldest.id).catch((error) =>
      AppLogger.log('Failed to evict oldest connection:', oldest.id, error),
    );
  }

  isMwpDeeplink(url: string): boolean {
    return url.startsWith(this.DEEPLINK_PREFIX);
  }

  /** Handles every link of the second protocol version. Throws only for a text that is no such link. */
  async handleMwpDeeplink(url: string): Promise<void> {
    if (!this.isMwpDeeplink(url)) throw new Error(`Invalid MWP deeplink: ${redactUrl(url)}`);
    try {
      const id = new URL(url).searchParams.get('id');
      if (id) return await this.handleSimpleDeeplink(id);
      const agenticRequest = tryParseAgenticCliConnectionRequest(url);
      if (agenticRequest) await this.handleAgenticCliDeeplink(url, agenticRequest);
      else await this.handleConnectDeeplink(url);
    } catch (error) {
      AppLogger.error(error, {
        tags: { feature: 'qx-connect', operation: 'handle_mwp_deeplink' },
        context: { name: 'mwp_deeplink', data: { url: redactUrl(url) } },
      });
      AppLogger.log('Failed to handle MWP deeplink:', error);
      this.hostapp.showConnectionError(error);
    }
  }

  /**
   * The link of an app that returns to the wallet. A known connection continues by itself; for an unknown one, an
   * error is shown.
   */
  async handleSimpleDeeplink(id: string): Promise<void> {
    DevLogger.log('Handling simple deeplink with id:', id);
    const record = await this.store.get(id);
    const { sdk, analytics } = record?.metadata ?? {};
    trackMwpEvent(KestlyticsEvents.REMOTE_CONNECTION_REQUEST_RECEIVED, {
      remote_session_id: analytics?.remote_session_id ?? id.slice(0, 100),
      transport_type: TransportType.MWP,
      found_in_store: record !== undefined,
      ...(record && { sdk_version: sdk?.version, sdk_platform: sdk?.platform }),
    });
    if (record) return;
    AppLogger.log('Failed to find connection in store for simple deeplink with id:', id.slice(0, 100));
    const { KeyringController } = EngineHolder.context;
    await waitForKeychainUnlocked({ keyringController: KeyringController, context: 'SDKConnectV2::simpleDeeplink' });
    await whenStoreReady();
    await wait(NOT_FOUND_DELAY_MS);
    this.hostapp.showNotFoundError();
  }

  async handleAgenticCliDeeplink(url: string, request: AgenticCliConnectionRequest): Promise<void> {
    if (this.deeplinks.has(url)) return;
    this.deeplinks.add(url);
    try {
      await this.ready;
      await handleAgenticCliConnectDeeplink(
        url,
        {
          relayURL: this.RELAY_URL,
          keymanager: this.keymanager,
          hostapp: this.hostapp,
          hasConnection: (id) => this.connections.has(id),
          cleanupConnection: (id) => this.cleanupConnection(id),
        },
        request,
      );
    } finally {
      this.deeplinks.delete(url);
    }
  }

  async handleConnectDeeplink(url: string): Promise<void> {
    const request = parseMwpConnectPayload(url);
    if (!isConnectionRequest(request)) throw new SessionError('The link is not a connection request', 'invalid');
    await Promise.all([whenEngineRuns(), whenOnboardingComplete(), this.ready]);
    const { sessionRequest, metadata } = request;
    const { id } = sessionRequest;
    // A link opens one connection, however often it is delivered, and cannot replace an existing one.
    if (this.connections.has(id) || this.deeplinks.has(id)) return;
    trackMwpEvent(KestlyticsEvents.REMOTE_CONNECTION_REQUEST_RECEIVED, {
      remote_session_id: metadata.analytics?.remote_session_id ?? id,
      transport_type: TransportType.MWP,
      sdk_version: metadata.sdk.version,
      sdk_platform: metadata.sdk.platform,
      found_in_store: false,
    });
    // A link may contain the id of another connection's permissions. Those must be neither used nor revoked by it.
    checkRemoteSubject({ transport: RemoteTransport.QXConnect, subject: id });
    revokePermissions(id);
    this.deeplinks.add(id);
    const now = correctedNow();
    try {
      if (sessionRequest.mode === 'trusted') this.hostapp.showLoading();
      const connection = await this.#create({ id, metadata, connectedAt: now, expiresAt: now + SESSION_LIFE_MS });
      await connection.connect(sessionRequest);
      await this.evictIfAtCapacity();
      await this.store.set(connection.info);
      if (this.#isOver) throw new SessionError('The wallet has been erased', 'ended');
      this.#serve(connection);
      this.#sync();
    } catch (error) {
      await this.cleanupConnection(id);
      throw error;
    } finally {
      this.deeplinks.delete(id);
      this.hostapp.hideLoading();
    }
  }

  /**
   * Ends a connection at once, even offline. `told` resolves when the other side was notified or could not be reached.
   */
  async disconnect(id: string): Promise<{ told: Promise<boolean> }> {
    const connection = this.connections.get(id);
    this.connections.delete(id);
    revokePermissions(id);
    const farewell = await connection?.disconnect();
    await this.#forget(id);
    this.#sync();
    return farewell ?? { told: Promise.resolve(false) };
  }

  /** Removes everything of a connection that could not be established. */
  async cleanupConnection(id: string): Promise<void> {
    await this.disconnect(id).catch((error) => AppLogger.error(error, 'A connection was not cleaned up'));
  }

  setupAppStateListener(): void {
    this.appStateSubscription ??= appState.subscribe((phase) => {
      if (phase !== 'active' || this.connections.size === 0) return;
      // Without this, it would take long to notice that the connection was lost in the background.
      void this.hostapp.openLine(this.RELAY_URL).then(({ transport }) => transport.resume());
    });
  }

  /** Called when another Engine is running. A new registry then resumes the connections. */
  close(): void {
    this.#isOver = true;
    this.appStateSubscription?.();
    this.appStateSubscription = undefined;
    for (const connection of this.connections.values()) connection.close();
    this.connections.clear();
  }

  /** Called when the wallet is erased. Resolves with the pending notices to the other sides. */
  async end(): Promise<Promise<boolean>[]> {
    this.#isOver = true;
    this.appStateSubscription?.();
    this.appStateSubscription = undefined;
    const farewells = await Promise.allSettled([...this.connections.keys()].map((id) => this.disconnect(id)));
    return farewells.flatMap((farewell) => (farewell.status === 'fulfilled' ? [farewell.value.told] : []));
  }

  async #endStrays(records: ConnectionRecord[]): Promise<void> {
    const line = await this.hostapp.openLine(this.RELAY_URL);
    await endStrays(
      { ...line, keymanager: this.keymanager },
      records.map(({ id }) => id),
    );
  }

  #create(record: ConnectionRecord): Promise<Connection> {
    return Connection.create(record, this.keymanager, this.RELAY_URL, this.hostapp);
  }

  #serve(connection: Connection): void {
    this.connections.set(connection.id, connection);
    connection.serve(() => void this.cleanupConnection(connection.id));
  }

  async #forget(id: string): Promise<void> {
    revokePermissions(id);
    await this.store.delete(id);
  }

  #sync(): void {
    this.hostapp.syncConnectionList([...this.connections.values()]);
  }
}
