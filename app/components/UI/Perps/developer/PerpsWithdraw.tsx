import { DeveloperButton } from '~/screens/developer';
import { ConfirmationsDeveloperOptionsTestIds } from '~/screens/developer/testIds';
import { PerpsConnectionProvider } from '../providers/PerpsConnectionProvider';
import { usePerpsTrading } from '../trading/usePerpsTrading';

/** Opens the withdrawal directly, without the perps screens. */
export const PerpsWithdraw = () => (
  <PerpsConnectionProvider suppressErrorView>
    <WithdrawButton />
  </PerpsConnectionProvider>
);

function WithdrawButton() {
  const { withdrawWithConfirmation } = usePerpsTrading();
  return (
    <DeveloperButton
      title="Perps Withdraw"
      description="Trigger a Perps withdraw confirmation."
      buttonLabel="Withdraw"
      onPress={() => void withdrawWithConfirmation()}
      testID={ConfirmationsDeveloperOptionsTestIds.PERPS_WITHDRAW_BUTTON}
    />
  );
}
