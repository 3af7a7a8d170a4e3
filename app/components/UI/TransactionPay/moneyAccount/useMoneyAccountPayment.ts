import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { PaymentOverride } from '@nembra/transaction-pay-controller';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectMoneyEnableMoneyAccountFlag } from '~/selectors/featureFlagController/money';
import { selectNembraPayFlags } from '~/selectors/featureFlagController/pay';
import {
  selectIsMoneyAccountUpgraded,
  selectMoneyAccountVaultConfig,
  selectPrimaryMoneyAccount,
} from '~/selectors/moneyAccountController';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { getTransactionType, resolveTransactionType } from '~/util/pay';
import { useTransactionPayOverride } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { chooseMoneyAccount } from './chooseMoneyAccount';
import { useMoneyAccountUnits } from './useMoneyAccountUnits';

export const MONEY_ACCOUNT_SECTION = 'money-account';

const TYPES = [
  TransactionType.perpsDeposit,
  TransactionType.perpsWithdraw,
  TransactionType.predictDeposit,
  TransactionType.predictWithdraw,
];

const isPayableByMoneyAccount = (transaction: TransactionMeta | undefined) =>
  resolveTransactionType(transaction, TYPES) !== undefined;

/** The money account, if it can pay for the transaction or receive its proceeds. */
export function useMoneyAccountPayment() {
  const transaction = useTransactionMetadataRequest();
  const address = useSelector(selectPrimaryMoneyAccount)?.address;
  const isOn = useSelector(selectMoneyEnableMoneyAccountFlag);
  const hasVault = useSelector(selectMoneyAccountVaultConfig) !== undefined;
  // The money account has no coins for fees, so it must be upgraded: others then send its calls.
  const isUpgraded = useSelector((state: RootState) => selectIsMoneyAccountUpgraded(state, address));
  const { isWithdraw, canSelectWithdrawToken } = useTransactionPayWithdraw();
  const isPossible =
    isOn && hasVault && isUpgraded && isPayableByMoneyAccount(transaction) && (!isWithdraw || canSelectWithdrawToken);
  const units = useMoneyAccountUnits({ isNeeded: isPossible });
  const transactionId = transaction?.id;

  const choose = useCallback(() => {
    if (!transactionId) return;
    chooseMoneyAccount(transactionId).catch((error) =>
      AppLogger.log('The money account could not be chosen for a payment', error),
    );
  }, [transactionId]);
  return { isOffered: isPossible && (isWithdraw || (units !== undefined && units > 0n)), units, choose };
}

export const useIsMoneyAccountChosen = () => useTransactionPayOverride() === PaymentOverride.MoneyAccount;

/** Whether feature flags select the money account by default. */
export function useIsMoneyAccountFlagDefault(): boolean {
  const transaction = useTransactionMetadataRequest();
  const { defaultPaySelectedSection } = useSelector(selectNembraPayFlags);
  const hasAccount = useSelector(selectPrimaryMoneyAccount) !== undefined;
  const section = defaultPaySelectedSection[getTransactionType(transaction) ?? ''];
  return section === MONEY_ACCOUNT_SECTION && hasAccount && isPayableByMoneyAccount(transaction);
}
