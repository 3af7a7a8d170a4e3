import type { TransactionMeta } from '@nembra/transaction-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { selectAccountsByChainId } from '~/selectors/accountTrackerController';
import { validateTransactionActionBalance } from '~/util/transactions';
import { getBumpParamsForCancelSpeedup } from './getBumpParamsForCancelSpeedup';

/**
 * The fees of a replacement; undefined while the gas estimates load. If they cannot be loaded, the old fees are raised.
 */
export function useCancelSpeedupGas(transaction: TransactionMeta, isCancel: boolean) {
  const { id, chainId, networkClientId, txParams } = transaction;
  const accounts = useSelector(selectAccountsByChainId)[chainId] ?? {};
  // Loaded once for each sheet, so that the fee does not change under the user's finger.
  const market = useQuery({
    queryKey: ['replacementFees', id],
    queryFn: () => Engine.context.GasFeeController.fetchGasFeeEstimates({ networkClientId }),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    retry: false,
    networkMode: 'always',
  });

  const bump = market.isPending ? undefined : getBumpParamsForCancelSpeedup(transaction, isCancel, market.data);
  if (!bump) return undefined;
  const canPayWith = (value: typeof txParams.value) =>
    !validateTransactionActionBalance(
      { ...transaction, txParams: { ...txParams, ...bump.gasValues, value } },
      '1',
      accounts,
    );
  return { ...bump, canPay: canPayWith(isCancel ? '0x0' : txParams.value), canPayFeeAlone: canPayWith('0x0') };
}
