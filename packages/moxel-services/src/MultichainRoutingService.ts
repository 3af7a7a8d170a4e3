/*
 * Routes a dapp's request on a given chain either to the keyring of a signing account or to a
 * Moxel that serves the chain's protocol. Accounts come first: if any account on the chain lists
 * the method, the request is never passed to a protocol Moxel. The lookups of accounts and
 * protocol Moxels also answer which scopes, accounts and methods are supported, so these answers
 * follow the same rules as the routing. Nothing is cached, and the controllers are asked again
 * each time.
 */
import { getProtocolCaveatScopes } from '@nembra/moxel-rpc-methods';
import {
  HandlerType,
  MoxelEndowments,
  type MultichainRoutingServiceMethods,
  type RoutedRequest,
} from '@nembra/moxel-utils';
import {
  type CaipChainId,
  type InternalAccount,
  isCaipAccountId,
  isObject,
  type Json,
  parseCaipAccountId,
  providerErrors,
  rpcErrors,
} from '@nembra/primitives';
import { getMoxelsWithPermission } from './getMoxelsWithPermission';
import type { MultichainRoutingServiceMessenger } from './types';

export type KeyringCall = {
  /** The wallet's id for the request. */
  key?: string;
  origin: string;
  originMetadata?: RoutedRequest['originMetadata'];
  scope: CaipChainId;
  /**
   * Holds the account's id, not its address.
   */
  account: string;
  method: string;
  params?: Json;
};
/** Calls the operation with the keyring that has the request's account. */
export type WithMoxelKeyring = (
  operation: (lent: { keyring: { submitRequest(call: KeyringCall): Promise<unknown> } }) => Promise<unknown>,
) => Promise<unknown>;

/**
 * Passes dapp requests for non-EVM chains to the right Moxel. Requests that need a signature go to the Moxel of the
 * signing account.
 */
export class MultichainRoutingService implements MultichainRoutingServiceMethods {
  readonly name = 'MultichainRoutingService';
  readonly #messenger: MultichainRoutingServiceMessenger;
  readonly #withMoxelKeyring: WithMoxelKeyring;

  constructor({
    messenger,
    withMoxelKeyring,
  }: {
    messenger: MultichainRoutingServiceMessenger;
    withMoxelKeyring: WithMoxelKeyring;
  }) {
    this.#messenger = messenger;
    this.#withMoxelKeyring = withMoxelKeyring;
    messenger.registerMethodActionHandlers(this, [
      'handleRequest',
      'isSupportedScope',
      'getSupportedAccounts',
      'getSupportedMethods',
    ]);
  }

