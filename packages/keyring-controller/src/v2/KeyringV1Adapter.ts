/*
 * Lets callers that know only an address use a keyring that works with account ids and requests.
 * For a signature, `#submit` finds the account, checks its methods, sends the request and unwraps
 * the answer. String signatures then pass through `#sign`, which accepts only hex, while a
 * transaction's signature is an object and is merged into the transaction. Accounts are not
 * cached, so a lookup sees the inner keyring's current list.
 */
import { EthMethod, type Hex, isHex, type Json, type KeyringAccount, ORIGIN_NEMBRA } from '@nembra/primitives';
import type { TransactionSerializable } from 'viem';
import { isAddress } from 'viem/utils';
import { KeyringControllerError } from '../errors';
import {
  EthKeyringMethod,
  type Keyring,
  type KeyringResponse,
  type KeyringV2,
  type SignedTransaction,
  type TypedMessageToSign,
  type TypedMessageVersion,
} from '../types';
import { type SignatureJson, toTransactionJson, withSignature } from './transactionJson';

type StorableKeyringV2 = KeyringV2 & { serialize(): Promise<Json>; deserialize(data: unknown): Promise<void> };

export class EthKeyringV1MethodNotSupportedError extends Error {
  override readonly name = 'EthKeyringV1MethodNotSupportedError';

  constructor(
    readonly method: string,
    readonly address: string,
  ) {
    super(`Account ${address} does not support method: ${method}`);
  }
}

export class EthKeyringV1AccountNotFoundError extends Error {
  override readonly name = 'EthKeyringV1AccountNotFoundError';

  constructor(readonly address: string) {
    super(`Account ${address} is not in this keyring`);
  }
}

/** Adapts an account-based keyring to the address-based interface, so that the controller can hold it. */
export class KeyringV1Adapter<Inner extends StorableKeyringV2 = StorableKeyringV2> implements Keyring {
  constructor(protected readonly inner: Inner) {}

  get type(): string {
    return this.inner.type;
  }

  unwrap(): Inner {
    return this.inner;
  }

  serialize(): Promise<Json> {
    return this.inner.serialize();
  }

  deserialize(data: unknown): Promise<void> {
    return this.inner.deserialize(data);
  }

  async getAccounts(): Promise<string[]> {
    return (await this.inner.getAccounts()).map(({ address }) => address);
  }
}

/** The adapter for keyrings of EVM accounts: finds the account of an address and has the keyring sign for it. */
export class EthKeyringV1Adapter<Inner extends StorableKeyringV2 = StorableKeyringV2> extends KeyringV1Adapter<Inner> {
  readonly #createRequestId: () => string;

  constructor(inner: Inner, { createRequestId }: { createRequestId: () => string }) {
    super(inner);
    this.#createRequestId = createRequestId;
  }

  /**
   * The inner keyring deletes by id, so the address is resolved first; an unknown one rejects
   * before anything is deleted.
   */
  async removeAccount(address: string): Promise<void> {
    await this.inner.deleteAccount((await this.#find(address)).account.id);
  }

  /**
   * The transaction goes out as JSON, but the signature is merged into a copy of the caller's own
   * object, so its bigint fields come back unchanged.
   */
  async signTransaction(address: string, transaction: TransactionSerializable): Promise<SignedTransaction> {
    const signature = await this.#submit({
      address,
      method: EthMethod.SignTransaction,
      scope: `eip155:${transaction.chainId}`,
      toParams: (signer) => [toTransactionJson(transaction, signer)],
    });
    return withSignature(transaction, signature as SignatureJson);
  }

  signMessage(address: string, data: string): Promise<string> {
    return this.#sign({ address, method: EthMethod.Sign, toParams: (signer) => [signer, data] });
  }

  /**
   * The parameters are in the reverse order of `signMessage`: data first, then the signer.
   * `answerSigningRequest` reads them by position.
   */
  signPersonalMessage(address: string, data: string): Promise<string> {
    return this.#sign({ address, method: EthMethod.PersonalSign, toParams: (signer) => [data, signer] });
  }

  signTypedData(
    address: string,
    data: TypedMessageToSign['data'],
    { version }: { version: TypedMessageVersion },
  ): Promise<string> {
    // V1 data is an array without a `domain`, so the chain id is undefined and the scope stays
    // empty. A domain with chain id 1 gives `eip155:1`.
    const chainId = (data as { domain?: { chainId?: unknown } }).domain?.chainId;
    return this.#sign({
      address,
      method: EthMethod[`SignTypedData${version}`],
      scope: chainId === undefined ? '' : `eip155:${chainId}`,
      toParams: (signer) => [signer, data as Json],
    });
  }

  signEip7702Authorization(
    address: string,
    authorization: [chainId: number, contractAddress: Hex, nonce: number],
  ): Promise<string> {
    return this.#sign({
      address,
      method: EthKeyringMethod.SignEip7702Authorization,
      scope: `eip155:${authorization[0]}`,
      toParams: (signer) => [signer, authorization],
    });
  }

  async #sign(request: SigningRequest): Promise<string> {
    const signature = await this.#submit(request);
    if (!isHex(signature)) throw new KeyringControllerError('The keyring gave no signature', 'invalid-request');
    return signature;
  }

  /**
   * `toParams` is a function because the signer's spelling is known only after the lookup. The
   * method check comes before the request, so the inner keyring is not asked for a method that its
   * account does not list.
   */
  async #submit({ address, method, scope = '', toParams }: SigningRequest): Promise<Json> {
    const { account, signer } = await this.#find(address);
    if (!account.methods.includes(method)) throw new EthKeyringV1MethodNotSupportedError(method, address);
    const answer = await this.inner.submitRequest({
      id: this.#createRequestId(),
      scope,
      account: account.id,
      origin: ORIGIN_NEMBRA,
      request: { method, params: toParams(signer) },
    });
    // A keyring may answer with the bare result or with an envelope that has a boolean `pending`.
    // Only the envelope is unwrapped, and one still pending is an error, since no later answer is
    // awaited here.
    if (!isKeyringResponse(answer)) return answer;
    if (answer.pending) throw new KeyringControllerError('The keyring has not answered yet', 'invalid-request');
    return answer.result;
  }

  async #find(address: string): Promise<{ account: KeyringAccount; signer: string }> {
    // Lower case makes the comparison ignore spelling and also avoids the checksum test of
    // `isAddress`, which applies to other spellings. Text that is no address gives an empty list
    // without asking the keyring, and ends in the same error as an unknown address.
    const signer = address.toLowerCase();
    const accounts = isAddress(signer) ? await this.inner.getAccounts() : [];
    const account = accounts.find((held) => held.address.toLowerCase() === signer);
    if (!account) throw new EthKeyringV1AccountNotFoundError(address);
    return { account, signer };
  }
}

type SigningRequest = { address: string; method: string; scope?: string; toParams: (signer: string) => Json[] };

function isKeyringResponse(answer: KeyringResponse | Json): answer is KeyringResponse {
  return typeof (answer as { pending?: unknown } | null)?.pending === 'boolean';
}
