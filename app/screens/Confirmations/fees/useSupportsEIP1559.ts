import { TransactionEnvelopeType, type TransactionMeta } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { checkNetworkAndAccountSupports1559 } from '~/selectors/networkController';
import type { RootState } from '~/store/types';

export function useSupportsEIP1559({ networkClientId, txParams }: TransactionMeta): { supportsEIP1559: boolean } {
  return { supportsEIP1559: useHasFeeMarket(networkClientId) && txParams.type !== TransactionEnvelopeType.legacy };
}

function useHasFeeMarket(networkClientId: string): boolean {
  return useSelector((state: RootState) => checkNetworkAndAccountSupports1559(state, networkClientId));
}

/** The two fee caps in wei, as decimal strings. */
export function useEIP1559TxFees({ txParams }: TransactionMeta): {
  maxFeePerGas: string;
  maxPriorityFeePerGas: string;
} {
  const { maxFeePerGas = 0, maxPriorityFeePerGas = 0 } = txParams;
  return {
    maxFeePerGas: BigInt(maxFeePerGas).toString(),
    maxPriorityFeePerGas: BigInt(maxPriorityFeePerGas).toString(),
  };
}
