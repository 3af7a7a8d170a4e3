import { getPermittedAccountsForScopes } from '@nembra/caip25';
import { correctedNow } from '@nembra/controller-host';
import { EIP1193_CHANNEL } from '@nembra/page-provider';
import { type CaipChainId, isObject, type Json, providerErrors } from '@nembra/primitives';
import { WALLET_CONNECT_ORIGIN } from '~/constants/origins';
import type { BackgroundBridge } from '~/core/BackgroundBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { getCaip25Value, getPermittedCaipChainIds } from '~/core/Permissions';
import {
  createRemoteBridge,
  describeClaim,
  type JournalEntry,
  RemoteTransport,
  type RequestJournal,
  recallOutcome,
  untilBatchesEnd,
  waitForKeychainUnlocked,
} from '~/core/RemoteConnections';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { minimizer } from '~/platform/minimizer';
import { isDeepEqual } from '~/util/isDeepEqual';
import { AppLogger } from '~/util/logger';
import {
  getScopedPermissionsByAdapters,
  handleRequestByAdapter,
  isRedirectMethodByAdapterChain,
  normalizeCaipChainIdInboundByAdapter,
} from './adapters';
import type { Namespaces, SessionRecord, SessionRequestEvent, WalletClient } from './createClient';
import { keepTrying } from './keepTrying';
import {
  getNetworkClientIdForCaipChainId,
  getScopedPermissions,
  type SessionNamespaces,
  type SessionNeeds,
} from './namespaces';

/** The protocol's code for a refusal by the user. Every refusal of the wallet uses it. */
export const USER_REJECT_CODE = 5000;
const REDIRECT_DELAY_MS = 100;
/** Longer names and addresses are ignored. */
const LONGEST_CLAIM = 2000;

/** After an answer to one of these methods, the user can go back to the dapp. */
const REDIRECT_METHODS: readonly string[] = [
  'eth_requestAccounts',
  'eth_sendTransaction',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
  'wallet_addEthereumChain',
  'wallet_sendCalls',
  'wallet_switchEthereumChain',
  'wallet_watchAsset',
];

type JsonRpcAnswer = { id: number; jsonrpc: '2.0' } & (
  | { result: unknown }
  | { error: { code: number; message: string } }
);
type OpenRequest = { topic: string; method: string; scope: string; key?: string };

export type WC2SessionOptions = {
  web3Wallet: WalletClient;
  session: SessionRecord;
  journal: RequestJournal;
  navigation?: NavigationReference;
  deeplink?: boolean;
};

/** An approved session: answers its dapp's requests, and notifies it of changes. */
export class WC2Session {
  session: SessionRecord;
  deeplink: boolean;
  readonly #web3Wallet: WalletClient;
  readonly #journal: RequestJournal;
  readonly #navigation: NavigationReference | undefined;
  readonly #bridge: BackgroundBridge;
  readonly #openRequests = new Map<string, OpenRequest>();
  #lastUpdate: Promise<unknown> = Promise.resolve();
  #isOver = false;

