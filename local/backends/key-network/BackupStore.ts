/*
 * Keeps one record per user: the newest public key, the secrets stored under each key, and links
 * from replaced keys. A request passes two checks, a social login that finds the record and, in
 * `act`, a signature by the key it names. `takeFirstKey` settles the first key and `replace-key`
 * moves on to the next. The nodes read the result through `keyOf`.
 */
import {
  type Item,
  ItemSchema,
  isSignedBy,
  KeyReplacementSchema,
  type KeySchema,
  type LinkSchema,
  PublicKeySchema,
  type StoreAction,
  signedText,
} from '@nembra/toprf-secure-backup';
import * as v from 'valibot';
import { RequestError } from '../../http';
import type { Answer, BackendRequest } from '../backend';
import { readInput } from '../readInput';
import { readSocialToken } from '../social-auth';
import { nameUser } from './nameUser';

type Key = v.InferOutput<typeof KeySchema>;
type StoredItem = Item & { created_at: string };
/**
 * Hides TypeScript's built-in `Record` in this module. `items` is grouped by public key, because
 * before `key` is set several unfinished logins may each store secrets under a key of their own.
 */
type Record = { key?: Key; items: Map<string, StoredItem[]>; links: v.InferOutput<typeof LinkSchema>[] };

const MOST_LINKS = 100;
const MOST_ITEMS = 500;

/**
 * `request` stays text because the signature covers that exact text. Parsing and writing it again
 * could change the bytes and break the check.
 */
const SignedSchema = v.object({ auth_pub_key: PublicKeySchema, request: v.string(), signature: v.string() });
const outdated: Answer = { status: 409, body: { error: 'The user has another key' } };

/** Stores encrypted secrets, and knows each user's newest key. It accepts only data signed with that key. */
export class BackupStore {
  readonly #records = new Map<string, Record>();

  constructor(readonly now: () => number) {}

  keyOf(user: string): Key | undefined {
    return this.#records.get(user)?.key;
  }

  /** Registers a user's first key, and deletes what unfinished logins stored under others. */
  async takeFirstKey(request: BackendRequest): Promise<Answer> {
    // This is the method's one `await`. What follows runs without a pause, so no other request can
    // change the record between the check of the key and the update.
    const record = await this.#findRecord(request);
    const { auth_pub_key: authPubKey } = readInput(v.object({ auth_pub_key: PublicKeySchema }), request.body);
    if (record.key && record.key.auth_pub_key !== authPubKey) return outdated;
    // A repeated registration of the same key passes the check above and keeps the present index
    // instead of going back to 1.
    record.key ??= { auth_pub_key: authPubKey, key_index: 1 };
    record.items = new Map([[authPubKey, record.items.get(authPubKey) ?? []]]);
    return { status: 204 };
  }

  async act(request: BackendRequest, action: StoreAction): Promise<Answer> {
    const record = await this.#findRecord(request);
    const { auth_pub_key: authPubKey, request: text, signature } = readInput(SignedSchema, request.body);
    // The signed text is built from the action as well as the request. The check comes before
    // `JSON.parse`, so unsigned input isn't parsed.
    if (!isSignedBy(authPubKey, signedText.request(action, text), signature)) {
      throw new RequestError(403, 'The key has not signed this');
    }
    // Without a registered key, a request signed by its own key passes, which lets a new user
    // store secrets before registration is finished.
    if (record.key && record.key.auth_pub_key !== authPubKey) return outdated;
    return this.#actions[action](record, authPubKey, JSON.parse(text));
  }

  readonly #actions: { [Action in StoreAction]: (record: Record, authPubKey: string, input: unknown) => Answer } = {
    'add-item': (record, authPubKey, input) => {
      const item = readInput(ItemSchema, input);
      const items = record.items.get(authPubKey) ?? [];
      // The 500th secret is still stored, the next request gets a 413.
      if (items.length >= MOST_ITEMS) throw new RequestError(413, 'Too many secrets');
      // A repeated request stores the item once.
      if (!items.some(({ id }) => id === item.id)) record.items.set(authPubKey, [...items, this.#date(item)]);
      return { status: 204 };
    },
    'list-items': (record, authPubKey) => ({ body: { items: record.items.get(authPubKey) ?? [] } }),
    'list-links': (record) => ({ body: { links: record.links } }),
    // Replaces key and secrets in one step, so that the secrets always belong to the newest key.
    'replace-key': (record, _, input) => {
      const { key_index: keyIndex, auth_pub_key: next, items, link } = readInput(KeyReplacementSchema, input);
      // The index works as a version. Of two replacements that both name index 3, the first makes
      // it 4 and the second gets a 409. A user without a key gets the 409 too.
      if (record.key?.key_index !== keyIndex) return outdated;
      record.key = { auth_pub_key: next, key_index: keyIndex + 1 };
      // The new map holds nothing but the new key's items, so secrets that the request leaves out
      // are gone.
      record.items = new Map([[next, items.map((item) => this.#date(item))]]);
      // The newest link comes first, and beyond 100 the oldest drops out.
      record.links = [link, ...record.links].slice(0, MOST_LINKS);
      return { status: 204 };
    },
  };

  #date(item: Item): StoredItem {
    return { ...item, created_at: new Date(this.now()).toISOString() };
  }

  /**
   * Finds the user by the login token, not by anything in the body. A first request creates an
   * empty record and stores it at once, so that later changes to the returned object persist.
   */
  async #findRecord({ headers }: BackendRequest): Promise<Record> {
    const token = headers.authorization?.replace(/^Bearer /, '');
    const user = nameUser(await readSocialToken(token, 'metadata'));
    const record = this.#records.get(user) ?? { items: new Map(), links: [] };
    this.#records.set(user, record);
    return record;
  }
}
