import type { Hex } from '@nembra/primitives';
import { PaymentOverride } from '@nembra/transaction-pay-controller';
import { addNetworkIfMissing } from '~/components/UI/Networks';
import { KUSD_TOKEN, KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';
import { Engine } from '~/core/Engine';

/** Selects the money account to pay for a deposit, or to receive a withdrawal. */
export async function chooseMoneyAccount(transactionId: string): Promise<void> {
  await addNetworkIfMissing(MONEY_ACCOUNT_CHAIN_ID as Hex);
  const { symbol, decimals } = KUSD_TOKEN;
  const { TransactionPayController } = Engine.context;
  TransactionPayController.updatePaymentToken({
    transactionId,
    tokenAddress: KUSD_TOKEN_ADDRESS,
    chainId: MONEY_ACCOUNT_CHAIN_ID as Hex,
    tokenInfo: { symbol, decimals },
    paymentOverride: PaymentOverride.MoneyAccount,
  });
  TransactionPayController.updateFiatPayment({
    transactionId,
    callback: (payment) => {
      // An ordered purchase has been paid, so its method can no longer change.
      if (!payment.orderId) payment.selectedPaymentMethodId = undefined;
    },
  });
}
