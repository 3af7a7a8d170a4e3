import { type Hex, isHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, multicall3Abi } from 'viem';
import { toBatches } from '../collections';
import { decodeWholeNumber } from './decode';
import type { NodeReader } from './NodeReader';

type Call = { to: Hex; data: Hex };

/** Of the native coin where no token is named. */
export type BalanceQuestion = { owner: Hex; token?: Hex };

type CallOptions = {
  /** On a chain without an aggregator, more calls than these are not made at all. */
  maxSingleCalls?: number;
};

const AGGREGATOR = '0xcA11bde05977b3631167028862bE2a173976CA11';
const BALANCE_OF = '0x70a08231';
const GET_ETH_BALANCE = '0x4d2301cc';
const CALLS_IN_ONE = 250;
const SINGLE_CALLS_AT_ONCE = 10;

/** The balances in smallest units, in the order of the questions; nothing for one that could not be read. */
export async function readBalances(
  node: NodeReader,
  questions: readonly BalanceQuestion[],
  options?: CallOptions,
): Promise<(bigint | undefined)[]> {
  const calls = questions.map<Call>(({ owner, token }) => ({
    to: token ?? AGGREGATOR,
    data: `${token ? BALANCE_OF : GET_ETH_BALANCE}${owner.slice(2).toLowerCase().padStart(64, '0')}`,
  }));
  const askAlone = async (call: Call, index: number) => {
    const { owner, token } = questions[index]!;
    if (token) return node.call(call);
    const balance = await node.getBalance(owner);
    return isHex(balance) ? `0x${balance.slice(2).padStart(64, '0')}` : undefined;
  };
  return (await askAll(node, calls, { ...options, askAlone })).map(decodeWholeNumber);
}

/** The answers in the order of the calls; nothing for one that failed. */
export function callAll(node: NodeReader, calls: readonly Call[]): Promise<unknown[]> {
  return askAll(node, calls, { askAlone: (call) => node.call(call) });
}

async function askAll(
  node: NodeReader,
  calls: readonly Call[],
  { askAlone, maxSingleCalls = calls.length }: CallOptions & { askAlone(call: Call, index: number): Promise<unknown> },
): Promise<unknown[]> {
  const answers: unknown[] = [];
  for (const batch of toBatches(calls, CALLS_IN_ONE)) {
    const together = await aggregate(node, batch).catch(() => undefined);
    if (together?.length === batch.length) {
      answers.push(...together);
      continue;
    }
    // The chain has no aggregator, or one contract has used up the gas of all.
    if (calls.length > maxSingleCalls) throw new Error('The chain does not answer many calls in one');
    for (const few of toBatches(batch, SINGLE_CALLS_AT_ONCE)) {
      const asked = few.map((call, index) => askAlone(call, answers.length + index).catch(() => undefined));
      answers.push(...(await Promise.all(asked)));
    }
  }
  return answers;
}

async function aggregate(node: NodeReader, calls: readonly Call[]): Promise<(Hex | undefined)[]> {
  const method = { abi: multicall3Abi, functionName: 'aggregate3' } as const;
  const args = [calls.map(({ to, data }) => ({ target: to, allowFailure: true, callData: data }))] as const;
  const data = (await node.call({ to: AGGREGATOR, data: encodeFunctionData({ ...method, args }) })) as Hex;
  return decodeFunctionResult({ ...method, data }).map(({ success, returnData }) => (success ? returnData : undefined));
}
