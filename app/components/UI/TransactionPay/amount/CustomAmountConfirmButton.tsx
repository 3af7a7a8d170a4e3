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
import { isWorsePrice } from '../state/isWorsePrice';
import {
  useIsTransactionPayLoading,
  useTransactionPayQuotes,
  useTransactionPayQuotesLastUpdated,
  useTransactionPayToken,
  useTransactionPayTotals,
} from '../state/payData';
import { useIsTransactionPayAmountStale } from '../state/payState';
import { useCustomAmount } from './CustomAmountContext';

/**
 * The confirm button of a payment. It is disabled while quotes load, and for a moment after the price has risen, so
 * that the user never pays more than they have read.
 */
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
    // The store is updated a frame after the controller, and may show an outdated price. If a renewal has just begun,
    // the displayed price is still there, and an approved payment keeps it.
    const current = Engine.context.TransactionPayController.state.transactionData[id];
    if (!current?.quotes?.length || current.quotesLastUpdated !== quotedAt) return;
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

/** Disables the button for a moment after the price has become worse, or the paying token or account has changed. */
function useIsResting(): boolean {
  const totals = useTransactionPayTotals();
  const { payToken } = useTransactionPayToken();
  const payer = useTransactionPayingAccount();
  const [seen, setSeen] = useState({ totals, drops: 0 });
  if (totals !== seen.totals) setSeen({ totals, drops: seen.drops + (isWorsePrice(totals, seen.totals) ? 1 : 0) });
  return useHold(DOUBLE_TAP_MS, [seen.drops, payer, payToken?.chainId, payToken?.address].join(' '));
}

/** The previous button was in the same place, so ignore the second tap of a double tap. */
const DOUBLE_TAP_MS = 500;
