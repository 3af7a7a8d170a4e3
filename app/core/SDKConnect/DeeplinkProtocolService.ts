import { SessionError } from '@nembra/mobile-wallet-protocol';
import { EIP1193_CHANNEL, type ProviderMessage } from '@nembra/page-provider';
import { isObject, isSameAddress, providerErrors, toFormattedAddress } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { BuildConstants } from '~/constants/BuildConstants';
import type { BackgroundBridge } from '~/core/BackgroundBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { getPermittedAccounts } from '~/core/Permissions';
import { openRelay, recallAnswer } from '~/core/RelaySessions';
import {
  checkRemoteSubject,
  createRemoteBridge,
  RemoteTransport,
  revokePermissions,
  untilBatchesEnd,
} from '~/core/RemoteConnections';
import { isInternalOrigin } from '~/core/RPCMethods';
import { buildSettings } from '~/platform/build-settings';
import { links } from '~/platform/links';
import type { OriginatorInfo } from '~/reducers/sdk';
import { AppLogger, DevLogger } from '~/util/logger';
import { BatchRPCManager } from './BatchRPCManager';
import { DEFAULT_SESSION_TIMEOUT_MS, RELAY_NAME } from './constants';
import { getSelectedChainId } from './getSelectedChainId';
import { isDappScheme } from './isDappScheme';
import type { RpcRequest } from './overwriteRPCWith';
import { isOriginatorInfo } from './parseOriginatorInfo';
import type { SDKConnect } from './SDKConnect';

export type DappClient = {
  clientId: string;
  originatorInfo: OriginatorInfo;
  connected: boolean;
  validUntil: number;
  scheme: string;
};

/** The parameters of an app's link. */
export type IncomingConnection = {
  channelId: string;
  /** Base64 of a JSON object, whose property `originatorInfo` is used. */
  originatorInfo: string;
  dappPublicKey: string;
  scheme: string;
  /** A request in JSON. */
  request?: string;
  /** The origin that the app claims for the request. */
  url: string;
};

/** A request that was passed to a bridge. */
type OpenRequest = {
  clientId: string;
  /** The app's own id of the request. */
  id: string | number;
  method: string;
  digest: string;
};

const { QX_SDK } = BuildConstants;
const LONGEST_REQUEST = 64_000;

/** Serves apps on this phone that communicate by links: their links open the wallet, and its answers open the app. */
export class DeeplinkProtocolService {
  readonly connections: Record<string, DappClient> = {};
  readonly bridgeByClientId: Record<string, BackgroundBridge> = {};
  readonly dappPublicKeyByClientId: Record<string, string> = {};
  /** By the wallet's own keys, because an app can use an id twice. */
  readonly rpcQueueManager = new Map<string, OpenRequest>();
  readonly ready: Promise<void>;
  isInitialized = false;
  readonly #batchRPCManagers: Record<string, BatchRPCManager> = {};
  /** The wallet's own keys, by the ids that the bridge uses for the requests and their steps. */
  readonly #requestKeys = new Map<unknown, string>();
  readonly #socketConnect: SDKConnect;

  constructor(socketConnect: SDKConnect) {
    this.#socketConnect = socketConnect;
    this.ready = this.init().then(
      () => {
        this.isInitialized = true;
        DevLogger.log('DeeplinkProtocolService:: initialized');
      },
      (error) => AppLogger.log(error, 'DeeplinkProtocolService:: error initializing'),
    );
  }