  constructor({ web3Wallet, session, journal, navigation, deeplink = false }: WC2SessionOptions) {
    this.#web3Wallet = web3Wallet;
    this.#journal = journal;
    this.#navigation = navigation;
    this.session = session;
    this.deeplink = deeplink;
    this.#bridge = createRemoteBridge({
      transport: RemoteTransport.WalletConnect,
      subject: session.pairingTopic,
      claim: getClaim(session),
      wcRequestActions: {
        approveRequest: this.approveRequest,
        rejectRequest: this.rejectRequest,
        updateSession: (change) => this.updateSession(change),
      },
      getNetworkClientIdOfRequest: (id) => {
        const scope = this.#openRequests.get(String(id))?.scope;
        return scope === undefined ? undefined : getNetworkClientIdForCaipChainId(scope);
      },
      getKeyOfRequest: (id) => this.#openRequests.get(String(id))?.key,
    });
  }

  setDeeplink(deeplink: boolean): void {
    this.deeplink = deeplink;
  }

  isHandlingRequest(): boolean {
    return this.#openRequests.size > 0;
  }

  /** Called after a start: handles the stored requests that are still unanswered. */
  async checkPendingRequests(): Promise<void> {
    const requests = this.#web3Wallet.getPendingSessionRequests();
    const own = requests.filter(({ topic }) => topic === this.session.topic);
    await Promise.all(own.map((request) => this.handleRequest(request)));
  }

  async handleRequest(event: SessionRequestEvent): Promise<void> {
    const { id, topic, params } = event;
    const { method, expiryTimestamp } = params.request;
    const expiresAt = expiryTimestamp === undefined ? undefined : expiryTimestamp * 1000;
    if (this.#openRequests.has(String(id))) return;
    const scope = normalizeCaipChainIdInboundByAdapter(params.chainId) as CaipChainId;
    this.#openRequests.set(String(id), { topic, method, scope });
    try {
      const { KeyringController: keyringController } = EngineHolder.context;
      await waitForKeychainUnlocked({ keyringController, context: 'WalletConnectV2::onSessionRequest' });
      // The request or its session may have ended while the wallet was locked.
      if (expiresAt !== undefined && expiresAt <= correctedNow()) this.#openRequests.delete(String(id));
      if (!this.#openRequests.has(String(id))) return;
      const { entry, isKnown } = await this.#journal.begin({ session: topic, id, method, expiresAt });
      if (isKnown) return await this.#answerAgain(id, entry);
      const request = this.#openRequests.get(String(id));
      if (!request) return;
      request.key = entry.key;
      const isPermitted = (await getPermittedCaipChainIds(this.session.pairingTopic)).includes(scope);
      if (!isPermitted) throw providerErrors.unauthorized();
      if (!scope.startsWith('eip155:')) {
        const selfReportedOrigin = describeClaim(getClaim(this.session));
        return await this.handleAdapterRequest({
          origin: `${WALLET_CONNECT_ORIGIN}${selfReportedOrigin}`,
          originMetadata: { transport: RemoteTransport.WalletConnect, selfReportedOrigin },
          requestEvent: event,
          scope,
        });
      }
      const data = { id: String(id), jsonrpc: '2.0', method, params: params.request.params };
      this.#bridge.onMessage({ name: EIP1193_CHANNEL, data });
    } catch (error) {
      await this.rejectRequest({ id: String(id), error });
    }
  }

  async handleAdapterRequest({
    origin,
    originMetadata,
    requestEvent: { id, params },
    scope,
  }: {
    origin: string;
    originMetadata?: Json;
    requestEvent: SessionRequestEvent;
    scope: CaipChainId;
  }): Promise<void> {
    try {
      // The permission is read again, because the dapp may have lost accounts since its last update.
      const value = getCaip25Value(this.session.pairingTopic);
      const connectedAddresses = value ? getPermittedAccountsForScopes(value, [scope]) : [];
      const { method, params: given } = params.request;
      const request = { origin, originMetadata, connectedAddresses, scope, requestId: id, method, params: given };
      const result = await this.#bridge.guardRequest(String(id), (key, claim) =>
        handleRequestByAdapter({ ...request, key, claim }),
      );
      await this.approveRequest({ id: String(id), result });
    } catch (error) {
      await this.rejectRequest({ id: String(id), error });
    }
  }

  /** Called when the dapp has stopped waiting for a request. */
  expireRequest(id: number): void {
    this.#openRequests.delete(String(id));
    this.#bridge.withdrawRequest(String(id));
  }

  readonly approveRequest = async ({ id, result }: { id: string; result: unknown }): Promise<void> => {
    const request = this.#openRequests.get(String(id));
    // Notifications arrive here too, and answer no request.
    if (!request) return;
    // The dapp may use a new chain or account as soon as it has the answer, so the session is updated first.
    if (/^wallet_/.test(request.method)) await this.updateSession();
    await this.#send({ id: Number(id), jsonrpc: '2.0', result });
    await untilBatchesEnd(this.session.pairingTopic);
    const next = this.#web3Wallet.getPendingSessionRequests().find((pending) => String(pending.id) !== String(id));
    if (next?.params.request.method !== 'personal_sign') this.needsRedirect(request);
  };

  readonly rejectRequest = async ({ id, error }: { id: string; error: unknown }): Promise<void> => {
    const request = this.#openRequests.get(String(id));
    if (!request) return;
    await this.#send(refuse(Number(id), messageOf(error)));
    await untilBatchesEnd(this.session.pairingTopic);
    this.needsRedirect(request);
  };

  needsRedirect({ method, scope }: { method: string; scope: string }): void {
    if (REDIRECT_METHODS.includes(method) || isRedirectMethodByAdapterChain({ scope, method })) this.redirect(method);
  }

  /** Returns to the dapp if the user has come from it by a link. */
  readonly redirect = (context: string): void => {
    AppLogger.log(`WC2::redirect context=${context} isDeeplink=${this.deeplink}`);
    if (!this.deeplink) return;
    setTimeout(() => {
      if (this.session.peer.metadata.redirect) minimizer.goBack();
      else {
        this.#navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
          screen: RouteNames.SDK.RETURN_TO_DAPP_NOTIFICATION,
        });
      }
    }, REDIRECT_DELAY_MS);
  };

  /**
   * Sends the dapp its current accounts and networks if they have changed. The arguments only signal a change and are
   * never sent; the permission decides.
   */
  updateSession({ chainId }: { chainId?: number; accounts?: string[] } = {}): Promise<void> {
    const turn = this.#lastUpdate.then(async () => {
      try {
        await this.#update(chainId);
      } catch (error) {
        AppLogger.log('A WalletConnect session could not be updated', messageOf(error));
      }
    });
    this.#lastUpdate = turn;
    return turn;
  }

  /** Ends the session's requests and notifications here. The manager ends the client's session. */
  removeListeners(): void {
    this.#isOver = true;
    this.#openRequests.clear();
    this.#bridge.onDisconnect();
  }

  async #update(chainId: number | undefined): Promise<void> {
    const { topic, pairingTopic } = this.session;
    const namespaces = await getSessionNamespaces(pairingTopic, this.session);
    if (this.#isOver || Object.keys(namespaces).length === 0) return;
    const before = this.session.namespaces;
    if (!isDeepEqual(namespaces, before)) {
      await this.#web3Wallet.updateSession({ topic, namespaces });
      this.session = { ...this.session, namespaces };
    }
    const emit = (name: string, data: unknown, scope: string) =>
      this.#web3Wallet.emitSessionEvent({ topic, event: { name, data }, chainId: scope });
    for (const [kind, { chains: [chain] = [] }] of Object.entries(namespaces)) {
      const accounts = listAccounts(namespaces, chain);
      const known = listAccounts(before, before[kind]?.chains?.[0]);
      if (chain && !isDeepEqual(accounts.map(readAddress), known.map(readAddress))) {
        await emit('accountsChanged', accounts, chain);
      }
    }
    const { chains = [] } = namespaces.eip155 ?? {};
    if (chainId && chains.includes(`eip155:${chainId}`)) await emit('chainChanged', chainId, `eip155:${chainId}`);
  }

  async #answerAgain(id: number, entry: JournalEntry): Promise<void> {
    if (entry.answer) return this.#send(entry.answer as JsonRpcAnswer);
    const outcome = await recallOutcome(entry);
    await this.#send('result' in outcome ? { id, jsonrpc: '2.0', ...outcome } : refuse(id, outcome.failure));
  }

  async #send(answer: JsonRpcAnswer): Promise<void> {
    const name = String(answer.id);
    const topic = this.#openRequests.get(name)?.topic ?? this.session.topic;
    this.#openRequests.delete(name);
    // If the disk is full, the dapp must still get the hash of its payment.
    await this.#journal
      .note({ session: topic, id: answer.id }, answer)
      .catch((error) => AppLogger.error(error, 'An answer could not be written down'));
    const isAwaited = () =>
      !this.#isOver && this.#web3Wallet.getPendingSessionRequests().some(({ id }) => id === answer.id);
    // Repeated until it succeeds: if the answer were lost, the user could be asked to pay again.
    await keepTrying(() => this.#web3Wallet.respondSessionRequest({ topic, response: answer }), isAwaited);
  }
}

