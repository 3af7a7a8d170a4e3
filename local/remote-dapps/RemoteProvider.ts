import { isObject, type Json } from '@nembra/primitives';
import type { DappClient } from './DappClient';

type Answer = { result?: unknown; error?: { code: number; message: string } };

/** An EIP-1193 provider over a remote session. */
export class RemoteProvider {
  /** Every message of the wallet, as text. */
  readonly heard: string[] = [];
  readonly notifications: { method: string; params?: unknown }[] = [];
  readonly #client: DappClient;
  readonly #waiting = new Map<string, (answer: Answer) => void>();

  constructor(client: DappClient) {
    this.#client = client;
    client.onMessage((message) => this.#take(message));
  }

  /** Sends a request; throws the wallet's error with its code. The other channel is for sessions over several chains. */
  async request<Result = unknown>(
    { method, params = [] }: { method: string; params?: unknown },
    { expiresAt, channel = 'nembra-provider' }: { expiresAt?: number; channel?: string } = {},
  ): Promise<Result> {
    const id = crypto.randomUUID();
    const answer = new Promise<Answer>((resolve) => this.#waiting.set(id, resolve));
    const data = { jsonrpc: '2.0', id, method, params };
    await this.#client.send({ name: channel, data } as Json, { expiresAt });
    const { result, error } = await answer;
    if (error) throw Object.assign(new Error(error.message), { code: error.code });
    return result as Result;
  }

  #take(message: Json): void {
    this.heard.push(JSON.stringify(message));
    if (!isObject(message) || !isObject(message.data)) return;
    const { id, method, params } = message.data;
    if (typeof method === 'string') this.notifications.push({ method, params });
    this.#waiting.get(String(id))?.(message.data as Answer);
    this.#waiting.delete(String(id));
  }
}
