import { type Hex, isSameHex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { TransactionReceipt } from '../types';
import { HexSchema, type NetworkRequest, rpcRequest } from '../utils/network';

const optionalQuantity = v.optional(v.nullable(QuantitySchema));

const ReceiptSchema = v.object({
  transactionHash: HexSchema,
  blockHash: v.nullish(HexSchema),
  blockNumber: v.nullish(QuantitySchema),
  status: optionalQuantity,
  gasUsed: optionalQuantity,
  effectiveGasPrice: optionalQuantity,
  transactionIndex: optionalQuantity,
  l1Fee: optionalQuantity,
  logs: v.optional(
    v.array(
      v.object({
        address: HexSchema,
        topics: v.array(HexSchema),
        data: HexSchema,
        logIndex: v.optional(QuantitySchema),
      }),
    ),
  ),
});

/** The receipt of a mined transaction; undefined while it is pending. */
export async function getReceipt({
  hash,
  ...network
}: NetworkRequest & { hash: Hex }): Promise<TransactionReceipt | undefined> {
  const receipt = await rpcRequest({
    ...network,
    method: 'eth_getTransactionReceipt',
    params: [hash],
    schema: v.nullish(ReceiptSchema),
  });
  if (!receipt?.blockNumber) return undefined;
  const given = Object.entries(receipt).filter(([, value]) => value !== undefined && value !== null);
  return Object.fromEntries(given) as TransactionReceipt;
}

/** The receipt of the form that was mined, when several forms of a transaction were published. */
export async function findReceipt({
  hashes,
  ...network
}: NetworkRequest & { hashes: (Hex | undefined)[] }): Promise<TransactionReceipt | undefined> {
  for (const hash of new Set(hashes)) {
    const receipt = hash && (await getReceipt({ ...network, hash }));
    if (receipt) return receipt;
  }
  return undefined;
}

export function hasReverted({ status }: TransactionReceipt): boolean {
  return status !== undefined && Number(status) === 0;
}

export async function getBaseFee({ blockHash, ...network }: NetworkRequest & { blockHash: Hex }) {
  const block = await rpcRequest({
    ...network,
    method: 'eth_getBlockByHash',
    params: [blockHash, false],
    schema: v.nullish(v.object({ baseFeePerGas: optionalQuantity })),
  });
  return block?.baseFeePerGas ?? undefined;
}

/** Whether the chain has replaced the block that a receipt is from. */
export async function isBlockUndone({
  receipt: { blockHash, blockNumber },
  ...network
}: NetworkRequest & { receipt: TransactionReceipt }): Promise<boolean> {
  if (!blockHash || !blockNumber) return false;
  const block = await rpcRequest({
    ...network,
    method: 'eth_getBlockByNumber',
    params: [blockNumber, false],
    schema: v.nullish(v.object({ hash: HexSchema })),
  });
  // A lagging node does not have the block yet.
  return Boolean(block) && !isSameHex(block?.hash, blockHash);
}

type NonceRequest = NetworkRequest & { address: Hex };

/** The number of the account's mined transactions, which is the lowest free nonce. */
export const getConfirmedNonce = (request: NonceRequest) => getNonceAt({ ...request, block: 'latest' });

/** The lowest free nonce after the pending transactions that the node has without a gap, from any device. */
export const getPendingNonce = (request: NonceRequest) => getNonceAt({ ...request, block: 'pending' });

async function getNonceAt({
  address,
  block,
  ...network
}: NonceRequest & { block: 'latest' | 'pending' }): Promise<number> {
  const count = await rpcRequest({
    ...network,
    method: 'eth_getTransactionCount',
    params: [address, block],
    schema: QuantitySchema,
  });
  return Number(count);
}
