import { correctedNow, Mutex } from '@nembra/controller-host';
import type { SecretStore } from './openSecretStore';

export type JournalEntry = {
  session: string;
  id: number | string;
  method: string;
  /** The provider channel on which the request came, if there are several. */
  channel?: string;
  /** The wallet's own key of the request, by which its payment is found again. */
  key: string;
  expiresAt: number;
  answer?: object;
};

type Entries = Record<string, JournalEntry>;
type Request = Pick<JournalEntry, 'session' | 'id'>;
type NewRequest = Pick<JournalEntry, 'session' | 'id' | 'method' | 'channel'> & { expiresAt?: number };

const KEY = 'nembra:requests';
/** The limit for one session, so that a dapp cannot fill the phone with requests. */
const MOST_ENTRIES = 200;
/** The relay keeps no message for longer. */
const LONGEST_MS = 7 * 24 * 3600 * 1000;

/**
 * Stores across restarts which requests have arrived and how they were answered. Without it the wallet could ask for a
 * payment twice, or tell a dapp that a payment was refused although it was sent.
 */
export class RequestJournal {
  readonly #store: SecretStore;
  readonly #turns = new Mutex();

  constructor(store: SecretStore) {
    this.#store = store;
  }

  /** Stores a request before it is shown. Resolves with its entry, and whether it was already known. */
  begin({ expiresAt, ...request }: NewRequest): Promise<{ entry: JournalEntry; isKnown: boolean }> {
    const name = nameOf(request);
    return this.#change<{ entry: JournalEntry; isKnown: boolean }>((entries) => {
      const known = entries[name];
      const latest = correctedNow() + LONGEST_MS;
      const entry: JournalEntry = known ?? {
        ...request,
        key: crypto.randomUUID(),
        expiresAt: Math.min(expiresAt ?? latest, latest),
      };
      if (known) return [{ entry, isKnown: true }, entries];
      const own = Object.keys(entries).filter((other) => entries[other]?.session === request.session);
      const kept = { ...entries, [name]: entry };
      for (const oldest of own.slice(0, Math.max(own.length - MOST_ENTRIES + 1, 0))) delete kept[oldest];
      return [{ entry, isKnown: false }, kept];
    });
  }

  /** Stores the answer of a request that may be delivered again. */
  async note(request: Request, answer: object): Promise<void> {
    const name = nameOf(request);
    await this.#change((entries) => {
      const entry = entries[name];
      return [undefined, entry ? { ...entries, [name]: { ...entry, answer } } : entries];
    });
  }

  /** Deletes a request that will not be delivered again. */
  end(request: Request): Promise<void> {
    return this.#forget((entry) => nameOf(entry) === nameOf(request));
  }

  endSession(session: string): Promise<void> {
    return this.#forget((entry) => entry.session === session);
  }

  /** Returns the requests that have arrived and are still unanswered. */
  listOpen(session: string): Promise<JournalEntry[]> {
    const isOpen = (entry: JournalEntry) => entry.session === session && !entry.answer;
    return this.#change((entries) => [Object.values(entries).filter(isOpen), entries]);
  }

  #forget(isMeant: (entry: JournalEntry) => boolean): Promise<void> {
    return this.#change((entries) => [
      undefined,
      Object.fromEntries(Object.entries(entries).filter(([, entry]) => !isMeant(entry))),
    ]);
  }

  #change<Result>(apply: (entries: Entries) => [Result, Entries]): Promise<Result> {
    return this.#turns.run(async () => {
      const stored = (await this.#store.getItem<Entries>(KEY)) ?? {};
      const alive = Object.fromEntries(
        Object.entries(stored).filter(([, { expiresAt }]) => expiresAt > correctedNow()),
      );
      const [result, entries] = apply(alive);
      if (entries === alive && Object.keys(alive).length === Object.keys(stored).length) return result;
      if (Object.keys(entries).length > 0) await this.#store.setItem(KEY, entries);
      else await this.#store.removeItem(KEY);
      return result;
    });
  }
}

const nameOf = ({ session, id }: Request): string => `${session}:${typeof id}:${id}`;
