import { correctedNow } from '@nembra/controller-host';
import type { SecretStore } from './openSecretStore';

export type JournalEntry = {
  session: string;
  id: number | string;
  method: string;
  /** On which of a provider's channels it came, where there are several. */
  channel?: string;
  /** The wallet's own name for the request, by which its payment is found again. */
  key: string;
  expiresAt: number;
  answer?: object;
};

type Entries = Record<string, JournalEntry>;
type Request = Pick<JournalEntry, 'session' | 'id'>;
type NewRequest = Pick<JournalEntry, 'session' | 'id' | 'method' | 'channel'> & { expiresAt?: number };

const KEY = 'nembra:requests';
/** Of one session. A dapp that asks without end fills no phone. */
const MOST_ENTRIES = 200;
/** A relay does not keep a message for longer. */
const LONGEST_MS = 7 * 24 * 3600 * 1000;

/**
 * Remembers across restarts which requests have come, and how they were answered: a payment must not be asked for twice,
 * and a dapp must not be told that one which went out was refused.
 */
export class RequestJournal {
  readonly #store: SecretStore;
  #last: Promise<unknown> = Promise.resolve();

  constructor(store: SecretStore) {
    this.#store = store;
  }

  /** Notes a request that is about to be shown. Tells whether it has been noted before. */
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

  /** Keeps the answer, for a request that may be handed out again. */
  async note(request: Request, answer: object): Promise<void> {
    const name = nameOf(request);
    await this.#change((entries) => {
      const entry = entries[name];
      return [undefined, entry ? { ...entries, [name]: { ...entry, answer } } : entries];
    });
  }

  /** Forgets a request that will not come again. */
  end(request: Request): Promise<void> {
    return this.#forget((entry) => nameOf(entry) === nameOf(request));
  }

  endSession(session: string): Promise<void> {
    return this.#forget((entry) => entry.session === session);
  }

  /** What has come, and was not answered by now. */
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
    const turn = this.#last.then(async () => {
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
    this.#last = turn.catch(() => undefined);
    return turn;
  }
}

const nameOf = ({ session, id }: Request): string => `${session}:${typeof id}:${id}`;
