/*
 * Keeps each session as JSON under its own key, and the ids of all of them in one index entry. The
 * index is read once, in `create`; afterwards the set in memory answers for it, and is written
 * back when an id comes or goes. Writes take turns through the mutex, while reads do not wait.
 */
import { Mutex } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import type { Session, SessionKeyValueStore } from './types';

const INDEX = 'sessions';
const keyOf = (id: string) => `session:${id}`;

const NumberSchema = v.pipe(v.number(), v.minValue(0));
const SessionSchema = v.object({
  id: v.string(),
  ownChannel: v.string(),
  ownPrivateKeyB64: v.string(),
  peerChannel: v.string(),
  peerPublicKeyB64: v.string(),
  secret: v.string(),
  sent: NumberSchema,
  received: NumberSchema,
  expiresAt: NumberSchema,
}) satisfies v.GenericSchema<Session>;

/** Stores the open sessions with their keys, so that they survive a restart of the app. */
export class SessionStore {
  readonly #store: SessionKeyValueStore;
  readonly #turns = new Mutex();
  readonly #ids: Set<string>;

  private constructor(store: SessionKeyValueStore, ids: string[]) {
    this.#store = store;
    this.#ids = new Set(ids);
  }

  static async create(store: SessionKeyValueStore): Promise<SessionStore> {
    // A missing or damaged index gives a store without sessions instead of an error.
    const ids = v.safeParse(v.array(v.string()), tryParseJson((await store.get(INDEX)) ?? '[]'));
    return new SessionStore(store, ids.success ? ids.output : []);
  }

  /** Undefined for an unknown, expired or damaged session. */
  async get(id: string): Promise<Session | undefined> {
    if (!this.#ids.has(id)) return undefined;
    const session = v.safeParse(SessionSchema, tryParseJson((await this.#store.get(keyOf(id))) ?? ''));
    return session.success && session.output.expiresAt > Date.now() ? session.output : undefined;
  }

  set(session: Session): Promise<void> {
    return this.#turns.run(async () => {
      // The session is written before its id, so that the index does not name a session that was
      // never stored. Later updates, such as new message numbers, leave the index alone.
      await this.#store.set(keyOf(session.id), JSON.stringify(session));
      if (this.#ids.has(session.id)) return;
      this.#ids.add(session.id);
      await this.#writeIndex();
    });
  }

  delete(id: string): Promise<void> {
    return this.#turns.run(async () => {
      await this.#store.delete(keyOf(id));
      if (this.#ids.delete(id)) await this.#writeIndex();
    });
  }

  list(): string[] {
    return [...this.#ids];
  }

  #writeIndex(): Promise<void> {
    // With the last session the index entry goes too, so nothing remains in the store.
    return this.#ids.size > 0 ? this.#store.set(INDEX, JSON.stringify([...this.#ids])) : this.#store.delete(INDEX);
  }
}
