/*
 * Carries traffic both ways between the wallet and a Moxel that reports by messages. Account
 * creation and signing requests go out through the client, while `handleKeyringMoxelMessage`
 * checks incoming events and lets them change the registry or settle a waiting request. Two maps
 * join the directions: creation options by correlation id, and pending requests by request id.
 * Both are filled before the call goes out, because the matching event can arrive while the call
 * is still running. `bindMoxelId` has to come before any operation that needs the client.
 */
import type { CreateAccountOptions, KeyringRequest } from '@nembra/keyring-controller';
import {
  AccountCreatedEventStruct,
  AccountDeletedEventStruct,
  AccountUpdatedEventStruct,
  assertStruct,
  KeyringEvent,
  RequestApprovedEventStruct,
  RequestRejectedEventStruct,
} from '@nembra/keyring-records';
import { MoxelEndowments, type MoxelJsonRpcRequest } from '@nembra/moxel-utils';
import { AnyAccountType, type Json, type KeyringAccount, rpcErrors } from '@nembra/primitives';
import * as v from 'valibot';
import { normalizeAccount, normalizeAccountAddress, transformAccount, withoutOrigin } from './accounts';
import { KeyringAccountRegistry } from './KeyringAccountRegistry';
import { KeyringInternalMoxelClient, toJson } from './KeyringClient';
import type { InternalOptions, MoxelKeyringCallbacks, MoxelKeyringMessenger } from './types';

/** The methods that such a Moxel may call in addition to its events. */
export const MoxelManageAccountsMethod = { GetSelectedAccounts: 'getSelectedAccounts' } as const;

export type MoxelRequest = Pick<KeyringRequest, 'origin' | 'originMetadata' | 'scope'> & {
  id?: string;
  account: KeyringAccount;
  method: string;
  params?: KeyringRequest['request']['params'];
  /** The caller needs the answer at once. */
  noPending: boolean;
};

/**
 * Settles the promise that `submitMoxelRequest` returns when the Moxel answers later.
 */
type PendingRequest = { resolve(result: Json): void; reject(error: Error): void };

/**
 * Checks only the outer shape. The event cases below then check the params with a struct of their
 * own.
 */
const MoxelMessageStruct = v.object({ method: v.string(), params: v.optional(v.any()) });

/**
 * The keyring for a Moxel without capabilities. Such a Moxel reports its accounts itself, by messages, and may answer a
 * request later.
 */
export class MoxelKeyringV1 {
  readonly #registry: KeyringAccountRegistry;
  readonly #messenger: MoxelKeyringMessenger;
  readonly #callbacks: MoxelKeyringCallbacks;
  readonly #isAnyAccountTypeAllowed: boolean;
  readonly #pendingRequests = new Map<string, PendingRequest>();
  /** Options for an account that the wallet has requested, kept until the Moxel reports it. */
  readonly #creationOptions = new Map<string, InternalOptions>();
  #binding: { moxelId: string; client: KeyringInternalMoxelClient } | undefined;
  #selectedAccounts: string[] = [];

  constructor({
    messenger,
    callbacks,
    registry = new KeyringAccountRegistry(callbacks),
    isAnyAccountTypeAllowed = false,
  }: {
    messenger: MoxelKeyringMessenger;
    callbacks: MoxelKeyringCallbacks;
    /** Shared with the keyring that uses this one. */
    registry?: KeyringAccountRegistry;
    isAnyAccountTypeAllowed?: boolean;
  }) {
    this.#registry = registry;
    this.#messenger = messenger;
    this.#callbacks = callbacks;
    this.#isAnyAccountTypeAllowed = isAnyAccountTypeAllowed;
  }

  bindMoxelId(moxelId: string): void {
    if (this.#binding && this.#binding.moxelId !== moxelId) {
      throw new Error(`MoxelKeyring bound to '${this.#binding.moxelId}' cannot be rebound to '${moxelId}'`);
    }
    // Binding again to the same id keeps the existing client.
    this.#binding ??= { moxelId, client: new KeyringInternalMoxelClient({ messenger: this.#messenger, moxelId }) };
  }

