import type { Hex } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectMoneyEnableMoneyAccountFlag } from '~/selectors/featureFlagController/money';
import { selectIsMoneyOnboardingSeen } from '~/selectors/user';
import type { RootState } from '~/store/types';

export const MoneyPostOnboardingRedirectType = { DEPOSIT: 'deposit' } as const;

export type MoneyPostOnboardingRedirect = {
  type: (typeof MoneyPostOnboardingRedirectType)[keyof typeof MoneyPostOnboardingRedirectType];
  /** The token that should pay for the deposit. */
  preferredPaymentToken?: { address: Hex; chainId: Hex };
};

/** Whether the introduction must still be shown before any other money screen. */
export const selectIsMoneyOnboardingDue = (state: RootState): boolean =>
  !selectIsMoneyOnboardingSeen(state) && selectMoneyEnableMoneyAccountFlag(state);

/** Opens the introduction if it is due, and returns whether it did. The redirect follows at the introduction's end. */
export function redirectToOnboardingIfNeeded(params: {
  postOnboardingRedirect?: MoneyPostOnboardingRedirect;
}): boolean {
  if (!selectIsMoneyOnboardingDue(ReduxService.store.getState())) return false;
  NavigationHolder.navigation?.navigate(RouteNames.MONEY.ONBOARDING, params);
  return true;
}
