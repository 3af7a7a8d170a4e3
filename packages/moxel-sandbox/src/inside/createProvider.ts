/*
 * Turns a one-way message stream into promises and events. `request` numbers each call and keeps
 * its promise in `waiting`; `hear` takes every message of the channel and either settles the
 * promise with that number or calls the listeners of an event.
 */
import type { Send } from './types';

type Listener = (params: unknown) => void;
type Answer = { id?: unknown; method?: string; params?: unknown; result?: unknown; error?: { message: string } };

/** Creates the object that sends a Moxel's requests to the wallet, and the function that receives the answers. */
export function createProvider(channel: string, send: Send) {
  const waiting = new Map<unknown, { resolve(result: unknown): void; reject(error: unknown): void }>();
  const listeners = new Map<string, Set<Listener>>();
  let lastId = 0;

  const provider = {
    request({ method, params }: { method: string; params?: unknown }): Promise<unknown> {
      return new Promise((resolve, reject) => {
        lastId += 1;
        send('jsonRpc', { name: channel, data: { jsonrpc: '2.0', id: lastId, method: `${method}`, params } });
        // Reached only if `send` did not throw. Parameters that cannot be serialised reject the
        // promise and leave no entry behind.
        waiting.set(lastId, { resolve, reject });
      });
    },
    on(event: string, listener: Listener): void {
      listeners.set(event, (listeners.get(event) ?? new Set()).add(listener));
    },
    removeListener(event: string, listener: Listener): void {
      listeners.get(event)?.delete(listener);
    },
  };

  function hear({ id, method, params, result, error }: Answer): void {
    // A message with a method is an event, not an answer, and settles nothing.
    if (method !== undefined) {
      for (const listener of listeners.get(method) ?? []) listener(params);
      return;
    }
    const request = waiting.get(id);
    waiting.delete(id);
    // Copies the other fields too, such as a code, onto a real Error.
    if (error) request?.reject(Object.assign(new Error(error.message), error));
    else request?.resolve(result);
  }

  return { provider, hear };
}
