/*
 * Recognises which staking or exchange step an unfinished wallet transaction belongs to, judging
 * by its target contract and call data. The search walks the list from its end, passes over
 * transactions that are final, sent from another account or on another chain, and hands the others
 * to a row of matchers. A matcher compares the target address first and only then decodes the call
 * with that contract's ABI, so a call that cannot be decoded counts as no match and does not break
 * the search.
 */
import { areAddressesEqual, type Hex, isSameHex } from '@nembra/primitives';
import { isFinalStatus, type TransactionMeta } from '@nembra/transaction-controller';
import { VORN_EXCHANGE_ABI, VORN_STAKING_ABI, VORN_TOKEN_ABI, type VornPublicConfig } from '@nembra/vorn-protocol';
import { type Abi, decodeFunctionData } from 'viem';

/**
 * Both auto-compound switches share one stage. A staking call whose name is not a key here has no
 * stage, so it is never reported as pending.
 */
const STAGE_BY_STAKING_CALL = {
  stake: 'stake',
  enableAutoCompound: 'auto-compound',
  disableAutoCompound: 'auto-compound',
  compound: 'compound',
  withdraw: 'withdraw',
  getReward: 'claim-reward',
  exit: 'exit',
} as const;

type StakingStage = (typeof STAGE_BY_STAKING_CALL)[keyof typeof STAGE_BY_STAKING_CALL];
export type PendingVornStage = StakingStage | 'exchange-approval' | 'approval' | 'exchange-buy';
/** Without a hash, the transaction is waiting for the user's approval. */
export type PendingVornTransaction = { hash?: Hex; id: string; stage: PendingVornStage };

/** The owner's newest pending staking or exchange transaction. */
export function findPendingVornTransaction(
  transactions: readonly TransactionMeta[],
  config: VornPublicConfig,
  owner: string,
): PendingVornTransaction | undefined {
  // `reverse` works in place, so it runs on a copy: otherwise the caller's list would change its
  // order. The first match is the newest only if the list runs from oldest to newest.
  for (const transaction of [...transactions].reverse()) {
    const { id, hash, status, txParams } = transaction;
    const isOwn =
      !isFinalStatus(status) &&
      areAddressesEqual(txParams.from, owner) &&
      isSameHex(transaction.chainId ?? txParams.chainId, config.chainHex);
    const stage = isOwn ? getStage(transaction, config) : undefined;
    // An own transaction without a stage does not end the search, because an older one may still
    // match.
    if (stage) return { hash, id, stage };
  }
  return undefined;
}

function getStage(transaction: TransactionMeta, config: VornPublicConfig): PendingVornStage | undefined {
  // `??` moves on only from null or undefined. That is why the boolean matchers are turned into a
  // stage or undefined: a bare false would end the row.
  return (
    getVornStakingActionStage(transaction, config) ??
    (transactionMatchesVornExchangeApproval(transaction, config) ? 'exchange-approval' : undefined) ??
    (transactionMatchesVornApproval(transaction, config) ? 'approval' : undefined) ??
    (transactionMatchesVornBuy(transaction, config) ? 'exchange-buy' : undefined)
  );
}

export function getVornStakingActionStage(
  transaction: TransactionMeta,
  { stakingAddress }: VornPublicConfig,
): StakingStage | undefined {
  const call = readCall(transaction, stakingAddress, VORN_STAKING_ABI);
  const stages: Partial<Record<string, StakingStage>> = STAGE_BY_STAKING_CALL;
  return call && stages[call.functionName];
}

function transactionMatchesVornExchangeApproval(
  transaction: TransactionMeta,
  { exchangeAddress, usdtToken }: VornPublicConfig,
): boolean {
  return isApproval(transaction, usdtToken, exchangeAddress);
}

function transactionMatchesVornApproval(
  transaction: TransactionMeta,
  { stakingAddress, vornToken }: VornPublicConfig,
): boolean {
  return isApproval(transaction, vornToken, stakingAddress);
}

function transactionMatchesVornBuy(transaction: TransactionMeta, { exchangeAddress }: VornPublicConfig): boolean {
  return readCall(transaction, exchangeAddress, VORN_EXCHANGE_ABI)?.functionName === 'buyVORN';
}

/**
 * The token and the spender together tell the two approvals apart. An approval of the same token
 * for another spender does not count.
 */
function isApproval(transaction: TransactionMeta, token: Hex, spender: Hex | undefined): boolean {
  const call = readCall(transaction, token, VORN_TOKEN_ABI);
  return call?.functionName === 'approve' && areAddressesEqual(call.args[0], spender);
}

/** Decodes a transaction's call to a contract; undefined for another contract or unknown call data. */
function readCall<const Interface extends Abi>(
  { txParams: { to, data } }: TransactionMeta,
  contract: Hex | undefined,
  abi: Interface,
) {
  if (!data || !areAddressesEqual(to, contract)) return undefined;
  try {
    // viem compares the function selector as text with a lower-case one, so upper-case digits in
    // the data would match no function.
    return decodeFunctionData({ abi, data: data.toLowerCase() as Hex });
  } catch {
    return undefined;
  }
}
