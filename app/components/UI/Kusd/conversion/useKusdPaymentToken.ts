import { isSameHex } from '@nembra/primitives';
import { useCallback } from 'react';
import { useTransactionPayToken } from '~/components/UI/TransactionPay';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { createProjectLogger } from '~/util/logger';
import type { PaymentToken } from './addConversion';
import { replaceKusdConversionTransactionForPayToken } from './replaceConversion';

const log = createProjectLogger('kusd-conversion');

/** The token that pays for a conversion. Choosing one on another chain replaces the conversion by a new one there. */
export function useKusdPaymentToken() {
  const transaction = useTransactionMetadataRequest();
  const { setPayToken } = useTransactionPayToken();
  const onPaymentTokenChange = useCallback(
    (token: PaymentToken) => {
      const { address, chainId } = token;
      if (!chainId || !transaction?.chainId || isSameHex(chainId, transaction.chainId)) {
        setPayToken({ address, chainId });
        return;
      }
      replaceKusdConversionTransactionForPayToken(transaction, { address, chainId }).catch((error) =>
        log('The conversion stays on its chain', error),
      );
    },
    [transaction, setPayToken],
  );
  return { onPaymentTokenChange };
}

/** The change handler alone, as the pay-with sheet expects it. */
export const useKusdPaymentTokenHandler = () => useKusdPaymentToken().onPaymentTokenChange;
