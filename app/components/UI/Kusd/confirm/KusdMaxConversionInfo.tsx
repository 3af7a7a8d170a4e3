/*
 * Composes the confirmation of a max conversion from the pay summary. The asset header is there
 * from the start and shows its own skeleton while pending, whereas the rate, fee, time and totals
 * wait until totals exist and nothing is pending.
 */
import { KeyValueRow } from '@nembra/design-system';
import { View } from 'react-native';
import { BridgeFeeRow, CustomAmountTotals, TrustedServiceNote, usePaySummary } from '~/components/UI/TransactionPay';
import { strings } from '~/locales/i18n';
import { InfoRowDivider, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { KusdMaxConversionInfoTestIds as ids } from '../testIds';
import { TokenConversionAssetHeader } from './TokenConversionAssetHeader';
import { TokenConversionRateRow } from './TokenConversionRateRow';

/** Confirmation that converts the whole balance of a token to kUSD, without an amount to choose. */
export function KusdMaxConversionInfo() {
  const transaction = useTransactionMetadataOrThrow();
  const summary = usePaySummary();
  // An outlay in the summary withholds inToken from the fee row; without one the token is passed
  // on.
  const { inToken, isPending, outlay, time, totals } = summary;
  return (
    <View testID={ids.CONTAINER}>
      <TokenConversionAssetHeader />
      <InfoRowDivider />
      {totals && !isPending ? (
        <>
          <TokenConversionRateRow />
          <BridgeFeeRow transactionMeta={transaction} totals={totals} inToken={outlay ? undefined : inToken} />
          {time ? <KeyValueRow keyLabel={strings('pay.time')} value={time} /> : null}
          <CustomAmountTotals summary={summary} />
          <TrustedServiceNote />
        </>
      ) : null}
    </View>
  );
}
