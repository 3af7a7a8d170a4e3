import { useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { AmountKeyboard, percentAmounts } from '~/components/UI/AmountEntry';
import { strings } from '~/locales/i18n';
import { BlockingAlertMessage, type ConfirmationFooterProps } from '~/screens/Confirmations';
import { formatUsd } from '~/util/amounts';
import { useIsFiatPaymentAvailable } from '../fiat/availability';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { useMoneyAccountPayment } from '../moneyAccount/useMoneyAccountPayment';
import { useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { usePayTokensStatus } from '../tokens/usePayTokensStatus';
import { useTransactionPayAvailableTokens } from '../tokens/useTransactionPayAvailableTokens';
import { DOLLAR_DECIMALS } from './amounts';
import { CustomAmountConfirmButton } from './CustomAmountConfirmButton';
import { useCustomAmount } from './CustomAmountContext';
import { CustomAmountStage } from './CustomAmountStage';

/** The keypad while the amount is typed, then the confirm button. */
export function CustomAmountFooter(props: ConfirmationFooterProps) {
  const { stage } = useCustomAmount();
  if (stage === CustomAmountStage.AmountInput) return <AmountKeypad />;
  return (
    <>
      <BlockingAlertMessage />
      <CustomAmountConfirmButton {...props} />
    </>
  );
}

function AmountKeypad() {
  const tw = useTailwind();
  const { isUpdating, submit, takePercent, text, type } = useCustomAmount();
  const lacksPayer = useLacksPayer();
  const isReading = usePayTokensStatus() === 'reading' && lacksPayer;
  const error = useAmountError(lacksPayer && !isReading);
  return (
    <View style={tw('-mb-6')}>
      <AmountKeyboard
        value={text}
        decimals={DOLLAR_DECIMALS}
        onChange={({ value }) => type(value)}
        quickAmounts={percentAmounts(takePercent)}
        amountError={error}
        submitDisabled={!(Number(text) > 0)}
        isSubmitting={isUpdating || (isReading && Number(text) > 0)}
        onSubmit={submit}
      />
    </View>
  );
}

/** Whether there is nothing to pay with, neither selected nor available. */
function useLacksPayer(): boolean {
  const { payToken } = useTransactionPayToken();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { hasTokens } = useTransactionPayAvailableTokens();
  const { paysWithMoney } = useFiatPaymentChoice();
  return !isWithdraw && !payToken && !hasTokens && !paysWithMoney;
}

/** An error that the button shows, so that the user sees it before continuing. */
function useAmountError(hasNothing: boolean): string | undefined {
  const { area, balanceUsd, text, token } = useCustomAmount();
  const { payToken } = useTransactionPayToken();
  const { isWithdraw } = useTransactionPayWithdraw();
  const canPayWithMoney = useIsFiatPaymentAvailable();
  const { isOffered: canPayWithSavings } = useMoneyAccountPayment();
  const amount = Number(text);
  if (!(amount > 0)) return undefined;
  if (area.minimumUsd && amount < area.minimumUsd)
    return strings('pay.at_least', { amount: formatUsd(area.minimumUsd) });
  // Neither is always selected automatically: a card is not while the account's balance is unknown.
  const hasChoice = canPayWithMoney || canPayWithSavings;
  if (hasNothing) return strings(hasChoice ? 'confirm.label.select_payment_method' : 'pay.nothing_to_pay_with');
  if (balanceUsd === undefined || amount <= Number(balanceUsd)) return undefined;
  return strings('pay.not_enough', { symbol: isWithdraw ? token.symbol : (payToken?.symbol ?? '') });
}
