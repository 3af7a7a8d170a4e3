/*
 * Exchanges entries with the storage's back end over HTTP and checks the shape of what it reads.
 * It encrypts nothing itself: callers pass entry keys and data that are already sealed, and a
 * token with each call. Reads go through `#getJson`, writes are split into parts, and both use the
 * same headers and time limit.
 */
import { type FetchFunction, fetchJson, HttpError, sendRequest } from '@nembra/controller-host';
import * as v from 'valibot';

const TIMEOUT_MS = 15_000;
const MOST_ENTRIES = 10_000;
const MOST_ENTRIES_PER_WRITE = 100;

/**
 * Matches what `StorageCipher.toEntryKey` produces: an HMAC-SHA256 of 32 bytes, written as 64
 * lower-case hex digits.
 */
const EntryKeySchema = v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/));
const EntrySchema = v.object({ data: v.pipe(v.string(), v.maxLength(1_000_000)) });
/**
 * The items stay unknown here, so that one malformed entry does not fail the whole list. More than
 * `MOST_ENTRIES` items do.
 */
const ListSchema = v.object({ entries: v.pipe(v.array(v.unknown()), v.maxLength(MOST_ENTRIES)) });
const ListedSchema = v.object({ key: EntryKeySchema, ...EntrySchema.entries });

export type SealedEntry = { entryKey: string; data: string };

/** The client of the user storage. Everything that it sends is encrypted. */
export class UserStorageApi {
  readonly #url: string;
  readonly #fetchFunction: FetchFunction | undefined;

  constructor({ userStorageUrl, fetchFunction }: { userStorageUrl: string; fetchFunction?: FetchFunction }) {
    this.#url = `${userStorageUrl}/api/v1/userstorage`;
    this.#fetchFunction = fetchFunction;
  }

  /** Undefined only if the storage confirms that there is no entry. */
  async get(token: string, feature: string, entryKey: string): Promise<string | undefined> {
    try {
      return v.parse(EntrySchema, await this.#getJson(token, `/${feature}/${entryKey}`)).data;
    } catch (error) {
      // Other statuses and malformed answers throw, so a caller cannot mistake a failure for a
      // missing entry.
      if (error instanceof HttpError && error.httpStatus === 404) return undefined;
      throw error;
    }
  }

  /** Returns the entries, and the number of malformed ones. */
  async list(token: string, feature: string): Promise<{ entries: SealedEntry[]; malformed: number }> {
    const { entries: listed } = v.parse(ListSchema, await this.#getJson(token, `/${feature}`));
    const entries = listed.flatMap((entry) => {
      // Of five listed entries with two malformed, three are returned and `malformed` is 2.
      const read = v.safeParse(ListedSchema, entry);
      return read.success ? [{ entryKey: read.output.key, data: read.output.data }] : [];
    });
    return { entries, malformed: listed.length - entries.length };
  }

  async put(token: string, feature: string, entries: SealedEntry[]): Promise<void> {
    // The parts are sent one after another: 250 entries become requests of 100, 100 and 50. If one
    // throws, the earlier parts stay stored and the later ones are not sent. An empty array sends
    // nothing.
    for (let first = 0; first < entries.length; first += MOST_ENTRIES_PER_WRITE) {
      const part = entries.slice(first, first + MOST_ENTRIES_PER_WRITE);
      const body = { entries: part.map(({ entryKey: key, data }) => ({ key, data })) };
      await sendRequest(`${this.#url}/${feature}`, {
        ...this.#optionsFor(token),
        method: 'PUT',
        body: JSON.stringify(body),
      });
    }
  }

  #getJson(token: string, path: string): Promise<unknown> {
    return fetchJson(`${this.#url}${path}`, this.#optionsFor(token));
  }

  #optionsFor(token: string) {
    return {
      fetchFunction: this.#fetchFunction,
      timeoutMs: TIMEOUT_MS,
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
    };
  }
}