  /** Restores the stored apps. An app that may not connect is removed, and does not stop the others. */
  async init(): Promise<void> {
    if (this.isInitialized) return;
    for (const record of Object.values(this.#socketConnect.loadDappConnections() ?? {})) {
      const { id, originatorInfo, validUntil, scheme } = record;
      const client = { connected: false, clientId: id, originatorInfo, validUntil, scheme };
      try {
        if (validUntil <= Date.now()) throw new Error('The connection has expired');
        // Without a permission, the wallet was closed at the app's first question. Only a new app gets that question.
        if (!EngineHolder.context.PermissionController.hasPermissions(id)) throw new Error('Nobody has let the app in');
        this.setupBridge(client);
        this.connections[id] = client;
      } catch (error) {
        AppLogger.log(error, 'DeeplinkProtocolService:: a stored client was dropped');
        await this.#socketConnect.removeChannel({ channelId: id });
      }
    }
  }

  /** Throws for an app that claims to be the wallet, or uses the id of another connection. */
  setupBridge({ clientId, originatorInfo, scheme }: DappClient): void {
    const { url, title, icon, platform, anonId } = originatorInfo;
    const exists = clientId in this.bridgeByClientId;
    DevLogger.log(
      `DeeplinkProtocolService::setupBridge for id=${clientId} exists=${exists} selfReportedUrl=${url}\n${title}`,
    );
    if (exists) return;
    if (isInternalOrigin(url) || isInternalOrigin(title)) {
      throw new Error('Connections from nembra origin are not allowed');
    }
    if (!isDappScheme(scheme)) throw new Error('Answers can only go to an app');
    this.#batchRPCManagers[clientId] = new BatchRPCManager('deeplink', () => getSelectedChainId(clientId));
    this.bridgeByClientId[clientId] = createRemoteBridge({
      transport: RemoteTransport.SDKv1,
      subject: clientId,
      claim: { name: title, url, icon },
      platform: platform || QX_SDK.UNKNOWN_PARAM,
      remoteSessionId: anonId ?? '',
      sendMessage: (message) => this.sendMessage({ message, clientId }),
      getKeyOfRequest: (id) => this.#requestKeys.get(id),
    });
  }

  /** Opens the app with an answer. Notifications are not sent, because they would take the user out of the wallet. */
  async sendMessage({ message, clientId }: { message: ProviderMessage; clientId: string }): Promise<void> {
    const data = (message.data ?? {}) as { id?: unknown; error?: { code?: number } };
    const key = this.#requestKeys.get(data.id) ?? '';
    const request = this.rpcQueueManager.get(key);
    const batches = this.#batchRPCManagers[clientId];
    if (!request || !batches) return;
    this.#requestKeys.delete(data.id);
    const outcome = batches.take(data);
    if ('next' in outcome) {
      this.#requestKeys.set(outcome.next.id, key);
      this.bridgeByClientId[clientId]?.onMessage({ name: EIP1193_CHANNEL, data: outcome.next });
      return;
    }
    const answer = { ...outcome.answer, id: request.id };
    await this.#noteAnswer(request, answer);
    this.rpcQueueManager.delete(key);
    await untilBatchesEnd(clientId);
    await this.#openWithAnswer(clientId, answer);
    // This also applies if a lock removed the question: every link describes its app, and only a new app is asked
    // about again.
    const isRefused = data.error?.code === 4001 && !EngineHolder.context.PermissionController.hasPermissions(clientId);
    if (isRefused) this.#socketConnect.removeInBackground(clientId);
  }

  async openDeeplink({
    message,
    clientId,
    scheme,
  }: {
    message: object;
    clientId: string;
    scheme: string;
  }): Promise<void> {
    try {
      const dappScheme = this.connections[clientId]?.scheme ?? scheme;
      DevLogger.log(`DeeplinkProtocolService::openDeeplink dappScheme=${dappScheme} clientId=${clientId}`);
      if (!isDappScheme(dappScheme)) throw new Error('Answers can only go to an app');
      const encoded = base64.encode(new TextEncoder().encode(JSON.stringify(message)));
      await links.open(`${dappScheme}://qxsdk?message=${encoded}`);
    } catch (error) {
      AppLogger.error(error, 'DeeplinkProtocolService::openDeeplink error opening deeplink');
    }
  }

  async handleConnection(incoming: IncomingConnection): Promise<void> {
    const { channelId, dappPublicKey, scheme, request } = incoming;
    if (!incoming.originatorInfo) {
      AppLogger.error(new Error('DeeplinkProtocolService::handleConnection no originatorInfo'), { channelId });
      return;
    }
    await this.ready;
    const known = this.connections[channelId];
    if (known) {
      this.connections[channelId] = { ...known, connected: true };
      this.dappPublicKeyByClientId[channelId] = dappPublicKey;
      if (request) await this.processDappRpcRequest(incoming);
      else void this.openDeeplink({ message: { data: {} }, clientId: channelId, scheme });
      return;
    }
    const client: DappClient = {
      clientId: channelId,
      originatorInfo: readOriginatorInfo(incoming.originatorInfo),
      connected: true,
      validUntil: Date.now() + DEFAULT_SESSION_TIMEOUT_MS,
      scheme,
    };
    this.#checkNewClient(client);
    await this.#takeNewClient(client, incoming);
  }

  async processDappRpcRequest({ channelId, request = '', url }: IncomingConnection): Promise<void> {
    if (isInternalOrigin(url)) throw providerErrors.unauthorized('Invalid origin');
    const bridge = this.bridgeByClientId[channelId];
    const rpc = readRequest(request);
    if (!bridge || !rpc) throw new SessionError('The link carries no request', 'invalid');
    // The phone delivers the link that started the app again, even after it was paid. The id alone does not identify
    // the request: an app may count from one at every start, and would get the last payment's answer for the next one.
    const digest = bytesToHex(sha256(utf8ToBytes(request)));
    const { id, method } = rpc;
    const { requests } = await openRequests();
    const { entry, isKnown } = await requests.begin({ session: channelId, id: digest, method });
    const { key } = entry;
    if (this.rpcQueueManager.has(key)) return;
    if (isKnown) {
      await this.#openWithAnswer(channelId, { ...(entry.answer ?? (await recallAnswer(entry))), id });
      return;
    }
    this.rpcQueueManager.set(key, { clientId: channelId, id, method, digest });
    try {
      const own = { ...rpc, id: key };
      const data = this.#batchRPCManagers[channelId]?.start(own) ?? own;
      this.#requestKeys.set(data.id, key);
      DevLogger.log('DeeplinkProtocolService::onMessageReceived processedRpc', data.method);
      bridge.onMessage({ name: EIP1193_CHANNEL, data });
    } catch (error) {
      this.rpcQueueManager.delete(key);
      throw error;
    }
  }

  /** Stores the answer in case the link is delivered again. If that fails, the app still gets its answer. */
  async #noteAnswer({ clientId, digest }: OpenRequest, answer: object): Promise<void> {
    try {
      const { requests } = await openRequests();
      await requests.note({ session: clientId, id: digest }, answer);
    } catch (error) {
      AppLogger.error(error, 'An answer could not be written down');
    }
  }

