import { encodeAddress, encodeBalanceOf } from '@nembra/network-controller';
import { type Hex, isHex, toBatches } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, multicall3Abi } from 'viem';
import { decodeWholeNumber } from './decode';
import type { NodeReader } from './NodeReader';
import { toStaticCall } from './toStaticCall';

type Call = { to: Hex; data: Hex };

/** Asks for the native coin's balance when no token is named. */
export type BalanceQuestion = { owner: Hex; token?: Hex };

const AGGREGATOR = '0xcA11bde05977b3631167028862bE2a173976CA11';
const GET_ETH_BALANCE = '0x4d2301cc';
/** The results, which can include names, must fit into the limit of one static call. */
const STATIC_CALLS_IN_ONE = 90;
const SIFTED_IN_ONE = 250;
const SINGLE_CALLS_AT_ONCE = 10;

/** The balances in smallest units, in the order of the questions; undefined for one that could not be read. */
export async function readBalances(
  node: NodeReader,
  questions: readonly BalanceQuestion[],
): Promise<(bigint | undefined)[]> {
  const askAlone = async (call: Call, index: number) => {
    const { owner, token } = questions[index]!;
    if (token) return node.call(call);
    const balance = await node.getBalance(owner);
    return isHex(balance) ? `0x${balance.slice(2).padStart(64, '0')}` : undefined;
  };
  return (await askAll(node, questions.map(toCall), askAlone)).map(decodeWholeNumber);
}

/**
 * Returns whether each of many balances is above zero, and so worth reading. All tokens run in one call, where one
 * can falsify the results of the others, so the amounts are not used. Throws on a chain without the aggregator
 * contract.
 */
export async function siftBalances(node: NodeReader, questions: readonly BalanceQuestion[]): Promise<boolean[]> {
  const answers: (Hex | undefined)[] = [];
  for (const batch of toBatches(questions.map(toCall), SIFTED_IN_ONE)) {
    answers.push(...(await aggregate(batch, (call) => node.call(call))));
  }
  return answers.map((answer) => Boolean(decodeWholeNumber(answer)));
}

/** The results in the order of the calls; undefined for one that failed. */
export function callAll(node: NodeReader, calls: readonly Call[]): Promise<unknown[]> {
  return askAll(node, calls, (call) => node.call(call));
}

function toCall({ owner, token }: BalanceQuestion): Call {
  return {
    to: token ?? AGGREGATOR,
    data: token ? encodeBalanceOf(owner) : `${GET_ETH_BALANCE}${encodeAddress(owner)}`,
  };
}

/**
 * Uses static calls: a balance query runs the token's code, which could otherwise move other tokens just before they
 * are counted.
 */
async function askAll(
  node: NodeReader,
  calls: readonly Call[],
  askAlone: (call: Call, index: number) => Promise<unknown>,
): Promise<unknown[]> {
  const answers: unknown[] = [];
  for (const batch of toBatches(calls, STATIC_CALLS_IN_ONE)) {
    const together = await aggregate(batch, (call) => node.call(toStaticCall(call))).catch(() => []);
    answers.push(...batch.map((_, index) => together[index]));
  }
  // These calls failed together: the chain has no aggregator, a contract changes state while it answers, or one has
  // used up the gas of all.
  const unanswered = [...calls.keys()].filter((index) => answers[index] === undefined);
  for (const few of toBatches(unanswered, SINGLE_CALLS_AT_ONCE)) {
    await Promise.all(
      few.map(async (index) => {
        answers[index] = await askAlone(calls[index]!, index).catch(() => undefined);
      }),
    );
  }
  return answers;
}

async function aggregate(calls: readonly Call[], send: (call: Call) => Promise<unknown>): Promise<(Hex | undefined)[]> {
  const method = { abi: multicall3Abi, functionName: 'aggregate3' } as const;
  const args = [calls.map(({ to, data }) => ({ target: to, allowFailure: true, callData: data }))] as const;
  const data = (await send({ to: AGGREGATOR, data: encodeFunctionData({ ...method, args }) })) as Hex;
  const results = decodeFunctionResult({ ...method, data });
  if (results.length !== calls.length) throw new Error('The aggregator has not answered every call');
  return results.map(({ success, returnData }) => (success ? returnData : undefined));
}
