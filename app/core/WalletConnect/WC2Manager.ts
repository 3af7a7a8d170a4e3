import { withTimeLimit } from '@nembra/controller-host';
import { isClearedRequest, isUserRejection } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { EngineHolder } from '~/core/Engine/holder';
import { NotificationManager } from '~/core/NotificationManager';
import {
  checkRemoteSubject,
  connectionsChanged,
  describeClaim,
  RemoteTransport,
  RequestJournal,
  revokePermissions,
  type SecretStore,
  tellOfFailure,
  waitForKeychainUnlocked,
} from '~/core/RemoteConnections';
import { RequestGuard } from '~/core/RequestGuard';
import { strings } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { showAlert } from '~/util/alert';
import { isPairingTopic } from '~/util/isUUID';
import { AppLogger } from '~/util/logger';
import { askToConnect } from './askToConnect';
import {
  createClient,
  type SessionProposalEvent,
  type SessionRecord,
  type SessionRequestEvent,
  type WalletClient,
} from './createClient';
import { findRefusal, REASONS } from './findRefusal';
import { keepTrying } from './keepTrying';
import { hideWCLoadingState, showWCLoadingState } from './loadingState';
import { listProposedChains } from './namespaces';
import { getAllUrlParams, isPairable, parseWalletConnectUri } from './parseWalletConnectUri';
import { getClaim, getSessionNamespaces, readClaim, WC2Session } from './WC2Session';

const { DEEPLINK_SESSIONS, LIMIT_SESSIONS } = BuildConstants.WALLET_CONNECT;

export const ERROR_MESSAGES = {
  MANUAL_DISCONNECT: 'The user has disconnected',
  AUTO_REMOVE: 'Removed automatically',
  INVALID_ID: 'Invalid id: there is no such connection',
} as const;

/** A link that is delivered twice within this time pairs only once. */
const SEEN_TOPIC_MS = 5_000;
/** The time from the scanned code to the dapp's proposal. */
const PAIRING_LIMIT_MS = 20_000;
const INSTANCE_LIMIT_MS = 20_000;
const ANSWER_TOAST_MS = 5_000;
const ENDED = 'nembra:ended';

type DeeplinkSession = { redirectUrl?: string; origin: string };
type Parts = {
  web3Wallet: WalletClient;
  store: SecretStore;
  deeplinkSessions: Record<string, DeeplinkSession>;
  ended: string[];
  sessions: Map<string, WC2Session>;
};

/** Owns the WalletConnect client: pairs with dapps, passes their requests to their sessions, and ends both. */
export class WC2Manager {
  static instance: WC2Manager | undefined;
  static _initialized = false;
  static #starting: Promise<WC2Manager | undefined> | undefined;

  readonly web3Wallet: WalletClient;
  readonly sessions: Map<string, WC2Session>;
  deeplinkSessions: Record<string, DeeplinkSession>;
  readonly seenTopics = new Set<string>();
  readonly handledProposalIds = new Set<number>();
  proposalLock: Promise<void> = Promise.resolve();
  readonly #refusedProposalIds = new Set<number>();
  /** The guard of each proposal's questions, by the proposal's id. */
  readonly #guards = new Map<number, RequestGuard>();
  readonly #store: SecretStore;
  readonly #journal: RequestJournal;
  /** Topics of the sessions and pairings that were ended here, whatever the client and the dapps know. */
  readonly #ended: Set<string>;
  /** Callbacks for the first proposal after a pairing, by topic. */
  readonly #awaited = new Map<string, () => void>();
  #stopWatching: () => void = () => undefined;
  #isOver = false;