  async handleRequest(routed: RoutedRequest): Promise<unknown> {
    const { key, claim, connectedAddresses, origin, originMetadata, scope, request } = routed;
    const { method, params } = request;
    const signers = this.#getAccounts(scope).filter(({ methods }) => methods.includes(method));
    if (signers.length > 0) {
      const account = chooseAccount(signers, connectedAddresses, params);
      // The method needs a signer, but the dapp is not connected to a suitable account or named
      // another one. Stopping here keeps the request from going on to a protocol Moxel.
      if (!account) throw providerErrors.unauthorized();
      // Tells the caller which Moxel takes the request before it is sent. The assertion holds
      // because #getAccounts drops accounts without Moxel metadata.
      claim?.(account.metadata.moxel!.id);
      const answer = await this.#withMoxelKeyring(({ keyring }) =>
        keyring.submitRequest({ key, origin, originMetadata, scope, account: account.id, method, params }),
      );
      return readAnswer(answer);
    }
    // If several Moxels offer the method on this chain, the first in the list gets the request.
    const moxelId = this.#getProtocolMoxels(scope).find(({ methods }) => methods.includes(method))?.moxelId;
    if (!moxelId) throw rpcErrors.methodNotFound();
    claim?.(moxelId);
    const handler = HandlerType.OnProtocolRequest;
    // The outer method names the handler, and the dapp's own request travels inside `params` with
    // its scope. Missing parameters are sent as an empty array.
    return this.#messenger.call('MoxelController:handleRequest', {
      moxelId,
      origin,
      handler,
      request: { method: handler, params: { scope, request: { ...request, params: params ?? [] } as Json } },
    });
  }

  isSupportedScope(scope: CaipChainId): boolean {
    return this.#getProtocolMoxels(scope).length > 0 || this.#getAccounts(scope).length > 0;
  }

  getSupportedAccounts(scope: CaipChainId): string[] {
    return this.#getAccounts(scope).map(({ address }) => address);
  }

  /**
   * Joins the methods of accounts and protocol Moxels without duplicates: lists with a, b and b, c
   * give a, b, c.
   */
  getSupportedMethods(scope: CaipChainId): string[] {
    const lists = [...this.#getAccounts(scope), ...this.#getProtocolMoxels(scope)].map(({ methods }) => methods);
    return [...new Set(lists.flat())];
  }

  /** The accounts on the chain whose Moxel can run. */
  #getAccounts(scope: CaipChainId): InternalAccount[] {
    const accounts = this.#messenger
      .call('AccountsController:listMultichainAccounts', scope)
      .filter(({ metadata, scopes }) => metadata.moxel && scopes.includes(scope));
    // With no accounts left, the Moxel controller need not be asked.
    if (accounts.length === 0) return accounts;
    const runnable = new Set(this.#messenger.call('MoxelController:getRunnableMoxels').map(({ id }) => id));
    return accounts.filter(({ metadata }) => runnable.has(metadata.moxel!.id));
  }

  #getProtocolMoxels(scope: CaipChainId): { moxelId: string; methods: string[] }[] {
    return getMoxelsWithPermission(this.#messenger, MoxelEndowments.Protocol).flatMap(({ moxel, permission }) => {
      const scopes = getProtocolCaveatScopes(permission);
      // Only a scope that the permission itself lists counts, which also makes the assertion on
      // `scopes[scope]` hold.
      return scopes && Object.hasOwn(scopes, scope) ? [{ moxelId: moxel.id, methods: scopes[scope]!.methods }] : [];
    });
  }
}

/** The connected account that the request names, or else the first one that the dapp is connected to. */
function chooseAccount(
  signers: InternalAccount[],
  connectedAddresses: readonly string[],
  params: Json | undefined,
): InternalAccount | undefined {
  // Follows the order of the connected addresses, not of the signers, so the dapp's first usable
  // connection becomes the default. A full account id such as solana:abc:XYZ is reduced to XYZ
  // before the exact comparison, and addresses without a signer drop out.
  const connected = connectedAddresses
    .map((address) => (isCaipAccountId(address) ? parseCaipAccountId(address).address : address))
    .flatMap((address) => signers.find((signer) => signer.address === address) ?? []);
  const named = readNamedAddress(params);
  if (named === undefined) return connected[0];
  // A named account that is not connected gives undefined instead of falling back to another, so
  // the request is not signed by an account that the dapp did not ask for.
  return connected.find(({ address }) => address === named);
}

/** The parameter's name depends on the chain. */
function readNamedAddress(params: Json | undefined): string | undefined {
  if (!isObject(params)) return undefined;
  const { account, address, from, pubkey } = params as Record<string, unknown>;
  // An `account` object is read for its address alone, even if that is missing. Otherwise the
  // first value that is not null or undefined counts: with `address` A and `from` B, the result is
  // A.
  const named = isObject(account) ? account.address : (account ?? address ?? from ?? pubkey);
  return typeof named === 'string' ? named : undefined;
}

/**
 * Unwraps answers that have a boolean `pending`: `pending` false with `result` 5 gives 5, and
 * `pending` true throws because there is no result to return. Other answers pass through
 * unchanged.
 */
function readAnswer(answer: unknown): unknown {
  if (!isObject(answer) || typeof answer.pending !== 'boolean') return answer;
  if (answer.pending) throw rpcErrors.resourceUnavailable('The Moxel answers this request elsewhere.');
  return answer.result;
}
