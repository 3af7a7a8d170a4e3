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

/** Takes money out of the venue, as far as the account's trading wallet allows it. */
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
        // What cannot be read now is told by the withdrawal, which reads it as well.
        const isPaused = !mayLeaveDepositWallet && (account ?? (await refetch()).data)?.walletType === 'deposit-wallet';
        if (isPaused) onDepositWalletWithdrawPress?.();
        else await withdraw();
      },
      { attemptedAction: PredictEventValues.ATTEMPTED_ACTION.WITHDRAW, takesMoneyOut: true },
    );
}