  /** Starts the manager once. Rejects if the client cannot be created; it can then be called again. */
  static init({
    store,
    sessions = new Map(),
  }: {
    store: SecretStore;
    sessions?: Map<string, WC2Session>;
  }): Promise<WC2Manager | undefined> {
    if (WC2Manager.#starting) return WC2Manager.#starting;
    WC2Manager._initialized = true;
    const starting: Promise<WC2Manager | undefined> = WC2Manager.#start(
      store,
      sessions,
      () => WC2Manager.#starting === starting,
    ).catch((error) => {
      if (WC2Manager.#starting === starting) WC2Manager.#forget();
      throw error;
    });
    WC2Manager.#starting = starting;
    return starting;
  }

  /** Throws if the manager was not started, or does not start in time. */
  static async getInstance(): Promise<WC2Manager> {
    const fail = () => {
      throw new Error('WalletConnect has not started');
    };
    return (await withTimeLimit(Promise.resolve(WC2Manager.#starting), INSTANCE_LIMIT_MS, fail)) ?? fail();
  }

  /** Stops everything when the wallet is reset. */
  static async destroy(): Promise<void> {
    const { instance } = WC2Manager;
    WC2Manager.#forget();
    await instance?.destroy();
  }

  static #forget(): void {
    WC2Manager.#starting = undefined;
    WC2Manager.instance = undefined;
    WC2Manager._initialized = false;
  }

  static async #start(
    store: SecretStore,
    sessions: Map<string, WC2Session>,
    isWanted: () => boolean,
  ): Promise<WC2Manager | undefined> {
    const { KeyringController: keyringController } = EngineHolder.context;
    await waitForKeychainUnlocked({ keyringController, context: 'WalletConnectV2::init' });
    const web3Wallet = await createClient(store).catch((error) => {
      AppLogger.log('WC2::init() failed to init -- Try again', error);
      return createClient(store);
    });
    const [deeplinkSessions, ended] = await Promise.all([
      store.getItem<Record<string, DeeplinkSession>>(DEEPLINK_SESSIONS),
      store.getItem<string[]>(ENDED),
    ]);
    const manager = new WC2Manager({
      web3Wallet,
      store,
      deeplinkSessions: deeplinkSessions ?? {},
      ended: ended ?? [],
      sessions,
    });
    if (!isWanted()) {
      await manager.destroy();
      return undefined;
    }
    WC2Manager.instance = manager;
    manager.restoreSessions();
    return manager;
  }

  constructor({ web3Wallet, store, deeplinkSessions, ended, sessions }: Parts) {
    this.web3Wallet = web3Wallet;
    this.#store = store;
    this.#journal = new RequestJournal(store);
    this.deeplinkSessions = deeplinkSessions;
    this.#ended = new Set(ended);
    this.sessions = sessions;
    web3Wallet.on('session_proposal', this.onSessionProposal);
    web3Wallet.on('session_request', this.onSessionRequest);
    web3Wallet.on('session_delete', ({ topic }) => this.#onSessionDelete(topic));
    web3Wallet.on('proposal_expire', ({ id }) => this.#guards.get(id)?.end());
    web3Wallet.on('session_request_expire', ({ id }) => {
      for (const session of this.sessions.values()) session.expireRequest(id);
    });
    const { controllerMessenger } = EngineHolder;
    const update = () => {
      for (const session of this.sessions.values()) void session.updateSession({ chainId: 0, accounts: [] });
    };
    controllerMessenger.subscribe('AccountTreeController:selectedAccountGroupChange', update);
    const updateOnGrant = () => update();
    controllerMessenger.subscribe('PermissionController:stateChange', updateOnGrant);
    this.#stopWatching = () => {
      controllerMessenger.unsubscribe('AccountTreeController:selectedAccountGroupChange', update);
      controllerMessenger.unsubscribe('PermissionController:stateChange', updateOnGrant);
    };
  }

  get navigation(): NavigationReference | undefined {
    return NavigationHolder.navigation;
  }

  /** Returns the open sessions. A session that was ended here is left out, even if its dapp does not know yet. */
  getSessions(): SessionRecord[] {
    return Object.values(this.web3Wallet.getActiveSessions()).filter(({ topic }) => !this.#ended.has(topic));
  }

  getSession(topic: string): SessionRecord | undefined {
    return this.getSessions().find((session) => session.topic === topic);
  }

  /** Called after a start: resumes the open sessions, and notifies the dapps of sessions that were ended offline. */
  restoreSessions(): void {
    const known = this.getSessions();
    for (const session of known) {
      this.#serve(session).catch(() => AppLogger.log('A WalletConnect session could not be ended'));
    }
    const subjects = EngineHolder.context.PermissionController.getSubjectNames().filter(isPairingTopic);
    for (const subject of subjects) this.#revokeUnlessShared(subject);
    for (const topic of this.#ended) this.#tellOfEnd(topic);
    connectionsChanged();
  }

  /** Pairs with the dapp of a code or link. Never fails: the user sees an error. */
  async connect({
    wcUri,
    redirectUrl,
    origin,
  }: {
    wcUri: string;
    redirectUrl?: string;
    origin: string;
  }): Promise<void> {
    const uri = parseWalletConnectUri(wcUri);
    const isDeeplink = origin === BuildConstants.DEEPLINKS.ORIGIN_DEEPLINK;
    const { navigation } = this;
    const { sessionTopic } = getAllUrlParams(wcUri);
    const addressed = sessionTopic ? this.sessions.get(sessionTopic) : undefined;
    if (addressed) {
      // A page in the wallet's own browser sends such links too, and its user has no other app to return to.
      addressed.setDeeplink(isDeeplink);
      return;
    }
    if (!isPairable(uri)) return tellOfFailure('invalid');
    const { topic } = uri;
    const existing = this.getSessions().find((session) => session.topic === topic || session.pairingTopic === topic);
    if (existing) {
      this.sessions.get(existing.topic)?.setDeeplink(isDeeplink);
      // Dapps use such links to bring the wallet to the front. A user who has scanned a code expects a message.
      if (!isDeeplink) tellOfConnection(existing);
      return;
    }
    if (this.seenTopics.has(topic)) return;
    this.seenTopics.add(topic);
    setTimeout(() => this.seenTopics.delete(topic), SEEN_TOPIC_MS);

    try {
      checkRemoteSubject({ transport: RemoteTransport.WalletConnect, subject: topic });
      showWCLoadingState({ navigation });
      const asked = new Promise<void>((resolve) => this.#awaited.set(topic, resolve));
      if (isDeeplink) await this.#setDeeplinkSessions({ ...this.deeplinkSessions, [topic]: { redirectUrl, origin } });
      const pairing = this.web3Wallet.pair({ uri: wcUri.replace(/^wc:\/\//, 'wc:') });
      await withTimeLimit(Promise.all([pairing, asked]), PAIRING_LIMIT_MS, () => {
        throw new Error('No dapp has answered to the code');
      });
    } catch (error) {
      // The library's error could contain the code, so it is not logged.
      AppLogger.log('A WalletConnect pairing failed');
      this.seenTopics.delete(topic);
      hideWCLoadingState({ navigation });
      await this.#forgetPairing(topic);
      if (!this.#isOver) tellOfFailure(/expired/i.test(String(error)) ? 'expired' : 'timed_out');
    } finally {
      this.#awaited.delete(topic);
    }
  }

  readonly onSessionProposal = (proposal: SessionProposalEvent): Promise<void> => {
    const { id, pairingTopic } = proposal.params;
    if (this.handledProposalIds.has(id)) return this.proposalLock;
    this.handledProposalIds.add(id);
    this.#awaited.get(pairingTopic)?.();
    this.proposalLock = this.proposalLock.then(() => this.#answerProposal(proposal));
    return this.proposalLock;
  };

  readonly onSessionRequest = async (event: SessionRequestEvent): Promise<void> => {
    try {
      const { KeyringController: keyringController } = EngineHolder.context;
      await waitForKeychainUnlocked({ keyringController, context: 'WalletConnectV2::onSessionRequest' });
      if (this.#isOver) return;
      // The dapp's first request may arrive before its session is registered here.
      const session = this.sessions.get(event.topic) ?? this.#open(this.getSession(event.topic));
      if (session) await session.handleRequest(event);
      else await this.#refuseRequest(event);
    } catch {
      AppLogger.log('A WalletConnect request could not be answered');
    }
  };

  /** Ends a session at once and for good. The dapp is notified as soon as it can be reached. */
  async removeSession({ topic, pairingTopic }: Pick<SessionRecord, 'topic' | 'pairingTopic'>): Promise<void> {
    this.sessions.get(topic)?.removeListeners();
    this.sessions.delete(topic);
    this.#ended.add(topic);
    // If the pairing stayed, the dapp could use it to ask for new connections forever, without appearing in any list.
    if (!this.#isPairingUsed(pairingTopic)) this.#ended.add(pairingTopic);
    this.#revokeUnlessShared(pairingTopic);
    connectionsChanged();
    await this.#store.setItem(ENDED, [...this.#ended]);
    for (const ended of [topic, pairingTopic]) if (this.#ended.has(ended)) this.#tellOfEnd(ended);
  }

  async removeAll(): Promise<void> {
    const sessions = this.getSessions();
    await this.#setDeeplinkSessions({});
    await Promise.all(sessions.map((session) => this.removeSession(session)));
  }

  /** Refuses all pending proposals and requests. */
  removePendings(): void {
    const { web3Wallet } = this;
    for (const { id } of Object.values(web3Wallet.getPendingSessionProposals())) {
      this.#guards.get(id)?.end();
      web3Wallet.rejectSession({ id, reason: { code: 1, message: ERROR_MESSAGES.AUTO_REMOVE } }).catch(() => undefined);
    }
    for (const request of web3Wallet.getPendingSessionRequests()) this.#refuseRequest(request).catch(() => undefined);
  }

  async enforceSessionLimit(): Promise<void> {
    const sessions = this.getSessions();
    if (sessions.length <= LIMIT_SESSIONS) return;
    await this.removeSession(sessions.reduce((first, other) => (other.expiry < first.expiry ? other : first)));
  }

  async destroy(): Promise<void> {
    this.#isOver = true;
    this.#stopWatching();
    for (const session of this.sessions.values()) session.removeListeners();
    this.sessions.clear();
    const { core } = this.web3Wallet;
    core.heartbeat.stop();
    await core.relayer.transportClose().catch(() => undefined);
  }

  async #answerProposal({ id, params }: SessionProposalEvent): Promise<void> {
    const { pairingTopic: subject, proposer, requiredNamespaces, optionalNamespaces } = params;
    const needs = { requiredNamespaces, optionalNamespaces };
    const { web3Wallet, navigation } = this;
    let reason: { code: number; message: string } = REASONS.userRejected;
    const guard = new RequestGuard({ subject });
    this.#guards.set(id, guard);
    try {
      const { KeyringController: keyringController } = EngineHolder.context;
      await waitForKeychainUnlocked({ keyringController, context: 'WalletConnectV2::onSessionProposal' });
      if (this.#isOver || this.#refusedProposalIds.has(id) || !this.#isProposed(id)) return;
      if (this.#ended.has(subject) || guard.findObstacle()) return;
      checkRemoteSubject({ transport: RemoteTransport.WalletConnect, subject });
      const refusal = findRefusal(needs);
      if (refusal) {
        reason = refusal;
        guard.noteRefusal();
        return tellOfFailure('unsupported');
      }
      // The connect sheet replaces the loading sheet.
      hideWCLoadingState({ navigation });
      await guard.run(id, (key) => askToConnect({ key, subject, claim: readClaim(proposer.metadata), needs }));
      const namespaces = await getSessionNamespaces(subject, needs);
      const granted = Object.values(namespaces).flatMap(({ chains = [] }) => chains);
      if (!listProposedChains(requiredNamespaces).every((chain) => granted.includes(chain))) {
        reason = REASONS.unsupportedChains;
        return tellOfFailure('network_needed');
      }
      const session = await web3Wallet.approveSession({ id, namespaces });
      await this.#serve(session);
      await this.enforceSessionLimit();
      if (this.sessions.has(session.topic)) tellOfAnswer(session);
    } catch (error) {
      if (isUserRejection(error)) {
        if (!isClearedRequest(error)) tellOfAnswer(undefined);
        // If a dapp has sent several proposals at once, the refusal applies to all of them.
        const proposals = Object.values(web3Wallet.getPendingSessionProposals());
        for (const other of proposals) if (other.pairingTopic === subject) this.#refusedProposalIds.add(other.id);
      } else {
        AppLogger.log('A WalletConnect session was not made');
        if (!this.#isOver) tellOfFailure('timed_out');
      }
    } finally {
      this.#guards.delete(id);
      hideWCLoadingState({ navigation });
      this.#revokeUnlessShared(subject);
      connectionsChanged();
      if (this.#isProposed(id)) {
        web3Wallet.rejectSession({ id, reason }).catch(() => undefined);
      }
    }
  }

  /**
   * Resumes a session, or ends it if it has no permission: its last account may have left the wallet while
   * WalletConnect was not running.
   */
  async #serve(session: SessionRecord): Promise<void> {
    try {
      if (!EngineHolder.context.PermissionController.hasPermissions(session.pairingTopic))
        throw new Error('No permission');
      void this.#open(session)?.checkPendingRequests();
    } catch (error) {
      AppLogger.log('A WalletConnect session is not served', error);
      await this.removeSession(session);
    }
  }

  #isProposed(id: number): boolean {
    return Object.values(this.web3Wallet.getPendingSessionProposals()).some((proposal) => proposal.id === id);
  }

  #open(session: SessionRecord | undefined): WC2Session | undefined {
    if (!session || this.sessions.has(session.topic)) return this.sessions.get(session?.topic ?? '');
    const { web3Wallet, navigation } = this;
    const deeplink = Object.hasOwn(this.deeplinkSessions, session.pairingTopic);
    const opened = new WC2Session({ web3Wallet, session, navigation, deeplink, journal: this.#journal });
    this.sessions.set(session.topic, opened);
    return opened;
  }

  /** The dapp has ended the session, or it has expired. */
  #onSessionDelete(topic: string): void {
    if (this.#isOver) return;
    const session = this.sessions.get(topic);
    session?.removeListeners();
    this.sessions.delete(topic);
    if (this.#ended.delete(topic)) void this.#store.setItem(ENDED, [...this.#ended]).catch(() => undefined);
    if (session) {
      const { pairingTopic } = session.session;
      const { [pairingTopic]: left, ...others } = this.deeplinkSessions;
      if (left) void this.#setDeeplinkSessions(others).catch(() => undefined);
      this.#revokeUnlessShared(pairingTopic);
    }
    connectionsChanged();
  }

  /** A leftover permission would apply to the next session of its pairing. */
  #revokeUnlessShared(subject: string): void {
    if (!this.#isPairingUsed(subject)) revokePermissions(subject);
  }

  #isPairingUsed(topic: string): boolean {
    return this.getSessions().some(({ pairingTopic }) => pairingTopic === topic);
  }

  #tellOfEnd(topic: string): void {
    const { pairing } = this.web3Wallet.core;
    const isSession = () => Object.hasOwn(this.web3Wallet.getActiveSessions(), topic);
    const isKnown = () => !this.#isOver && (isSession() || pairing.pairings.keys.includes(topic));
    const reason = REASONS.userDisconnected;
    const tell = () =>
      isSession() ? this.web3Wallet.disconnectSession({ topic, reason }) : pairing.disconnect({ topic });
    void keepTrying(tell, isKnown).then(async () => {
      if (this.#isOver || !this.#ended.delete(topic)) return;
      await this.#store.setItem(ENDED, [...this.#ended]).catch(() => undefined);
    });
  }

  async #refuseRequest({ id, topic }: { id: number; topic: string }): Promise<void> {
    const error = { code: 1, message: ERROR_MESSAGES.INVALID_ID };
    await this.web3Wallet.respondSessionRequest({ topic, response: { id, jsonrpc: '2.0', error } });
  }

  async #setDeeplinkSessions(deeplinkSessions: Record<string, DeeplinkSession>): Promise<void> {
    this.deeplinkSessions = deeplinkSessions;
    await this.#store.setItem(DEEPLINK_SESSIONS, deeplinkSessions);
  }

  /** Deletes the keys of a pairing that failed. */
  async #forgetPairing(topic: string): Promise<void> {
    const { core } = this.web3Wallet;
    const { [topic]: _left, ...others } = this.deeplinkSessions;
    const steps = [
      () => this.#setDeeplinkSessions(others),
      () => core.pairing.pairings.delete(topic, REASONS.userDisconnected),
      () => core.crypto.deleteSymKey(topic),
      () => core.expirer.del(topic),
    ];
    for (const step of steps) {
      try {
        await step();
      } catch {
        // The pairing had not got this far.
      }
    }
    core.relayer.unsubscribe(topic).catch(() => undefined);
  }
}

/** Shows the result of a proposal: the session, or that the user has refused. */
function tellOfAnswer(session: SessionRecord | undefined): void {
  NotificationManager.showSimpleNotification({
    status: session ? 'simple_notification' : 'simple_notification_rejected',
    duration: ANSWER_TOAST_MS,
    title: session
      ? strings('notifications.wc_connected_title', { title: nameOf(session) })
      : strings('notifications.wc_connected_rejected_title'),
    description: strings('notifications.wc_description'),
  });
}

const nameOf = (session: SessionRecord) => describeClaim(getClaim(session)) || strings('confirm.origin.external_app');

function tellOfConnection(session: SessionRecord): void {
  showAlert({
    title: strings('remote_apps.connected', { app: nameOf(session) }),
    message: strings('remote_apps.connected_description'),
  });
}
