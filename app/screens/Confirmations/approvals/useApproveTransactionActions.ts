/*
 * Writes an edited limit into the waiting transaction, without signing or sending it. The typed
 * text becomes new call data, the gas is estimated for that data, both are stored, and the stored
 * result is screened again.
 */
import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { ERC20_DEFAULT_DECIMALS } from '~/constants/tokens';
import { Engine } from '~/core/Engine';
import { AppLogger } from '~/util/logger';
import { updateEditableParams } from '~/util/transaction-controller';
import { updateApprovalAmount } from '~/util/transactions';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { screenEditedTransaction } from './screenEditedTransaction';
import { useApproveTransactionData } from './useApproveTransactionData';
import { withPoint } from './validateSpendingCap';

export function useApproveTransactionActions() {
  const transaction = useTransactionMetadataRequest();
  // These scale the typed amount: 12.5 at six decimals becomes 12500000.
  const decimals = useApproveTransactionData()?.asset.decimals ?? ERC20_DEFAULT_DECIMALS;
  return {
    /** Writes the typed limit (in whole tokens) into the waiting transaction. */
    async onSpendingCapUpdate(typed: string): Promise<void> {
      if (!transaction?.txParams.data) return;
      const data = updateApprovalAmount(transaction.txParams.data, withPoint(typed), decimals);
      // The same limit changes nothing, so the gas and the existing verdict are kept.
      if (data === transaction.txParams.data) return;
      const gas = await findMissingGas(transaction, data);
      // The update has to finish first, so that the screening sees the new data. The screening
      // itself is not awaited.
      screenEditedTransaction(await updateEditableParams(transaction.id, { data, gas }));
    },
  };
}

const GAS_MULTIPLIER = 1.1;

/** A site's gas limit is calculated for its own approval limit, and another one may need more gas. */
async function findMissingGas({ networkClientId, txParams }: TransactionMeta, data: Hex): Promise<Hex | undefined> {
  // The given limit is taken out, so the estimate is not bound by it.
  const { gas: given, ...params } = txParams;
  try {
    const { TransactionController } = Engine.context;
    const estimate = await TransactionController.estimateGasBuffered(
      { ...params, data },
      GAS_MULTIPLIER,
      networkClientId,
    );
    // The limit is only ever raised: with 30,000 given, an estimate of 45,000 replaces it and one
    // of 28,000 does not. Without a given limit there is nothing to correct.
    const isMissing = !estimate.simulationFails && given && BigInt(estimate.gas) > BigInt(given);
    return isMissing ? estimate.gas : undefined;
  } catch (error) {
    // A failed estimate does not stop the edit; it is saved without a new gas limit.
    AppLogger.log(`The gas of an edited spending cap is not known: ${error}`);
    return undefined;
  }
}
