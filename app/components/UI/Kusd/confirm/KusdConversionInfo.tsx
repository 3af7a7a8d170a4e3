import { useEffect } from 'react';
import { CustomAmountInfo, useCustomAmount } from '~/components/UI/TransactionPay';
import { useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { keepConversionDraft } from '../conversion/conversionAmount';

/** How much kUSD, and then what it costs. */
export function KusdConversionInfo() {
  const { id } = useTransactionMetadataOrThrow();
  const { stage, text } = useCustomAmount();
  useEffect(() => keepConversionDraft(id, { text, stage }), [id, text, stage]);
  return <CustomAmountInfo />;
}
