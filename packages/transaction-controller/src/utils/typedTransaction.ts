import { type Hex, isSameHex } from '@nembra/primitives';
import {
  keccak256,
  recoverTransactionAddress,
  type Signature,
  serializeTransaction,
  type TransactionSerializable,
  type TransactionSerialized,
} from 'viem';
import type { TransactionControllerMessenger } from '../messenger';
import { TransactionEnvelopeType, type TransactionParams } from '../types';
import { isEIP1559Transaction } from './params';

/** Builds the unsigned transaction in the form that keyrings sign. */
export function toTypedTransaction(params: TransactionParams, chainId: Hex): TransactionSerializable {
  const { to, data, value, gas, gasLimit, nonce, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = params;
  const common = {
    chainId: Number(chainId),
    data: data ?? '0x',
    gas: BigInt(gas ?? gasLimit ?? '0x0'),
    nonce: Number(nonce ?? '0x0'),
    to: to ?? null,
    value: BigInt(value ?? '0x0'),
  };
  const fees = {
    maxFeePerGas: BigInt(maxFeePerGas ?? gasPrice ?? '0x0'),
    maxPriorityFeePerGas: BigInt(maxPriorityFeePerGas ?? gasPrice ?? '0x0'),
  };
  const envelopeType = getEnvelopeType(params);
  if (envelopeType === TransactionEnvelopeType.setCode) {
    const authorizationList = (params.authorizationList ?? []).map((authorization) => ({
      address: authorization.address,
      chainId: Number(authorization.chainId),
      nonce: Number(authorization.nonce),
      r: authorization.r ?? '0x0',
      s: authorization.s ?? '0x0',
      yParity: Number(authorization.yParity),
    }));
    return { ...common, ...fees, type: 'eip7702', authorizationList };
  }
  if (envelopeType === TransactionEnvelopeType.feeMarket) return { ...common, ...fees, type: 'eip1559' };
  return { ...common, type: 'legacy', gasPrice: BigInt(gasPrice ?? '0x0') };
}

/** The envelope type that fits the fields, even if the request names another one. */
export function getEnvelopeType(params: TransactionParams): TransactionEnvelopeType {
  if (params.authorizationList?.length) return TransactionEnvelopeType.setCode;
  return isEIP1559Transaction(params) ? TransactionEnvelopeType.feeMarket : TransactionEnvelopeType.legacy;
}

/**
 * Has the sender's keyring sign, and returns the serialized transaction. Only the signature is taken from the
 * keyring's answer, and it must be the sender's for exactly this transaction.
 */
export async function signTransactionParams({
  messenger,
  params,
  chainId,
}: {
  messenger: TransactionControllerMessenger;
  params: TransactionParams;
  chainId: Hex;
}): Promise<Hex> {
  const transaction = toTypedTransaction(params, chainId);
  const signed = await messenger.call('KeyringController:signTransaction', transaction, params.from);
  const rawTx = serializeTransaction(transaction, readSignature(signed));
  const signer = await recoverTransactionAddress({ serializedTransaction: rawTx as TransactionSerialized });
  if (!isSameHex(signer, params.from)) throw new Error('The signature does not belong to the sender');
  return rawTx;
}

function readSignature(signed: unknown): Signature {
  const { r, s, v, yParity } = signed as Partial<Record<'r' | 's' | 'v' | 'yParity', unknown>>;
  if (r === undefined || s === undefined) throw new Error('The keyring gave back no signature');
  const parity = yParity === undefined ? toParity(BigInt(v as bigint)) : Number(yParity);
  return { r: toSignaturePart(r), s: toSignaturePart(s), v: BigInt(27 + parity), yParity: parity };
}

function toSignaturePart(value: unknown): Hex {
  return `0x${BigInt(value as bigint | string)
    .toString(16)
    .padStart(64, '0')}`;
}

/** For an even point, v is 0, 27 or 35 + 2 * chain id; for an odd one it is one more. */
function toParity(v: bigint): number {
  if (v <= 1n) return Number(v);
  return v <= 28n ? Number(v - 27n) : Number((v - 35n) % 2n);
}

/** The hash is computed from the signed form, before any node has seen it. */
export function getTransactionHash(rawTx: Hex): Hex {
  return keccak256(rawTx);
}
