import { TransactionType } from '@nembra/transaction-controller';
import { useIsKusdConvertible, useKusdPaymentTokenHandler } from '~/components/UI/Kusd';
import { usePayWithPredictSection, usePredictPaymentTokenHandler } from '~/components/UI/Predict';
import {
  MoneyAccountPayerRow,
  useIsOtherToken,
  usePayWithFiatSection,
  usePayWithMoneyAccountSection,
} from '~/components/UI/TransactionPay';
import { type Hubs, OWN } from '~/util/tables';

export const PAY_TABLES: Hubs['pay'] = {
  sections: {
    moneyAccount: () => usePayWithMoneyAccountSection,
    predict: () => usePayWithPredictSection,
    fiat: () => usePayWithFiatSection,
    crypto: OWN,
  },
  tokenHandlers: {
    [TransactionType.predictDepositAndOrder]: () => usePredictPaymentTokenHandler,
    [TransactionType.kusdConversion]: () => useKusdPaymentTokenHandler,
  },
  payable: {
    [TransactionType.auxiliaryFunds]: () => useIsOtherToken,
    [TransactionType.kusdConversion]: () => useIsKusdConvertible,
  },
  accountRows: {
    [TransactionType.moneyAccountWithdraw]: () => MoneyAccountPayerRow,
  },
};
