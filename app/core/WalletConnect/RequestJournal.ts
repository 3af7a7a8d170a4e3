import type { SecretStore } from '~/core/RemoteConnections';

export type JsonRpcAnswer = { id: number; jsonrpc: '2.0' } & (
  | { result: unknown }
  | { error: { code: number; message: string } }
);

type Entry = { expiresAt: number; answer?: JsonRpcAnswer };
type Entries = Record<string, Entry>;

const KEY = 'nembra:requests';
/** A relay does not keep a message for longer. */
const LONGEST_MS = 7 * 24 * 3600 * 1000;

/**
 * Remembers across restarts which requests have been shown, and how they were answered: the client hands out again what
 * it does not know to be answered, and a payment must not be asked for twice.
 */
export class RequestJournal {
  readonly #store: SecretStore;
  #last: Promise<unknown> = Promise.resolve();

  constructor(store: SecretStore) {
    this.#store = store;
  }

  /** Notes a request that is about to be shown. Gives the earlier entry of one that has been. */
  begin({ topic, id, expiresAt }: { topic: string; id: number; expiresAt?: number }): Promise<Entry | undefined> {
    const name = `${topic}:${id}`;
    return this.#change((entries) => {
      const known = entries[name];
      const latest = Date.now() + LONGEST_MS;
      return [known, { ...entries, [name]: known ?? { expiresAt: Math.min(expiresAt ?? latest, latest) } }];
    });
  }

  async note(topic: string, answer: JsonRpcAnswer): Promise<void> {
    const name = `${topic}:${answer.id}`;
    await this.#change((entries) => {
      const entry = entries[name];
      return [undefined, entry ? { ...entries, [name]: { ...entry, answer } } : entries];
    });
  }

  #change<Result>(apply: (entries: Entries) => [Result, Entries]): Promise<Result> {
    const turn = this.#last.then(async () => {
      const stored = (await this.#store.getItem<Entries>(KEY)) ?? {};
      const alive = Object.fromEntries(Object.entries(stored).filter(([, { expiresAt }]) => expiresAt > Date.now()));
      const [result, entries] = apply(alive);
      await this.#store.setItem(KEY, entries);
      return result;
    });
    this.#last = turn.catch(() => undefined);
    return turn;
  }
}
