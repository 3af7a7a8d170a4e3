/*
 * Turns each keyring operation into one request, sends it through the transport given to the
 * constructor, and checks the answers that carry data before a caller sees them. Accounts pass
 * through `transformAccount`, and other answers are tested against a struct, so a malformed one
 * rejects the call. Deletion and selection ignore the answer and only wait for it. The subclass
 * supplies a transport that routes requests through the messenger to one Moxel, with the wallet as
 * their origin.
 */
import type { CreateAccountOptions, KeyringRequest, KeyringResponse } from '@nembra/keyring-controller';
import {
  assertStruct,
  BalanceStruct,
  CaipAssetTypeStruct,
  KeyringResponseStruct,
  KeyringRpcMethod,
  type KeyringTransaction,
  KeyringTransactionPageStruct,
  parseStruct,
  ResolvedAccountAddressStruct,
} from '@nembra/keyring-records';
import { HandlerType, type MoxelRpcRequest } from '@nembra/moxel-utils';
import {
  type CaipAccountId,
  type CaipAssetType,
  type Json,
  type KeyringAccount,
  ORIGIN_NEMBRA,
} from '@nembra/primitives';
import * as v from 'valibot';
import { transformAccount } from './accounts';

/** Sends a request to a Moxel's keyring handler, and returns its answer. */
export type KeyringTransport = (request: { method: string; params?: Json }) => Promise<unknown>;

/**
 * An asset missing from the answer reads as undefined, so each entry needs a check before use.
 */
export type AccountBalances = { [assetId: CaipAssetType]: { amount: string; unit: string } | undefined };

/**
 * Covers only the array itself. The entries stay unknown until `transformAccount` handles them one
 * by one.
 */
const AccountListStruct = v.array(v.unknown());
const AssetListStruct = v.array(CaipAssetTypeStruct);
const BalancesStruct = v.record(CaipAssetTypeStruct, BalanceStruct);

/** Calls the Moxel that keeps the accounts, and checks its answers. */
export class KeyringClient {
  readonly #send: KeyringTransport;

  constructor(transport: KeyringTransport) {
    this.#send = transport;
  }

  async createAccount(options: Record<string, Json>): Promise<KeyringAccount> {
    return transformAccount(await this.#send({ method: KeyringRpcMethod.CreateAccount, params: { options } }));
  }

  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    const answer = await this.#send({ method: KeyringRpcMethod.CreateAccounts, params: { options } });
    assertStruct(answer, AccountListStruct);
    return answer.map(transformAccount);
  }

  async listAccounts(): Promise<KeyringAccount[]> {
    const answer = await this.#send({ method: KeyringRpcMethod.ListAccounts });
    assertStruct(answer, AccountListStruct);
    return answer.map(transformAccount);
  }

  async deleteAccount(id: string): Promise<void> {
    await this.#send({ method: KeyringRpcMethod.DeleteAccount, params: { id } });
  }

  async submitRequest(request: KeyringRequest): Promise<KeyringResponse> {
    // `toJson` drops optional fields that are present but undefined, such as `originMetadata`,
    // before the request is sent.
    const answer = await this.#send({ method: KeyringRpcMethod.SubmitRequest, params: toJson(request) });
    assertStruct(answer, KeyringResponseStruct);
    return answer as KeyringResponse;
  }

  async getAccountBalances(id: string, assets?: CaipAssetType[]): Promise<AccountBalances> {
    // Without a list, the `assets` key is left out altogether. An empty list is truthy, so it is
    // still sent as `[]`.
    const params = { id, ...(assets && { assets }) };
    const answer = await this.#send({ method: KeyringRpcMethod.GetAccountBalances, params });
    assertStruct(answer, BalancesStruct);
    return answer;
  }

  async listAccountAssets(id: string): Promise<CaipAssetType[]> {
    const answer = await this.#send({ method: KeyringRpcMethod.ListAccountAssets, params: { id } });
    assertStruct(answer, AssetListStruct);
    return answer;
  }

  /** Newest first. `next` requests the following page. */
  async listAccountTransactions(
    id: string,
    pagination: { limit: number; next?: string | null },
  ): Promise<{ data: KeyringTransaction[]; next: string | null }> {
    const answer = await this.#send({ method: KeyringRpcMethod.ListAccountTransactions, params: { id, pagination } });
    // Returns the result of parsing, where the other methods return the answer they have just
    // asserted.
    return parseStruct(answer, KeyringTransactionPageStruct);
  }

  async resolveAccountAddress(scope: string, request: Json): Promise<{ address: CaipAccountId } | null> {
    const answer = await this.#send({ method: KeyringRpcMethod.ResolveAccountAddress, params: { scope, request } });
    // Null is a valid answer here and reaches the caller as it is.
    assertStruct(answer, v.nullable(ResolvedAccountAddressStruct));
    return answer;
  }

  async setSelectedAccounts(accounts: string[]): Promise<void> {
    await this.#send({ method: KeyringRpcMethod.SetSelectedAccounts, params: { accounts } });
  }
}

type MoxelCaller = { call(type: 'MoxelController:handleRequest', request: MoxelRpcRequest): Promise<unknown> };

/** The client of one Moxel for the wallet itself. */
export class KeyringInternalMoxelClient extends KeyringClient {
  constructor({ messenger, moxelId }: { messenger: MoxelCaller; moxelId: string }) {
    // The closure uses only the constructor's arguments, because `this` is not available until
    // `super` has returned.
    super((request) =>
      messenger.call('MoxelController:handleRequest', {
        moxelId,
        origin: ORIGIN_NEMBRA,
        handler: HandlerType.OnKeyringRequest,
        request,
      }),
    );
  }
}

/** A copy without undefined fields, which JSON does not allow. */
export function toJson(value: unknown): Json {
  // `{ a: 1, b: undefined }` becomes `{ a: 1 }`, but an undefined array item becomes null to keep
  // its position. A value that is itself undefined has no JSON text, so parsing throws.
  return JSON.parse(JSON.stringify(value)) as Json;
}
