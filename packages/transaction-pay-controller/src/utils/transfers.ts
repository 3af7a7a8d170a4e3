/*
 * Finds out how much of a token one transaction brought to a wallet. Coins leave no Transfer log,
 * so readCoins adds up a call trace and falls back to the transaction's own value, while
 * readTokens adds up the logs of the receipt. Node answers are untyped, so both check their shape
 * before use. Amounts that go out again are not subtracted.
 */
import { type Hex, isHex, isObject, isSameHex, QuantitySchema, readAmount } from '@nembra/primitives';
import * as v from 'valibot';
import type { TransactionPayControllerMessenger } from '../types';
import { rpcRequest } from './rpc';
import { isNativeToken } from './tokens';

export const TRANSFER_EVENT_TOPIC = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

type Question = {
  messenger: TransactionPayControllerMessenger;
  txHash: Hex;
  chainId: Hex;
  tokenAddress: Hex;
  walletAddress: Hex;
};
/**
 * Without amountRaw, no incoming amount was found. Only the token path gives a block number.
 */
type Transferred = { amountRaw?: string; blockNumber?: Hex };

/** What a transaction brought to a wallet, as the chain has it. */
export function getTransferredAmountFromTxHash(question: Question): Promise<Transferred> {
  return isNativeToken(question.chainId, question.tokenAddress) ? readCoins(question) : readTokens(question);
}

async function readCoins({ chainId, messenger, txHash, walletAddress }: Question): Promise<Transferred> {
  const ask = (method: string, params: unknown[]) => rpcRequest({ messenger, chainId, method, params });
  // Many nodes give no traces.
  const trace = await ask('debug_traceTransaction', [txHash, { tracer: 'callTracer' }]).catch(() => undefined);
  const traced = sumReceivedCoins(trace, walletAddress);
  if (traced > 0n) return { amountRaw: traced.toString() };
  // A call that failed has brought nothing.
  if (isObject(trace) && trace.error) return {};
  // Reached if there is no trace or if it shows nothing for the wallet. The transaction itself
  // shows only coins sent directly, not those that a contract passes on.
  const transaction = await ask('eth_getTransactionByHash', [txHash]);
  const { to, value } = isObject(transaction) ? transaction : {};
  const direct = isHex(to) && isSameHex(to, walletAddress) ? (readAmount(value) ?? 0n) : 0n;
  return direct > 0n ? { amountRaw: direct.toString() } : {};
}

/** Leaves out what was undone. The calls lie in each other to any depth, so they are walked without recursion. */
function sumReceivedCoins(trace: unknown, wallet: Hex): bigint {
  let sum = 0n;
  const open = [trace];
  while (open.length > 0) {
    const call = open.pop();
    // Skipping a failed call also skips the calls inside it, as their transfers were undone with
    // it.
    if (!isObject(call) || call.error) continue;
    // A delegate call carries its caller's value but moves no coins.
    if (isHex(call.to) && isSameHex(call.to, wallet) && call.type !== 'DELEGATECALL')
      sum += readAmount(call.value) ?? 0n;
    if (Array.isArray(call.calls)) open.push(...call.calls);
  }
  return sum;
}

const ReceiptSchema = v.object({
  blockNumber: v.optional(QuantitySchema),
  logs: v.array(v.object({ address: v.string(), topics: v.array(v.string()), data: v.string() })),
});

async function readTokens({ chainId, messenger, tokenAddress, txHash, walletAddress }: Question): Promise<Transferred> {
  const answer = await rpcRequest({ messenger, chainId, method: 'eth_getTransactionReceipt', params: [txHash] });
  const { output: receipt, success } = v.safeParse(ReceiptSchema, answer);
  // A transaction that is not mined yet has a null receipt, which ends here as an empty result.
  if (!success) return {};
  // An indexed address fills 32 bytes in a topic: 24 zeros, then its 40 hex digits.
  const recipient = walletAddress.slice(2).toLowerCase().padStart(64, '0');
  // One transaction may pay the wallet in several transfers, so all matching logs count.
  const sum = receipt.logs
    .filter(
      ({ address, topics }) =>
        isSameHex(address as Hex, tokenAddress) &&
        topics[0] === TRANSFER_EVENT_TOPIC &&
        topics[2]?.toLowerCase() === `0x${recipient}`,
    )
    .reduce((total, { data }) => total + (readAmount(data) ?? 0n), 0n);
  return { amountRaw: sum > 0n ? sum.toString() : undefined, blockNumber: receipt.blockNumber };
}
