import { useCallback } from 'react';
import { useDispatch } from 'react-redux';
import { setMoneyOnboardingSeen } from '~/actions/user';
import { useMoneyAccountDeposit } from '~/components/UI/MoneyAccount';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { mayUseMoneyAccount } from '../deposit/mayUseMoneyAccount';
import { startMoneyFlow } from '../deposit/startMoneyFlow';
import { openMoneyHome } from '../navigation';
import { type MoneyPostOnboardingRedirect, MoneyPostOnboardingRedirectType } from './redirectToOnboardingIfNeeded';

const FAILURE = '[Money Account] Failed to initiate deposit after onboarding';

/** Marks the introduction as seen, also when the user skips it, and continues to the screen they wanted. */
export function useFinishOnboarding() {
  const dispatch = useDispatch();
  const { initiateDeposit } = useMoneyAccountDeposit();
  const redirect = useParams<NonNullable<RouteParams[typeof RouteNames.MONEY.ONBOARDING]>>().postOnboardingRedirect as
    | MoneyPostOnboardingRedirect
    | undefined;
  const isForDeposit = redirect?.type === MoneyPostOnboardingRedirectType.DEPOSIT;
  const preferredPaymentToken = redirect?.preferredPaymentToken;

  const finish = useCallback(async () => {
    dispatch(setMoneyOnboardingSeen(true));
    if (!isForDeposit) return openMoneyHome();
    // Open the money home first: leaving the confirmation then returns there, not to the introduction.
    openMoneyHome();
    await startMoneyFlow(async () => {
      if (await mayUseMoneyAccount()) await initiateDeposit({ preferredPaymentToken });
    }, FAILURE);
  }, [dispatch, initiateDeposit, isForDeposit, preferredPaymentToken]);
  return { finish, isForDeposit };
}