  /** Updates of balances, assets and transactions are handled elsewhere, and never arrive here. */
  async handleKeyringMoxelMessage(message: MoxelJsonRpcRequest): Promise<Json> {
    assertStruct(message, MoxelMessageStruct);
    const { method, params } = message;
    // The event structs see just these two fields, not the rest of the JSON-RPC message. The
    // unknown type lets each case narrow the event by its own assertion.
    const event: unknown = { method, params };
    switch (method) {
      case KeyringEvent.AccountCreated:
        assertStruct(event, AccountCreatedEventStruct);
        return this.#offerAccount(event.params);
      case KeyringEvent.AccountUpdated:
        assertStruct(event, AccountUpdatedEventStruct);
        return this.#updateAccount(transformAccount(event.params.account));
      case KeyringEvent.AccountDeleted:
        assertStruct(event, AccountDeletedEventStruct);
        return this.#askToRemove(event.params.id);
      case KeyringEvent.RequestApproved: {
        assertStruct(event, RequestApprovedEventStruct);
        // Taking the request also removes it, so a second approval or rejection with the same id
        // throws instead of being ignored.
        this.#takePendingRequest(event.params.id).resolve(event.params.result);
        return null;
      }
      case KeyringEvent.RequestRejected: {
        assertStruct(event, RequestRejectedEventStruct);
        this.#takePendingRequest(event.params.id).reject(new Error('Request rejected by user or moxel.'));
        return null;
      }
      case MoxelManageAccountsMethod.GetSelectedAccounts:
        return this.#selectedAccounts;
      default:
        throw rpcErrors.methodNotSupported(`Method not supported: ${method}`);
    }
  }

  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    // The wallet itself requests these accounts. A dialog would block all other keyrings until the user answers.
    const silently = { displayConfirmation: false, displayAccountNameSuggestion: false };
    // One call creates one account, whatever the options ask for, so the list has exactly one
    // entry.
    return [withoutOrigin(await this.createMoxelAccount(toJson(options) as Record<string, Json>, silently))];
  }

  async createMoxelAccount(options: Record<string, Json>, internalOptions?: InternalOptions): Promise<KeyringAccount> {
    // The key carries the correlation id below, so a caller's own value would be overwritten
    // there.
    if (Object.hasOwn(options, 'nembra')) throw new Error("The 'nembra' property is reserved for internal use");
    const { client } = this.#requireBinding();
    // With no internal options there is nothing to look up later, so no correlation id is sent.
    if (!internalOptions) return client.createAccount(options);
    const correlationId = crypto.randomUUID();
    // Stored before the call, since the Moxel may report the account before `createAccount`
    // returns, and `#offerAccount` looks the options up by this id.
    this.#creationOptions.set(correlationId, internalOptions);
    try {
      return await client.createAccount({ ...options, nembra: { correlationId } });
    } finally {
      // The entry lives as long as the call, even a failed one. An event that arrives afterwards
      // gets only the display options it brings itself.
      this.#creationOptions.delete(correlationId);
    }
  }

  async submitMoxelRequest({
    id = crypto.randomUUID(),
    account,
    method,
    params,
    noPending,
    ...from
  }: MoxelRequest): Promise<Json> {
    const { client } = this.#requireBinding();
    // The Moxel may approve the request before its own answer arrives.
    const later = new Promise<Json>((resolve, reject) => this.#pendingRequests.set(id, { resolve, reject }));
    // A rejection can arrive before anyone awaits `later`, and would then count as unhandled. The
    // caller still receives it, because `later` itself is returned.
    later.catch(() => undefined);
    let isWaiting = false;
    try {
      const request = { method, ...(params !== undefined && { params }) };
      const answer = await client.submitRequest({ ...from, id, account: account.id, request });
      // An immediate answer bypasses `later`, and the `finally` block drops its entry.
      if (!answer.pending) return answer.result;
      if (noPending) throw new Error(`The Moxel did not answer '${method}' at once`);
      if (answer.redirect) await this.#handleAsyncRedirect(answer.redirect);
      // Set last, so that a failed call, an unwanted delay or a refused redirect drops the entry.
      // From here on, an event or `destroy` settles the request. If the event came early, `later`
      // is already settled and the entry gone.
      isWaiting = true;
    } finally {
      if (!isWaiting) this.#pendingRequests.delete(id);
    }
    return later;
  }

  resolveAccountAddress(scope: string, request: Json) {
    return this.#requireBinding().client.resolveAccountAddress(scope, request);
  }

  async setSelectedAccounts(accountIds: string[]): Promise<void> {
    // Nothing is sent: the Moxel fetches the list with `getSelectedAccounts`. The array is kept by
    // reference, so later changes to it show up in that answer.
    this.#selectedAccounts = accountIds;
  }

  /** Rejects the requests that still wait for an answer. */
  destroy(): void {
    // The entries are cleared next, so an event for one of these requests then fails as not found.
    for (const { reject } of this.#pendingRequests.values()) reject(new Error('The keyring has been closed'));
    this.#pendingRequests.clear();
  }

  /**
   * Checks a reported account and hands the decision to `addAccount`. The account enters the
   * registry only once `decide(true)` is called, and `created` then tells whether it was stored.
   */
  async #offerAccount({
    account: told,
    accountNameSuggestion = '',
    nembra,
    displayConfirmation,
    displayAccountNameSuggestion,
  }: v.InferOutput<typeof AccountCreatedEventStruct>['params']): Promise<null> {
    const account = withoutOrigin(normalizeAccount(transformAccount(told)));
    const { address, id } = account;
    // A known id or address is acknowledged without asking the user again, and the held record
    // stays unchanged.
    if (this.#registry.get(id) || this.#registry.getAccountId(address)) return null;
    const { moxelId, client } = this.#requireBinding();
    this.#checkType(account, `Cannot create generic account '${id}'`);
    await this.#callbacks.assertAccountCanBeUsed(account);

    // The promise constructor replaces both placeholders synchronously, before `decide` can use
    // them.
    let resolve: (accountId: string) => void = () => undefined;
    let reject: (error: unknown) => void = () => undefined;
    const created = new Promise<string>((onCreated, onFailed) => {
      resolve = onCreated;
      reject = onFailed;
    });
    // Keeps a failure from counting as unhandled if the callback does not await `created`.
    created.catch(() => undefined);
    const add = async () => {
      // Another Moxel may have added the account while the user was asked. This one may have reported it twice.
      if (this.#registry.getAccountId(address) !== id) await this.#callbacks.assertAccountCanBeUsed(account);
      // The account must be in the registry before the save. If the save fails, it is taken out
      // again and the Moxel is asked to delete it too.
      this.#registry.set(account);
      try {
        await this.#callbacks.saveState();
      } catch (error) {
        this.#registry.delete(id);
        // A failed deletion is swallowed, so that `created` rejects with the error from the save.
        await client.deleteAccount(id).catch(() => undefined);
        throw error;
      }
    };
    const decide = (isAccepted: boolean) => {
      // `decide` returns at once, and the outcome shows only in `created`. After a refusal
      // `created` stays unsettled, so nothing should wait for it then.
      if (isAccepted) add().then(() => resolve(id), reject);
    };
    // Later spreads win. If the wallet stored `displayConfirmation: false` and the event says
    // true, the result is true; if the event leaves it out, false remains.
    const options = {
      ...(nembra && this.#creationOptions.get(nembra.correlationId)),
      ...(displayConfirmation !== undefined && { displayConfirmation }),
      ...(displayAccountNameSuggestion !== undefined && { displayAccountNameSuggestion }),
    };
    await this.#callbacks.addAccount({ address, moxelId, decide, created, accountNameSuggestion, options });
    return null;
  }

  async #updateAccount(account: KeyringAccount): Promise<null> {
    const held = this.#registry.get(account.id);
    if (!held) throw new Error(`Account '${account.id}' not found`);
    // Both records are checked, so an update can turn an account neither into a generic one nor
    // out of one.
    for (const { type } of [account, held]) {
      this.#checkType({ type }, `Cannot update generic account '${account.id}'`);
    }
    // On most chains, an address with other upper and lower case is a different one.
    if (normalizeAccountAddress(account) !== normalizeAccountAddress(held)) {
      throw new Error(`Cannot change address of account '${account.id}'`);
    }
    // The id is already registered, so this replaces the record without an `onRegister` call.
    this.#registry.set(withoutOrigin(normalizeAccount(account)));
    await this.#callbacks.saveState();
    return null;
  }

  async #askToRemove(id: string): Promise<null> {
    const account = this.#registry.get(id);
    if (!account) return null;
    const { moxelId } = this.#requireBinding();
    // Accepting saves the state as it is at that moment. This method does not delete the registry
    // entry itself.
    await this.#callbacks.removeAccount({
      address: normalizeAccountAddress(account),
      moxelId,
      decide: async (isAccepted) => (isAccepted ? this.#callbacks.saveState() : undefined),
    });
    return null;
  }

  #checkType({ type }: Pick<KeyringAccount, 'type'>, message: string): void {
    if (!this.#isAnyAccountTypeAllowed && type === AnyAccountType.Account) throw new Error(message);
  }

  async #handleAsyncRedirect({ message = '', url = '' }: { message?: string; url?: string }): Promise<void> {
    const cleanUrl = sanitizeUrl(url);
    // An empty URL skips the origin check, so a redirect that has only a message still reaches the
    // user.
    if (cleanUrl) this.#validateRedirectUrl(cleanUrl);
    await this.#callbacks.redirectUser({ moxelId: this.#requireBinding().moxelId, url: cleanUrl, message });
  }

  #validateRedirectUrl(url: string): void {
    const { moxelId } = this.#requireBinding();
    // An origin is scheme, host and port, so path and query play no part. The listed entry must
    // equal it exactly; one with a trailing slash does not match.
    const { origin } = new URL(url);
    const moxel = this.#messenger.call('MoxelController:getMoxel', moxelId);
    if (!moxel) throw new Error(`Moxel '${moxelId}' not found.`);
    const declared = moxel.manifest.initialPermissions[MoxelEndowments.Keyring] as
      | { allowedOrigins?: unknown }
      | undefined;
    // A missing or malformed list counts as empty, which refuses every URL.
    const allowed = Array.isArray(declared?.allowedOrigins) ? declared.allowedOrigins : [];
    if (allowed.includes(origin)) return;
    throw new Error(`Redirect URL domain '${origin}' is not an allowed origin by moxel '${moxelId}'`);
  }

  #takePendingRequest(id: string): PendingRequest {
    const pending = this.#pendingRequests.get(id);
    if (!pending) throw new Error(`Request '${id}' not found`);
    this.#pendingRequests.delete(id);
    return pending;
  }

  #requireBinding() {
    if (!this.#binding) throw new Error('The keyring is bound to no Moxel');
    return this.#binding;
  }
}

/** Only http and https URLs may be opened. Anything else becomes an empty string. */
function sanitizeUrl(url: string): string {
  const text = url.trim();
  return /^https?:\/\//i.test(text) && URL.canParse(text) ? text : '';
}
