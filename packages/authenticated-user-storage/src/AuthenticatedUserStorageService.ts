/*
 * Reads and writes user data over HTTP: preferences and watchlist as whole documents, delegations
 * as single entries of a list. What is read is checked against a schema before it is returned.
 * Writes of the two documents take turns on one mutex, and a partial change holds it from its read
 * to its write. Each request first gets a bearer token from the authentication controller.
 */
import { BaseDataService, type FetchFunction, HttpError, Mutex, type RequestOptions } from '@nembra/controller-host';
import { parse } from 'valibot';
import { AssetsWatchlistSchema, DelegationsSchema, NotificationPreferencesSchema } from './schemas';
import {
  type AssetsWatchlist,
  type AuthenticatedUserStorageServiceMessenger,
  type AuthenticatedUserStorageServiceMethods,
  type DocumentChange,
  type NotificationPreferences,
  type StoredDelegation,
  serviceName,
} from './types';

const PREFERENCES = '/preferences/notifications';
const WATCHLIST = '/watchlist/assets';
const DELEGATIONS = '/delegations';

/** Stores the user's documents at the product's back end, which uses them for its features. */
export class AuthenticatedUserStorageService
  extends BaseDataService<typeof serviceName, AuthenticatedUserStorageServiceMessenger>
  implements AuthenticatedUserStorageServiceMethods
{
  /** A write replaces the whole document, so two parallel writers would undo each other's changes. */
  readonly #turns = new Mutex();

  constructor({
    messenger,
    url,
    fetchFunction,
  }: {
    messenger: AuthenticatedUserStorageServiceMessenger;
    url: string;
    fetchFunction?: FetchFunction;
  }) {
    // The url must come without /api/v1, which is added here.
    super({ name: serviceName, messenger, baseUrl: `${url}/api/v1`, fetchFunction });
    // A new method needs an entry here and in AuthenticatedUserStorageServiceMethods, from which
    // the action types are derived, to be callable through the messenger.
    messenger.registerMethodActionHandlers(this, [
      'listDelegations',
      'createDelegation',
      'revokeDelegation',
      'getNotificationPreferences',
      'putNotificationPreferences',
      'getAssetsWatchlist',
      'setAssetsWatchlist',
      'changeNotificationPreferences',
      'changeAssetsWatchlist',
    ]);
  }

  /**
   * Uses the plain read, so a 404 is thrown here and not turned into null as for the documents.
   */
  async listDelegations(): Promise<StoredDelegation[]> {
    return parse(DelegationsSchema, await this.#read(DELEGATIONS));
  }

  /**
   * Delegations are added and removed one by one, so these writes take no turn on the mutex.
   */
  createDelegation(delegation: StoredDelegation, clientType?: string): Promise<void> {
    return this.#write('POST', DELEGATIONS, delegation, clientType);
  }

  /**
   * Only the signature is sent; it identifies the delegation to remove.
   */
  revokeDelegation({ signedDelegation }: StoredDelegation, clientType?: string): Promise<void> {
    return this.#write('DELETE', DELEGATIONS, { signature: signedDelegation.signature }, clientType);
  }

  /** Null only when the user has no document yet; throws when the back end does not answer. */
  async getNotificationPreferences(): Promise<NotificationPreferences | null> {
    const document = await this.#readDocument(PREFERENCES);
    return document === null ? null : parse(NotificationPreferencesSchema, document);
  }

  /**
   * Takes a turn as well: a write between the read and the write of a change would be overwritten
   * by a document built from the older one.
   */
  putNotificationPreferences(preferences: NotificationPreferences, clientType?: string): Promise<void> {
    return this.#turns.run(() => this.#write('PUT', PREFERENCES, preferences, clientType));
  }

  async getAssetsWatchlist(): Promise<AssetsWatchlist | null> {
    const document = await this.#readDocument(WATCHLIST);
    return document === null ? null : parse(AssetsWatchlistSchema, document);
  }

  setAssetsWatchlist(watchlist: AssetsWatchlist, clientType?: string): Promise<void> {
    return this.#turns.run(() => this.#write('PUT', WATCHLIST, watchlist, clientType));
  }

  /** Reads, changes and writes the document while no other writer does. Use it for every partial change. */
  changeNotificationPreferences(change: DocumentChange<NotificationPreferences>, clientType?: string): Promise<void> {
    return this.#change(PREFERENCES, () => this.getNotificationPreferences(), change, clientType);
  }

  /**
   * Shares the mutex with the preferences, so a slow change of one document also delays writes of
   * the other.
   */
  changeAssetsWatchlist(change: DocumentChange<AssetsWatchlist>, clientType?: string): Promise<void> {
    return this.#change(WATCHLIST, () => this.getAssetsWatchlist(), change, clientType);
  }

  /**
   * The callback runs while the mutex is held. It must not wait for a put, set or change method of
   * this service, since that call would itself wait for this turn to end.
   */
  #change<Document>(
    path: string,
    read: () => Promise<Document | null>,
    change: DocumentChange<Document>,
    clientType: string | undefined,
  ): Promise<void> {
    return this.#turns.run(async () => {
      // If the read or the callback fails, the error reaches the caller and nothing is written.
      const document = await change(await read());
      if (document !== undefined) await this.#write('PUT', path, document, clientType);
    });
  }

  async #readDocument(path: string): Promise<unknown> {
    try {
      return await this.#read(path);
    } catch (error) {
      // Only a 404 means that there is no document. If a 500 also became null, a change would
      // start from nothing and replace the stored data.
      if (error instanceof HttpError && error.httpStatus === 404) return null;
      throw error;
    }
  }

  #read(path: string): Promise<unknown> {
    // The token is fetched inside the policy, so an attempt that the policy repeats asks for it
    // again.
    return this.policy.execute(async () => this.getJson(path, await this.#getOptions()));
  }

  async #write(method: string, path: string, body: unknown, clientType?: string): Promise<void> {
    // Writes do not pass through the policy that wraps the reads.
    await this.send(path, { ...(await this.#getOptions(clientType)), method, body: JSON.stringify(body) });
  }

  async #getOptions(clientType?: string): Promise<RequestOptions> {
    const token = await this.messenger.call('AuthenticationController:getBearerToken');
    return {
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${token}`,
        ...(clientType && { 'X-Client-Type': clientType }),
      },
    };
  }
}
