/*
 * Carries transactions and signatures through JSON, which cannot hold bigints, by writing numbers
 * as hex. `toTransactionJson` and `withSignature` work on the requesting side,
 * `fromTransactionJson` and `toSignatureJson` on the signing side.
 */
import type { Hex, Json } from '@nembra/primitives';
import type { RpcTransaction, TransactionSerializable } from 'viem';
import { formatTransaction, formatTransactionRequest } from 'viem/utils';
import type { SignedTransaction } from '../types';

export type SignatureJson = { r: Hex; s: Hex; v: Hex };

/** Converts a transaction into the JSON of a keyring request. */
export function toTransactionJson(transaction: TransactionSerializable, from: string): Json {
  // The chain id is taken out and written as hex separately: 137 becomes `0x89`, and a missing one
  // becomes `0x0`.
  const { chainId = 0, ...request } = transaction;
  const record = formatTransactionRequest({ ...request, from: from as Hex } as never);
  return { ...(record as { [field: string]: Json }), chainId: `0x${chainId.toString(16)}` };
}

export function fromTransactionJson(record: Json): TransactionSerializable {
  const { to, value, nonce, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas, ...rest } = formatTransaction(
    record as unknown as RpcTransaction,
  );
  const { type, accessList, authorizationList } = rest;
  const { chainId, data } = record as { chainId: Hex; data?: Hex };
  // Only one kind of fee is passed on. The test is against undefined, so a gas price of 0n still
  // counts as a gas price.
  const fees = gasPrice === undefined ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice };
  return {
    type,
    chainId: Number(chainId),
    to,
    data,
    value,
    nonce,
    gas,
    ...fees,
    accessList,
    authorizationList,
  } as unknown as TransactionSerializable;
}

export function toSignatureJson({ r, s, v }: SignedTransaction): Json {
  return { r, s, v: `0x${v.toString(16)}` };
}

/**
 * Whatever the form of `v`, the result has 27n or 28n and the matching parity. For chain 137,
 * `0x135` is 309, and 310 % 2 gives parity 0 and 27n; a `v` of 310 gives parity 1 and 28n.
 */
export function withSignature(transaction: TransactionSerializable, signature: SignatureJson): SignedTransaction {
  const v = BigInt(signature.v);
  // `v` may be 27 or 28, 0 or 1, or include the chain id. In the first and last form, an odd `v` means parity 0.
  const yParity = v < 2n ? Number(v) : Number((v + 1n) % 2n);
  return { ...transaction, r: signature.r, s: signature.s, v: BigInt(27 + yParity), yParity } as SignedTransaction;
}
