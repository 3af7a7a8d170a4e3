import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { BigNumber } from 'bignumber.js';
import { strings } from '~/locales/i18n';
import { InfoRow, InfoValue } from '~/screens/Confirmations';
import { formatUsd } from '~/util/amounts';
import { TransactionPayComponentIDs } from '../testIds';
import { useRampsQuoteOfPayment } from './useRampsQuoteOfPayment';

/** The amount charged to the card or bank account, and the part of it that is fees. */
export function FiatCostRows({ amountUsd }: { amountUsd: BigNumber.Value }) {
  const charged = useRampsQuoteOfPayment()?.rampsQuote.quote.amountIn;
  if (!charged) return null;
  const total = new BigNumber(charged);
  return (
    <>
      <InfoRow
        label={strings('pay.fees')}
        testID={TransactionPayComponentIDs.FEES}
        detail={
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('pay.money_fees')}
          </Text>
        }
      >
        <InfoValue primary={formatUsd(BigNumber.max(0, total.minus(amountUsd || 0)))} />
      </InfoRow>
      <InfoRow label={strings('pay.total')} testID={TransactionPayComponentIDs.TOTAL}>
        <InfoValue primary={formatUsd(total)} />
      </InfoRow>
    </>
  );
}
