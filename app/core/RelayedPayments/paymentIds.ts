import { wait } from '@nembra/controller-host';
import type { DelegationEnvironment } from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { encodeFunctionData, keccak256, parseAbi, stringToHex } from 'viem';
import { askNode, type NodeSource } from './askNode';

const ID_ABI = parseAbi(['function getIsUsed(address manager, address delegator, uint256 id) view returns (bool)']);
const COUNT_ABI = parseAbi(['function callCounts(address manager, bytes32 delegationHash) view returns (uint256)']);

/**
 * By payment id, or by the delegation's hash where the chain knows no ids: the block time in seconds from which on this
 * run's delegation with it is useless.
 */
const taken = new Map<Hex, number>();

/** `purpose` is what the user was asked, without anything that a service has quoted. */
export type PaymentKey = { account: Hex; chainId: Hex; purpose: string };

/** The id of one of several equal payments. Another phone with the same recovery phrase finds the same one. */
export const createPaymentId = ({ account, chainId, purpose }: PaymentKey, turn: number): Hex =>
  keccak256(stringToHex([chainId, account, purpose, turn].join('|').toLowerCase()));

type Turns = {
  /** The payment id or the delegation's hash for a turn. */
  getMark(turn: number): Hex;
  /** Whether the account has used it, on any phone. */
  isUsed(mark: Hex): Promise<boolean>;
  /** All payments of this phone. Those of an earlier run of the app may still be on their way. */
  transactions: readonly TransactionMeta[];
  /** Both in block time, in seconds. */
  now: number;
  expiresAt: number;
};

/**
 * Reserves the first turn that neither the account nor this phone has used. Two phones that make the same payment at
 * the same moment take the same turn, and the contracts accept it only once. A turn whose delegation has expired unused
 * is free again.
 */
export async function takeTurn({ expiresAt, getMark, isUsed, now, transactions }: Turns): Promise<number> {
  for (const [mark, end] of taken) if (end <= now) taken.delete(mark);
  const noted = transactions
    .flatMap(({ nembraPay, relay }) => [nembraPay?.delegation, relay?.delegation])
    .flatMap((delegation) =>
      delegation && delegation.expiresAt > now ? (delegation.paymentId ?? delegation.hash) : [],
    );
  const isTaken = async (turn: number) => {
    const mark = getMark(turn);
    return taken.has(mark) || noted.includes(mark) || isUsed(mark);
  };
  for (;;) {
    const turn = await findFirstFree(isTaken);
    // Another payment of this phone may have taken it while the node answered.
    if (taken.has(getMark(turn))) continue;
    taken.set(getMark(turn), expiresAt);
    return turn;
  }
}

/** Doubles the steps, so that a payment that was made a hundred times before needs few requests. */
async function findFirstFree(isTaken: (turn: number) => Promise<boolean>): Promise<number> {
  let [last, free] = [-1, 0];
  while (await isTaken(free)) [last, free] = [free, 2 * free + 1];
  while (free - last > 1) {
    const middle = Math.floor((last + free) / 2);
    if (await isTaken(middle)) last = middle;
    else free = middle;
  }
  return free;
}

/** The chain's state at a block, as its delegation contracts know it. */
export type DelegationState = NodeSource & { account: Hex; block: Hex; environment: DelegationEnvironment };

/** Whether the account has used a payment id with any delegation. */
export function isIdUsed(id: Hex, state: DelegationState): Promise<boolean> {
  const { DelegationManager, caveatEnforcers } = state.environment;
  const data = encodeFunctionData({ abi: ID_ABI, args: [DelegationManager, state.account, BigInt(id)] });
  return isNonZero({ to: caveatEnforcers.IdEnforcer, data }, state);
}

/** Whether the account has used this delegation, or one equal to it. */
export function isDelegationUsed(hash: Hex, state: DelegationState): Promise<boolean> {
  const { DelegationManager, caveatEnforcers } = state.environment;
  const data = encodeFunctionData({ abi: COUNT_ABI, args: [DelegationManager, hash] });
  return isNonZero({ to: caveatEnforcers.LimitedCallsEnforcer, data }, state);
}

const TRY_AGAIN_MS = [500, 1_000];

/** Asks again after an error, because one of a provider's nodes may not have the newest block yet. */
async function isNonZero(call: { to: Hex | undefined; data: Hex }, state: DelegationState): Promise<boolean> {
  const ask = async () => BigInt(await askNode(state, 'eth_call', [call, state.block], QuantityWord)) !== 0n;
  for (const delayMs of TRY_AGAIN_MS) {
    try {
      return await ask();
    } catch {
      await wait(delayMs);
    }
  }
  return ask();
}

/** A returned 32-byte word, with its leading zeros. */
const QuantityWord = v.pipe(v.string(), v.regex(/^0x[\da-f]{64}$/i));

/**
 * What became of a delegation. `paidElsewhere`: another phone has used its payment id, so no block can contain it any
 * more.
 */
export async function readUse(
  { hash, paymentId }: { hash: Hex; paymentId?: Hex },
  state: DelegationState,
): Promise<'used' | 'unused' | 'paidElsewhere'> {
  const [isUsed, isIdGone] = await Promise.all([
    isDelegationUsed(hash, state),
    paymentId !== undefined && isIdUsed(paymentId, state),
  ]);
  if (isUsed) return 'used';
  return isIdGone ? 'paidElsewhere' : 'unused';
}