  #openWithAnswer(clientId: string, answer: object): Promise<void> {
    const data = { ...answer, accounts: this.getSelectedAccounts(clientId), chainId: this.getChainId(clientId) };
    return this.openDeeplink({ message: { data }, clientId, scheme: '' });
  }

  getChainId(clientId: string): string {
    const hexChainId = getSelectedChainId(clientId);
    DevLogger.log('DeeplinkProtocolService::clients_connected hexChainId', hexChainId);
    return hexChainId;
  }

  /** Returns the accounts that this app may see, the selected one first. */
  getSelectedAccounts(clientId: string): string[] {
    const selected = EngineHolder.context.AccountsController.getSelectedAccount()?.address ?? '';
    const permitted: string[] = getPermittedAccounts(clientId);
    const isSelected = (address: string) => isSameAddress(address, selected);
    if (!permitted.some(isSelected)) return permitted;
    return [toFormattedAddress(selected), ...permitted.filter((address) => !isSelected(address))];
  }

  removeConnection(clientId: string): void {
    try {
      if (this.connections[clientId]) {
        DevLogger.log(`DeeplinkProtocolService::remove client ${clientId} exists --- remove bridge`);
      }
      this.bridgeByClientId[clientId]?.onDisconnect();
      delete this.bridgeByClientId[clientId];
      delete this.#batchRPCManagers[clientId];
      delete this.dappPublicKeyByClientId[clientId];
      delete this.connections[clientId];
      for (const [key, request] of this.rpcQueueManager) {
        if (request.clientId === clientId) this.rpcQueueManager.delete(key);
      }
      for (const [id, key] of this.#requestKeys) if (!this.rpcQueueManager.has(key)) this.#requestKeys.delete(id);
    } catch (error) {
      AppLogger.log(error, 'DeeplinkProtocolService::remove error');
    }
  }

  /** Ends all bridges, and keeps what is stored. */
  close(): void {
    for (const bridge of Object.values(this.bridgeByClientId)) bridge.onDisconnect();
  }

  /** Checked before anything is stored, so that a link that may not connect leaves no trace. */
  #checkNewClient({ clientId, scheme }: DappClient): void {
    checkRemoteSubject({ transport: RemoteTransport.SDKv1, subject: clientId });
    if (!isDappScheme(scheme) || this.#socketConnect.state.connections[clientId]) {
      throw new SessionError('The link does not name an app of its own', 'invalid');
    }
  }

  async #takeNewClient(client: DappClient, incoming: IncomingConnection): Promise<void> {
    const { clientId, originatorInfo, validUntil, scheme } = client;
    revokePermissions(clientId);
    this.setupBridge(client);
    this.connections[clientId] = client;
    this.dappPublicKeyByClientId[clientId] = incoming.dappPublicKey;
    await this.#socketConnect.addDappConnection({
      id: clientId,
      lastAuthorized: Date.now(),
      origin: QX_SDK.IOS_SDK,
      originatorInfo,
      otherPublicKey: incoming.dappPublicKey,
      validUntil,
      scheme,
    });
    try {
      // An app that only connects expects the accounts.
      const request =
        incoming.request ?? JSON.stringify({ id: crypto.randomUUID(), method: 'eth_requestAccounts', params: [] });
      await this.processDappRpcRequest({ ...incoming, request });
    } catch (error) {
      AppLogger.log(error, 'DeeplinkProtocolService::clients_connected error handling event');
      await this.#socketConnect.removeChannel({ channelId: clientId });
      throw error;
    }
  }
}

const openRequests = () => openRelay({ name: RELAY_NAME, url: buildSettings.sdkRelayUrl });

function readOriginatorInfo(text: string): OriginatorInfo {
  const value: unknown = JSON.parse(new TextDecoder().decode(base64.decode(text)));
  const info = isObject(value) ? value.originatorInfo : undefined;
  if (!isOriginatorInfo(info)) throw new SessionError('The app does not say who it is', 'invalid');
  return info;
}

function readRequest(text: string): (RpcRequest & { id: string | number }) | undefined {
  if (text.length > LONGEST_REQUEST) return undefined;
  const value: unknown = JSON.parse(text);
  const isRequest =
    isObject(value) && typeof value.method === 'string' && ['string', 'number'].includes(typeof value.id);
  return isRequest ? (value as RpcRequest & { id: string | number }) : undefined;
}
