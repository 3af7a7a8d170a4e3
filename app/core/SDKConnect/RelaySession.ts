import { correctedNow } from '@nembra/controller-host';
import { isPublicKey, type SessionRequest, WalletClient } from '@nembra/mobile-wallet-protocol';
import type { Json } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import type { Relay } from '~/core/RelaySessions';
import { type RequestJournal, waitForKeychainUnlocked } from '~/core/RemoteConnections';
import { ABSENCE_MS, type MessageType } from './constants';

export type RelaySessionEvents = {
  clientsConnected(): void;
  clientsReady(): void;
  clientsWaiting(): void;
  clientsDisconnected(): void;
  message(message: Json, info: { expiresAt?: number }): void;
  /** Called when the app has ended the channel. */
  terminated(): void;
};

const REQUEST_LIFE_MS = 300_000;

/** Connects the first version's channels with the relay. */
export class RelaySession {
  readonly client: WalletClient;
  readonly #relay: Relay;
  readonly #otherPublicKey: string;
  readonly #events: RelaySessionEvents;
  #channelId: string | undefined;
  #isPaused = false;
  #isPresent = false;
  #absence: ReturnType<typeof setTimeout> | undefined;

  constructor({ relay, otherPublicKey, events, ready }: RelaySessionOptions) {
    this.#relay = relay;
    this.#otherPublicKey = otherPublicKey;
    this.#events = events;
    this.client = new WalletClient({
      ...relay,
      async admit() {
        const keyringController = EngineHolder.context.KeyringController;
        await waitForKeychainUnlocked({ keyringController, context: 'SDKConnect::onMessage' });
        await ready;
      },
    });
    this.client.on('message', (message, info) => events.message(message, info));
    this.client.on('presence', (isPresent) => this.#notePresence(isPresent));
    this.client.on('disconnected', () => events.terminated());
  }

  /** Joins the channel with a key exchange, or with the stored keys. Throws if neither is possible. */
  async connectToChannel({ channelId, withKeyExchange }: ChannelOptions): Promise<void> {
    this.#channelId = channelId;
    if (withKeyExchange) await this.#exchangeKeys(channelId);
    else if (!(await this.client.resume(channelId))) throw new Error('The channel has no keys any more');
    // An app on this phone is suspended while the wallet is in front, and has left its request at the relay.
    this.#events.clientsConnected();
    this.#events.clientsReady();
  }

  async #exchangeKeys(channelId: string): Promise<void> {
    if (!isPublicKey(this.#otherPublicKey)) throw new Error('The app has no valid key');
    const sessionRequest: SessionRequest = {
      id: channelId,
      channel: `sdk:${channelId}`,
      publicKeyB64: this.#otherPublicKey,
      mode: 'trusted',
      expiresAt: correctedNow() + REQUEST_LIFE_MS,
    };
    await this.client.connect({ sessionRequest });
  }

  get requests(): RequestJournal {
    return this.#relay.requests;
  }

  /** Resolves when the relay has received the message. */
  async sendMessage(message: { type: MessageType; data?: Json }): Promise<void> {
    await this.client.sendMessage(message);
  }

  /** Ends the channel here and deletes its keys; `told` resolves later with whether the app was notified. */
  async disconnect(): Promise<{ told: Promise<boolean> }> {
    clearTimeout(this.#absence);
    const farewell = await this.client.disconnect();
    if (this.#channelId) {
      await this.#relay.sessionstore.delete(this.#channelId);
      await this.requests.endSession(this.#channelId);
    }
    return farewell;
  }

  /** Stops listening, and keeps the keys. */
  close(): void {
    clearTimeout(this.#absence);
    this.client.close();
  }

  pause(): void {
    this.#isPaused = true;
    clearTimeout(this.#absence);
    this.#relay.transport.pause();
  }

  resume(): void {
    this.#isPaused = false;
    this.#relay.transport.resume();
  }

  isPaused = (): boolean => this.#isPaused;
  isReady = (): boolean => this.client.expiresAt !== undefined;
  isConnected = (): boolean => !this.#isPaused && this.#relay.transport.isConnected;
  /** The relay stores messages until the other side fetches them. */
  hasRelayPersistence = (): boolean => true;

  #notePresence(isPresent: boolean): void {
    clearTimeout(this.#absence);
    if (isPresent) {
      if (this.#isPresent) return;
      this.#isPresent = true;
      this.#events.clientsConnected();
      this.#events.clientsReady();
      return;
    }
    if (!this.#isPresent) this.#events.clientsWaiting();
    // This also applies to an app that has not been seen yet: it may have left while the wallet was closed.
    this.#absence = setTimeout(() => {
      this.#isPresent = false;
      this.#events.clientsDisconnected();
    }, ABSENCE_MS);
  }
}

type RelaySessionOptions = {
  relay: Relay;
  otherPublicKey: string;
  events: RelaySessionEvents;
  /** Messages are held back until this resolves. */
  ready: Promise<void>;
};
type ChannelOptions = { channelId: string; authorized: boolean; withKeyExchange: boolean };
