import { randomUUID } from 'node:crypto';
import type { Hex } from 'viem';
import { Refusal } from '../refusal';

/** A record that only its `wallet` can read. */
export type Own = { id: string; wallet: Hex };

/** All records of one kind, in the order of their creation. */
export class Records<Entry extends Own> {
  readonly #entries = new Map<string, Entry>();
  readonly #byRequest = new Map<string, { entry: Entry; content: string }>();

  add(fields: Omit<Entry, 'id'>): Entry {
    const entry = { id: randomUUID(), ...fields } as Entry;
    this.#entries.set(entry.id, entry);
    return entry;
  }

  /** Creates a record. A repeated request returns the existing one. */
  async make(wallet: Hex, { requestId, ...content }: Record<string, unknown>, make: () => Entry | Promise<Entry>) {
    if (typeof requestId !== 'string' || !requestId) throw new Refusal(400, 'REQUEST_ID_REQUIRED');
    const key = `${wallet} ${requestId}`;
    const text = JSON.stringify(content);
    const known = this.#byRequest.get(key);
    if (known && known.content !== text) throw new Refusal(409, 'REQUEST_ID_REUSED');
    if (known) return known.entry;
    const entry = await make();
    this.#byRequest.set(key, { entry, content: text });
    return entry;
  }

  get(wallet: Hex, id: string | undefined): Entry {
    const entry = this.#entries.get(id ?? '');
    if (entry?.wallet !== wallet) throw new Refusal(404, 'NOT_FOUND');
    return entry;
  }

  find(id: string): Entry | undefined {
    return this.#entries.get(id);
  }

  /** A wallet's records, the newest first. */
  listOf(wallet: Hex): Entry[] {
    return this.all.filter((entry) => entry.wallet === wallet).reverse();
  }

  get all(): Entry[] {
    return [...this.#entries.values()];
  }
}
