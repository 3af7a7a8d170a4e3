import { Button } from '@nembra/design-system';
import { useState } from 'react';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import {
  type ConfirmationFooterProps,
  ConfirmationSelectorsIDs,
  useAlerts,
  useHold,
  useTransactionMetadataOrThrow,
  useTransactionPayingAccount,
} from '~/screens/Confirmations';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { useFiatPurchase } from '../fiat/useFiatPurchase';
import {
  useIsTransactionPayLoading,
  useTransactionPayQuotes,
  useTransactionPayQuotesLastUpdated,
  useTransactionPayToken,
  useTransactionPayTotals,
} from '../state/payData';
import { useIsTransactionPayAmountStale } from '../state/payState';
import { useCustomAmount } from './CustomAmountContext';

/** Pays. It is off while the price is on its way, and rests after it has risen: nobody shall pay more than they read. */
export function CustomAmountConfirmButton({ onConfirm, isAnswering, isDisabled }: ConfirmationFooterProps) {
  const { id } = useTransactionMetadataOrThrow();
  const { isUpdating } = useCustomAmount();
  const { hasBlockingAlerts } = useAlerts();
  const hasQuotes = (useTransactionPayQuotes() ?? []).length > 0;
  const quotedAt = useTransactionPayQuotesLastUpdated();
  const isLoading = useIsTransactionPayLoading();
  const isStale = useIsTransactionPayAmountStale();
  const isResting = useIsResting();
  const { paysWithMoney } = useFiatPaymentChoice();

  const press = () => {
    // The store follows the controller a frame later, and the frame between belongs to another price.
    const current = Engine.context.TransactionPayController.state.transactionData[id];
    if (!current?.quotes?.length || current.isLoading || current.quotesLastUpdated !== quotedAt) return;
    const { orderId, selectedPaymentMethodId } = current.fiatPayment;
    if (selectedPaymentMethodId && !orderId) buy();
    else confirmOnce(onConfirm);
  };
  const { buy, confirmOnce, isBuying } = useFiatPurchase();
  const isPricing = isLoading || isUpdating;
  return (
    <Button
      size="lg"
      isFullWidth
      isLoading={isAnswering || isBuying || (isPricing && !hasBlockingAlerts)}
      isDisabled={isDisabled || isPricing || isStale || isResting || hasBlockingAlerts || !hasQuotes}
      onPress={press}
      testID={ConfirmationSelectorsIDs.CONFIRM_BUTTON}
    >
      {paysWithMoney ? strings('pay.buy_and_pay') : strings('confirm.confirm')}
    </Button>
  );
}

/** After each rise of the total, and when something else or somebody else pays. */
function useIsResting(): boolean {
  const total = Number(useTransactionPayTotals()?.total.usd ?? 0);
  const { payToken } = useTransactionPayToken();
  const payer = useTransactionPayingAccount();
  const [seen, setSeen] = useState({ total, rises: 0 });
  if (total !== seen.total) setSeen({ total, rises: seen.rises + (total > seen.total ? 1 : 0) });
  return useHold(DOUBLE_TAP_MS, [seen.rises, payer, payToken?.chainId, payToken?.address].join(' '));
}

/** The button that led here stood in the same place. */
const DOUBLE_TAP_MS = 500;
