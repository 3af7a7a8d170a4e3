import { correctedNow } from '@nembra/controller-host';
import { isId } from '@nembra/json-rpc-engine';
import type { WalletClient } from '@nembra/mobile-wallet-protocol';
import { EIP1193_CHANNEL, type ProviderMessage } from '@nembra/page-provider';
import { errorCodes, isClearedRequest, isObject, type Json } from '@nembra/primitives';
import type { BackgroundBridge } from '~/core/BackgroundBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { createRemoteBridge, type RemoteBridgeOptions, type RequestJournal } from '~/core/RemoteConnections';
import { getInvokedMethod } from '~/core/RPCMethods';
import { AppLogger } from '~/util/logger';
import { recallAnswer } from './recallAnswer';

export type SessionBridgeOptions = Omit<RemoteBridgeOptions, 'sendMessage' | 'wcRequestActions'> & {
  client: Pick<WalletClient, 'sendMessage'>;
  requests: RequestJournal;
  /**
   * Called when the user has refused an app that had no permission yet, so that there is no reason to stay connected.
   */
  onRefused(): void;
  /** Receives each answer of the bridge before the app does. If it returns undefined, the app gets no answer. */
  passAnswer?(data: Record<string, unknown>): Record<string, unknown> | undefined;
};

export type SessionMessage = { name: string; data: Record<string, unknown> };

const LONGEST_MESSAGE = 1_000_000;
/** Reads are frequent and a node answers them at once. They are not stored, because the app can repeat them. */
const READS = /^(eth_(?!requestAccounts|send|sign)|net_|web3_)/;
/** The longest delay that a timer supports. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

/** Passes the requests of an encrypted session to a provider bridge, and returns its answers. */
export class SessionBridge {
  readonly bridge: BackgroundBridge;
  readonly #options: SessionBridgeOptions;
  readonly #expiries = new Map<unknown, ReturnType<typeof setTimeout>>();
  /** The stored keys of the requests, by the app's ids. */
  readonly #keys = new Map<unknown, string>();
  #isPresent = true;

  constructor(options: SessionBridgeOptions) {
    const { subject, transport, claim, platform, remoteSessionId } = options;
    this.#options = options;
    this.bridge = createRemoteBridge({
      transport,
      subject,
      claim,
      platform,
      remoteSessionId,
      sendMessage: (message) => this.#send(message),
      getKeyOfRequest: (id) => this.#keys.get(id),
    });
    this.#answerInterrupted().catch((error) => AppLogger.error(error, 'Requests of an earlier run were not answered'));
  }

  end(): void {
    for (const timer of this.#expiries.values()) clearTimeout(timer);
    this.#expiries.clear();
    this.bridge.onDisconnect();
  }

  /** Call this when the app starts or stops listening. */
  readonly notePresence = (isPresent: boolean): void => {
    this.#isPresent = isPresent;
  };

  /** Handles a message of the session. */
  readonly take = async (message: Json, { expiresAt }: { expiresAt?: number } = {}): Promise<void> => {
    if (!isProviderMessage(message)) return;
    await this.remember(message, { expiresAt });
    this.pass(message, { expiresAt });
  };

  /**
   * Stores a request before it is handled. If the app ends before the answer, the request is answered at the next
   * start.
   */
  async remember({ name, data }: SessionMessage, { expiresAt }: { expiresAt?: number }): Promise<void> {
    const { requests, subject } = this.#options;
    const { id } = data;
    const method = getInvokedMethod(data);
    if (!isId(id) || typeof method !== 'string' || READS.test(method)) return;
    try {
      const { entry } = await requests.begin({ session: subject, id, method, channel: name, expiresAt });
      this.#keys.set(id, entry.key);
    } catch (error) {
      AppLogger.error(error, 'A request could not be written down');
    }
  }

  /** Passes a request on. `partOf` is the id of the app's own request if this one is a step of it. */
  pass({ name, data }: SessionMessage, { expiresAt, partOf }: { expiresAt?: number; partOf?: unknown } = {}): void {
    const { id } = data;
    const key = this.#keys.get(partOf);
    if (key) this.#keys.set(id, key);
    this.bridge.onMessage({ name, data });
    if (expiresAt === undefined || id === undefined) return;
    const waitMs = Math.min(Math.max(expiresAt - correctedNow(), 0), LONGEST_WAIT_MS);
    clearTimeout(this.#expiries.get(id));
    this.#expiries.set(
      id,
      setTimeout(() => this.bridge.withdrawRequest(id), waitMs),
    );
  }

  /** Sends the app an answer, and forgets its request. */
  async answer(message: SessionMessage): Promise<void> {
    const { client, requests, subject } = this.#options;
    const { id } = message.data;
    const isNoted = this.#keys.delete(id) && isId(id);
    try {
      await client.sendMessage(message as unknown as Json);
    } finally {
      if (isNoted) await requests.end({ session: subject, id });
    }
  }

  async #answerInterrupted(): Promise<void> {
    const { requests, subject } = this.#options;
    const open = await requests.listOpen(subject);
    await Promise.all(
      open.map(async (entry) => {
        this.#keys.set(entry.id, entry.key);
        await this.answer({ name: entry.channel ?? EIP1193_CHANNEL, data: await recallAnswer(entry) });
      }),
    );
  }

  async #send({ name, data: answer }: ProviderMessage): Promise<void> {
    const { subject, onRefused, passAnswer } = this.#options;
    const data = passAnswer ? passAnswer(answer as Record<string, unknown>) : answer;
    // This was a step of a request that continues, or whose answer is sent now.
    if (data !== answer) this.#keys.delete((answer as { id?: unknown }).id);
    if (!data) return;
    const { id, error } = data as { id?: unknown; error?: { code?: unknown } };
    clearTimeout(this.#expiries.get(id));
    this.#expiries.delete(id);
    // Notifications are dropped while the app is away, since it reads the state when it comes back. Answers wait for
    // it.
    if (id === undefined && !this.#isPresent) return;
    // After a lock has removed the question, the app may ask again, so that is no refusal.
    const isRefused =
      error?.code === errorCodes.provider.userRejectedRequest &&
      !isClearedRequest(error) &&
      !EngineHolder.context.PermissionController.hasPermissions(subject);
    try {
      await this.answer({ name, data: data as Record<string, unknown> });
    } catch (error) {
      AppLogger.log('An answer waits until the relay can be reached', error);
    } finally {
      if (isRefused) onRefused();
    }
  }
}

/** Whether a message is a provider message of an acceptable length. */
export const isProviderMessage = (message: unknown): message is SessionMessage =>
  isObject(message) &&
  typeof message.name === 'string' &&
  isObject(message.data) &&
  JSON.stringify(message.data).length <= LONGEST_MESSAGE;
