/*
 * Works out which resolved outcomes a wallet can redeem, what they pay, and the calls that redeem
 * them. planClaim reads the share balances, groups them by outcome, and drops the groups that are
 * empty or for which readPayout finds no result yet. It then encodes one claim for each remaining
 * outcome, with an approval in front where the adapter needs one. Nothing is sent from here: the
 * plan is handed back for the wallet to run.
 */
import type { Hex } from '@nembra/primitives';
import { encodeFunctionData, parseAbi } from 'viem';
import { NothingToClaimError, PendingResolutionError } from '../errors';
import type { PredictPositionRecord } from '../types/account';
import {
  callPolygon,
  encodeErc1155Approve,
  getIsApprovedForAll,
  getOutcomeTokenBalance,
  parseNumericRpcResult,
} from './chain';
import { HASH_ZERO_BYTES32, MATIC_CONTRACTS_V2 } from './contracts';
import type { WalletCall } from './ramps';

const { conditionalTokens, legacyCollateral, negRiskAdapter } = MATIC_CONTRACTS_V2;

const TOKENS_ABI = parseAbi([
  'function redeemPositions(address collateralToken, bytes32 parentCollectionId, bytes32 conditionId, uint256[] indexSets)',
  'function payoutNumerators(bytes32 conditionId, uint256 index) view returns (uint256)',
  'function payoutDenominator(bytes32 conditionId) view returns (uint256)',
]);
/**
 * Kept apart from TOKENS_ABI because both contracts have a redeemPositions with different
 * arguments; with one ABI for each, the name is unambiguous.
 */
const ADAPTER_ABI = parseAbi(['function redeemPositions(bytes32 conditionId, uint256[] amounts)']);

export const encodeRedeemPositions = ({
  collateralToken,
  parentCollectionId,
  conditionId,
  indexSets,
}: {
  collateralToken: Hex;
  parentCollectionId: Hex;
  conditionId: Hex;
  indexSets: readonly bigint[];
}): Hex =>
  encodeFunctionData({
    abi: TOKENS_ABI,
    functionName: 'redeemPositions',
    args: [collateralToken, parentCollectionId, conditionId, indexSets],
  });

/** Shares are redeemed for USDC.e: with any other collateral the call succeeds but pays nothing. */
export function encodeClaim(conditionId: Hex, negRisk: boolean, amounts?: readonly bigint[]): Hex {
  if (!negRisk) {
    // An index set is a bit mask of outcomes: 1n (binary 01) is the first and 2n (binary 10) the
    // second. The contract redeems the wallet's whole balance of both, so `amounts` is not needed
    // on this path.
    return encodeRedeemPositions({
      collateralToken: legacyCollateral,
      parentCollectionId: HASH_ZERO_BYTES32,
      conditionId,
      indexSets: [1n, 2n],
    });
  }
  // The adapter is told how many shares of each side to redeem, so a claim without amounts cannot
  // be encoded.
  if (!amounts) throw new Error('amounts parameter is required when negRisk is true');
  return encodeFunctionData({ abi: ADAPTER_ABI, functionName: 'redeemPositions', args: [conditionId, amounts] });
}

/** The calls with which a wallet redeems its shares, and what they pay, in USDC.e. */
export type ClaimPlan = { calls: WalletCall[]; payout: bigint; outcomeIds: string[] };

/**
 * The position in `amounts` is the outcome index, which must match the order of the numerators in
 * readPayout.
 */
type Holding = { conditionId: Hex; negRisk: boolean; amounts: [bigint, bigint] };

/** Leaves out outcomes that are not resolved on chain yet, and rejects if no others are left. */
export async function planClaim({
  wallet,
  positions,
}: {
  wallet: Hex;
  positions: readonly PredictPositionRecord[];
}): Promise<ClaimPlan> {
  // Keyed by outcomeId, so positions on both sides of one outcome end up in a single claim.
  const holdings = new Map<string, Holding>();
  const shares = await Promise.all(
    positions.map(({ outcomeTokenId }) => getOutcomeTokenBalance({ owner: wallet, tokenId: outcomeTokenId })),
  );
  for (const [index, { outcomeId, negRisk, outcomeIndex }] of positions.entries()) {
    const holding = holdings.get(outcomeId) ?? { conditionId: outcomeId as Hex, negRisk, amounts: [0n, 0n] };
    // Any index other than 1 goes to the first slot. Holding 5_000_000n of index 1 alone gives
    // [0n, 5_000_000n]. A position listed twice overwrites its slot instead of adding to it, so
    // its shares are not counted double.
    holding.amounts[outcomeIndex === 1 ? 1 : 0] = shares[index] ?? 0n;
    holdings.set(outcomeId, holding);
  }
  // The balances come from the chain, so a position that has been redeemed already drops out here
  // even if its record is still listed.
  const held = [...holdings.values()].filter(({ amounts }) => amounts.some((amount) => amount > 0n));
  if (held.length === 0) throw new NothingToClaimError();
  const payouts = await Promise.all(held.map(readPayout));
  // The comparison is with undefined because 0n is a valid payout: losing shares of a resolved
  // outcome stay in the plan. `payouts` has the order of `held`, so the filter can go by index.
  const ended = held.filter((_, index) => payouts[index] !== undefined);
  if (ended.length === 0) throw new PendingResolutionError();

  // The approval is read only if a negRisk outcome is being claimed. The adapter takes the shares
  // from the wallet, so its approval has to precede the claims in `calls`.
  const needsApproval =
    ended.some(({ negRisk }) => negRisk) &&
    !(await getIsApprovedForAll({ tokenAddress: conditionalTokens, owner: wallet, operator: negRiskAdapter }));
  const approval = { to: conditionalTokens, data: encodeErc1155Approve({ spender: negRiskAdapter, approved: true }) };
  return {
    calls: [
      ...(needsApproval ? [approval] : []),
      ...ended.map(({ conditionId, negRisk, amounts }) => ({
        to: negRisk ? negRiskAdapter : conditionalTokens,
        data: encodeClaim(conditionId, negRisk, amounts),
      })),
    ],
    outcomeIds: ended.map(({ conditionId }) => conditionId),
    payout: payouts.reduce<bigint>((sum, payout) => sum + (payout ?? 0n), 0n),
  };
}

/** Undefined until the outcome is resolved on chain. */
async function readPayout({ conditionId, amounts }: Holding): Promise<bigint | undefined> {
  const read = async (data: Hex) => parseNumericRpcResult(await callPolygon(conditionalTokens, data));
  const abi = TOKENS_ABI;
  const [denominator, ...numerators] = await Promise.all([
    read(encodeFunctionData({ abi, functionName: 'payoutDenominator', args: [conditionId] })),
    read(encodeFunctionData({ abi, functionName: 'payoutNumerators', args: [conditionId, 0n] })),
    read(encodeFunctionData({ abi, functionName: 'payoutNumerators', args: [conditionId, 1n] })),
  ]);
  // The denominator is zero until the result is reported. Leaving here also avoids a bigint
  // division by zero, which would throw.
  if (!denominator) return undefined;
  // With numerators 1 and 1 and denominator 2, amounts of [3_000_000n, 1_000_000n] pay 1_500_000n
  // + 500_000n = 2_000_000n. Each side is rounded down on its own.
  return amounts.reduce((sum, amount, index) => sum + (amount * (numerators[index] ?? 0n)) / denominator, 0n);
}
