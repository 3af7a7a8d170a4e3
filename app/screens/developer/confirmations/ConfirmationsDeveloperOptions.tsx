/*
 * Provides two groups of buttons that open confirmations for test transactions. Every button calls
 * the function from useAddTransactionBatch with a loader and a transaction type; that hook builds
 * the batch and reports failures, so nothing is handled here. The Predict buttons are always
 * there, while each money button depends on a feature flag.
 */
import { useTailwind } from '@nembra/design-system';
import { TransactionType } from '@nembra/transaction-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { ConfirmationLoader } from '~/screens/Confirmations';
import {
  selectMoneyAccountDepositEnabledFlag,
  selectMoneyAccountWithdrawEnabledFlag,
} from '~/selectors/featureFlagController/money';
import { ConfirmationsDeveloperOptionsTestIds } from '../testIds';
import { DeveloperButton } from './DeveloperButton';
import { useAddTransactionBatch } from './useAddTransactionBatch';

/**
 * The claim has a loader of its own. Deposit and withdrawal share the custom amount loader, so
 * only the transaction type tells them apart. The buttons have no test ID and are found by their
 * labels, two of which MoneyConfirmations uses as well.
 */
export function PredictConfirmations() {
  const tw = useTailwind();
  const { addTransactionBatchAndNavigate: open } = useAddTransactionBatch();
  return (
    <View style={tw('gap-8')}>
      <DeveloperButton
        title="Predict Deposit"
        description="Trigger a Predict deposit confirmation."
        buttonLabel="Deposit"
        onPress={() =>
          open({ loader: ConfirmationLoader.CustomAmount, transactionType: TransactionType.predictDeposit })
        }
      />
      <DeveloperButton
        title="Predict Claim"
        description="Trigger a Predict claim confirmation."
        buttonLabel="Claim"
        onPress={() => open({ loader: ConfirmationLoader.PredictClaim, transactionType: TransactionType.predictClaim })}
      />
      <DeveloperButton
        title="Predict Withdraw"
        description="Trigger a Predict withdraw confirmation."
        buttonLabel="Withdraw"
        onPress={() =>
          open({ loader: ConfirmationLoader.CustomAmount, transactionType: TransactionType.predictWithdraw })
        }
      />
    </View>
  );
}

/** Shown only if the money account is available. */
export function MoneyConfirmations() {
  const tw = useTailwind();
  const { addTransactionBatchAndNavigate: open } = useAddTransactionBatch();
  // The two flags are independent, so one button can appear without the other. With both off, the
  // section is an empty view. Because the flags are read from the store, a change to them shows
  // without reopening the page.
  const isDepositOn = useSelector(selectMoneyAccountDepositEnabledFlag);
  const isWithdrawalOn = useSelector(selectMoneyAccountWithdrawEnabledFlag);
  // Both money confirmations use this loader, and the transaction type makes the difference
  // between them.
  const loader = ConfirmationLoader.CustomAmount;
  return (
    <View style={tw('gap-8')}>
      {isDepositOn ? (
        <DeveloperButton
          title="Money Account Deposit"
          description="Trigger a Money Account deposit confirmation."
          buttonLabel="Deposit"
          onPress={() => open({ loader, transactionType: TransactionType.moneyAccountDeposit })}
          testID={ConfirmationsDeveloperOptionsTestIds.MONEY_ACCOUNT_DEPOSIT_BUTTON}
        />
      ) : null}
      {isWithdrawalOn ? (
        <DeveloperButton
          title="Money Account Withdraw"
          description="Trigger a Money Account withdraw confirmation."
          buttonLabel="Withdraw"
          onPress={() => open({ loader, transactionType: TransactionType.moneyAccountWithdraw })}
          testID={ConfirmationsDeveloperOptionsTestIds.MONEY_ACCOUNT_WITHDRAW_BUTTON}
        />
      ) : null}
    </View>
  );
}
