/*
 * Keeps the confirmation metrics of the current transaction in step with the typed amount, the pay
 * token and the network, dispatching an update when one of them changes. Without a transaction it
 * dispatches nothing.
 */
import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { useCustomAmount, useTransactionPayToken } from '~/components/UI/TransactionPay';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { useNetworkName } from './useNetworkName';

/** Adds the converted token and its amount to the transaction's analytics events. */
export function useKusdConversionConfirmationMetrics(): void {
  const dispatch = useDispatch();
  const { chainId, id } = useTransactionMetadataRequest() ?? {};
  const { payToken } = useTransactionPayToken();
  const { text } = useCustomAmount();
  const network = useNetworkName(chainId);
  // Taken out of payToken so that the effect depends on the symbol's text and not on the object's
  // identity.
  const symbol = payToken?.symbol;
  useEffect(() => {
    if (!id) return;
    // An empty or unparsable text counts as 0, while '12.5' becomes 12.5.
    const properties = {
      amount_decimal: Number(text) || 0,
      asset_symbol: symbol,
      network_chain_id: chainId,
      network_name: network,
      output_symbol: 'kUSD',
    };
    dispatch(updateConfirmationMetric({ id, params: { properties } }));
  }, [dispatch, id, text, symbol, chainId, network]);
}
