import { AvatarIcon } from '@nembra/design-system';
import { hasTransactionType, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { type PayWithSectionConfig, usePayWithSheet } from '~/components/UI/TransactionPay';
import { strings } from '~/locales/i18n';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { usePredictPaymentToken } from '../order/usePredictPaymentToken';
import { formatFunds } from '../parts/formatFunds';
import { usePredictBalance } from '../queries/usePredictBalance';

/** The balance at the venue, in the list of payment methods for a bet. */
export function usePayWithPredictSection(): PayWithSectionConfig | null {
  const isBet = hasTransactionType(useTransactionMetadataRequest(), [TransactionType.predictDepositAndOrder]);
  const { close } = usePayWithSheet();
  const { isPredictBalanceSelected, resetSelectedPaymentToken } = usePredictPaymentToken();
  const { data: balance } = usePredictBalance({ enabled: isBet });
  const isPrivate = useSelector(selectPrivacyMode);
  if (!isBet) return null;
  return {
    id: 'predict',
    rows: [
      {
        id: 'predict-balance',
        avatar: <AvatarIcon iconName="Predictions" size="lg" />,
        title: strings('predict.order.predict_balance'),
        value: balance === undefined || isPrivate ? undefined : formatFunds(balance),
        isSelected: isPredictBalanceSelected,
        onPress: () => close(resetSelectedPaymentToken),
      },
    ],
  };
}
