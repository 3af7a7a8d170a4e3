import { PredictEventValues } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectPredictDepositWalletWithdrawEnabledFlag } from '~/selectors/featureFlagController/predict';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import { accountStateQuery } from '../money/accountKind';
import { usePredictAddress } from '../queries/selectedAccount';

/** Starts a withdrawal, or reports that withdrawals from this kind of trading wallet are paused. */
export function useWithdrawPress(onDepositWalletWithdrawPress?: () => void): (() => void) | undefined {
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const mayLeaveDepositWallet = useSelector(selectPredictDepositWalletWithdrawEnabledFlag);
  const address = usePredictAddress();
  const { withdraw } = MONEY_FLOWS;
  const { data: account, refetch } = useQuery({
    ...accountStateQuery(address),
    enabled: withdraw !== undefined && Boolean(address),
  });
  if (!withdraw) return undefined;
  return () =>
    void executeGuardedAction(
      async () => {
        // If the kind of wallet cannot be read, the withdrawal fails for the same reason and shows the error.
        const isPaused = !mayLeaveDepositWallet && (account ?? (await refetch()).data)?.walletType === 'deposit-wallet';
        if (isPaused) onDepositWalletWithdrawPress?.();
        else await withdraw();
      },
      { attemptedAction: PredictEventValues.ATTEMPTED_ACTION.WITHDRAW, takesMoneyOut: true },
    );
}
