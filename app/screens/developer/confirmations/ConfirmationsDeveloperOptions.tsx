import { useTailwind } from '@nembra/design-system';
import { TransactionType } from '@nembra/transaction-controller';
import { View } from 'react-native';
import { ConfirmationLoader } from '~/screens/Confirmations';
import { DeveloperButton } from './DeveloperButton';
import { useAddTransactionBatch } from './useAddTransactionBatch';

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
