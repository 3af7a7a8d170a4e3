import { useEffect } from 'react';
import { CustomAmountInfo, useCustomAmount } from '~/components/UI/TransactionPay';
import { useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { keepConversionDraft } from '../conversion/conversionAmount';

/** Asks for the amount of kUSD, and then shows the costs. */
export function KusdConversionInfo() {
  const { id } = useTransactionMetadataOrThrow();
  const { stage, text } = useCustomAmount();
  useEffect(() => keepConversionDraft(id, { text, stage }), [id, text, stage]);
  return <CustomAmountInfo />;
}