export async function getSessionNamespaces(subject: string, proposal: SessionNeeds): Promise<Namespaces> {
  const { eip155 } = await getScopedPermissions({ channelId: subject });
  return {
    ...(eip155 && { eip155: addRequired(eip155, proposal) }),
    ...getScopedPermissionsByAdapters(getCaip25Value(subject), proposal),
  };
}

/** The library refuses a session that lacks a method or an event which the dapp requires. */
function addRequired(offered: SessionNamespaces[string], { requiredNamespaces = {} }: SessionNeeds) {
  const required = Object.entries(requiredNamespaces).filter(([key]) => /^eip155(:|$)/.test(key));
  const merge = (kind: 'methods' | 'events') => [
    ...new Set([...offered[kind], ...required.flatMap(([, needs]) => needs[kind] ?? [])]),
  ];
  return { ...offered, methods: merge('methods'), events: merge('events') };
}

export const getClaim = ({ peer }: Pick<SessionRecord, 'peer'>) => readClaim(peer.metadata);

export function readClaim({ name, url, icons }: SessionRecord['peer']['metadata']) {
  const text = (value: unknown) => (typeof value === 'string' && value.length <= LONGEST_CLAIM ? value : undefined);
  return { name: text(name), url: text(url), icon: text(Array.isArray(icons) ? icons[0] : undefined) };
}

const listAccounts = (namespaces: Namespaces, chain: string | undefined): string[] =>
  Object.values(namespaces).flatMap(({ accounts }) => accounts.filter((account) => account.startsWith(`${chain}:`)));
const readAddress = (account: string) => account.split(':')[2];

const refuse = (id: number, message: string): JsonRpcAnswer => ({
  id,
  jsonrpc: '2.0',
  error: { code: USER_REJECT_CODE, message },
});

function messageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  if (isObject(error) && typeof error.message === 'string') return error.message;
  return JSON.stringify(error) ?? 'Failed';
}
