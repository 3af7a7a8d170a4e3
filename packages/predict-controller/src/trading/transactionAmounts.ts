import { isSameAddress, isSameHex } from '@nembra/primitives';
import { SimulationTokenStandard, type TransactionMeta, type TransactionReceipt } from '@nembra/transaction-controller';
import { decodeEventLog, type Hex, parseAbi } from 'viem';
import { toDollars } from '../polymarket/chain';
import { MATIC_CONTRACTS_V2 } from '../polymarket/contracts';
import { log } from '../polymarket/platform';
import { getSafeTransferAmount } from '../polymarket/safe';
import { type PredictPositionRecord, PredictPositionStatus } from '../types/account';

const { collateral, conditionalTokens, legacyCollateral } = MATIC_CONTRACTS_V2;
const RELEVANT_CLAIM_TOKENS: readonly string[] = [collateral, legacyCollateral].map((token) => token.toLowerCase());

const PAYOUT_ABI = parseAbi([
  'event PayoutRedemption(address indexed redeemer, address indexed collateralToken, bytes32 indexed parentCollectionId, bytes32 conditionId, uint256[] indexSets, uint256 payout)',
]);

/** In dollars. Undefined if the transaction redeemed no shares. */
export function getClaimAmountFromReceipt(logs: TransactionReceipt['logs']): number | undefined {
  const payouts = (logs ?? []).flatMap(({ address, topics, data }) => {
    if (!isSameAddress(address, conditionalTokens) || !topics?.length || !data) return [];
    try {
      const { args } = decodeEventLog({ abi: PAYOUT_ABI, data, topics: topics as [Hex, ...Hex[]] });
      return [args.payout];
    } catch {
      return [];
    }
  });
  return payouts.length > 0 ? toDollars(payouts.reduce((sum, payout) => sum + payout, 0n)) : undefined;
}

export function getClaimAmountFromSimulation(
  { simulationData }: Pick<TransactionMeta, 'simulationData'>,
  { treatMissingRelevantTokenChangesAsZero = false }: { treatMissingRelevantTokenChangesAsZero?: boolean } = {},
): number | undefined {
  const changes = simulationData?.tokenBalanceChanges;
  if (!changes) return undefined;
  const gains = changes.flatMap(({ address, difference, isDecrease, standard }) => {
    const isClaimed =
      !isDecrease &&
      standard === SimulationTokenStandard.erc20 &&
      RELEVANT_CLAIM_TOKENS.some((token) => isSameHex(token, address));
    if (!isClaimed || typeof difference !== 'string') return [];
    try {
      return [BigInt(difference)];
    } catch (error) {
      log('PredictController: Failed to parse claim simulation difference', { difference, error });
      return [];
    }
  });
  if (gains.length > 0) return toDollars(gains.reduce((sum, gain) => sum + gain, 0n));
  return treatMissingRelevantTokenChangesAsZero ? 0 : undefined;
}

/** Prefers the amount of the receipt to that of the simulation. */
export const getActualClaimAmount = (
  transactionMeta: TransactionMeta,
  options?: Parameters<typeof getClaimAmountFromSimulation>[1],
): number | undefined =>
  getClaimAmountFromReceipt(transactionMeta.txReceipt?.logs) ?? getClaimAmountFromSimulation(transactionMeta, options);

/** What positions pay when they are claimed. */
export const getValueOfWinnings = (positions: readonly PredictPositionRecord[]): number =>
  positions
    .filter(({ status }) => status === PredictPositionStatus.WON || status === PredictPositionStatus.REDEEMABLE)
    .reduce((sum, { currentValue }) => sum + currentValue, 0);

/** The amount that arrived after the fees of a payment; without a payment in another token, the transferred amount. */
export function getDepositedAmount({ nembraPay }: TransactionMeta, transferData: string | undefined) {
  // A payment in the same token has no quote with an amount.
  if (!nembraPay || !Number(nembraPay.totalFiat ?? 0)) {
    try {
      return getSafeTransferAmount(transferData ?? '');
    } catch {
      return undefined;
    }
  }
  const { targetFiat, totalFiat, bridgeFeeFiat = 0, networkFeeFiat = 0 } = nembraPay;
  // In older records, the total has the highest network fee, and `networkFeeFiat` is the expected one.
  const amount = Number(targetFiat ?? Number(totalFiat) - Number(bridgeFeeFiat) - Number(networkFeeFiat));
  return Number.isNaN(amount) ? undefined : Math.max(amount, 0);
}
