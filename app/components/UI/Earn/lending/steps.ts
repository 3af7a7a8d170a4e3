import { readLendingDeposit } from '@nembra/earn-controller';
import { isSameHex } from '@nembra/primitives';
import { isOnItsWay, readApproval, type TransactionMeta } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { TOKENS_REQUIRING_ALLOWANCE_RESET } from '../constants';
import type { EarnToken } from '../earnTokens/types';
import { CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS, getErc20SpendingLimit } from '../withdrawalRisk/readPool';

/** The steps of a deposit, in order. */
export const EARN_LENDING_ACTIONS = {
  ALLOWANCE_RESET: 'ALLOWANCE_RESET',
  ALLOWANCE_INCREASE: 'ALLOWANCE_INCREASE',
  DEPOSIT: 'DEPOSIT',
} as const;
export type EarnLendingAction = (typeof EARN_LENDING_ACTIONS)[keyof typeof EARN_LENDING_ACTIONS];

export const LendingProtocol = { AAVE: 'aave' } as const;

type Token = Pick<EarnToken, 'chainId' | 'symbol'>;

export type FirstAction = {
  action: typeof EARN_LENDING_ACTIONS.ALLOWANCE_INCREASE | typeof EARN_LENDING_ACTIONS.DEPOSIT;
  /** The old allowance must be reset to zero first. */
  needsAllowanceReset: boolean;
};

/** The first step of a deposit. Throws when the token cannot be read. */
export async function findFirstAction(
  owner: string,
  token: Token & Pick<EarnToken, 'address'>,
  amount: bigint,
): Promise<FirstAction> {
  const limit = await getErc20SpendingLimit(owner, token.address, token.chainId);
  if (limit === undefined) throw new Error(`Nothing is lent on chain ${token.chainId}`);
  const { transactions } = EngineHolder.context.TransactionController.state;
  // Pending deposits will use part of the allowance.
  const allowance = BigInt(limit) - sumPendingDeposits(transactions, owner, token);
  const step = getNextStep(allowance > 0n ? allowance : 0n, token, amount);
  const needsAllowanceReset = step === EARN_LENDING_ACTIONS.ALLOWANCE_RESET;
  return { action: needsAllowanceReset ? EARN_LENDING_ACTIONS.ALLOWANCE_INCREASE : step, needsAllowanceReset };
}

/** The next step, given the pool's current allowance. */
export function getNextStep(allowance: bigint, { chainId, symbol }: Token, amount: bigint): EarnLendingAction {
  if (allowance >= amount) return EARN_LENDING_ACTIONS.DEPOSIT;
  const needsReset = allowance > 0n && TOKENS_REQUIRING_ALLOWANCE_RESET[chainId]?.includes(symbol);
  return needsReset ? EARN_LENDING_ACTIONS.ALLOWANCE_RESET : EARN_LENDING_ACTIONS.ALLOWANCE_INCREASE;
}

/** All steps from `first` on. */
export function listSteps(first: EarnLendingAction): EarnLendingAction[] {
  const all = Object.values(EARN_LENDING_ACTIONS);
  return all.slice(all.indexOf(first));
}

type Asset = Pick<EarnToken, 'chainId' | 'address'>;

/** The owner's transactions that are sent but not mined. */
const listPending = (transactions: readonly TransactionMeta[], owner: string, chainId: string) =>
  transactions.filter(
    (one) => one.chainId === chainId && isOnItsWay(one.status) && isSameHex(one.txParams.from, owner),
  );

/** An allowance that is still pending, for example after a restart of the app. The token may refuse a second one. */
export function findPendingAllowance(
  transactions: readonly TransactionMeta[],
  owner: string,
  { chainId, address }: Asset,
): TransactionMeta | undefined {
  const pool = CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS[chainId];
  return listPending(transactions, owner, chainId).findLast(({ txParams }) => {
    const approval = readApproval(txParams);
    return approval && isSameHex(approval.tokenAddress, address) && isSameHex(approval.spender, pool);
  });
}

function sumPendingDeposits(transactions: readonly TransactionMeta[], owner: string, asset: Asset): bigint {
  const pool = CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS[asset.chainId];
  return listPending(transactions, owner, asset.chainId)
    .filter(({ txParams }) => isSameHex(txParams.to, pool))
    .map(({ txParams }) => readLendingDeposit(txParams.data))
    .reduce((sum, deposit) => (isSameHex(deposit?.asset, asset.address) ? sum + deposit!.amount : sum), 0n);
}
