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
  /** With what the deposit shall be paid. */
  preferredPaymentToken?: { address: Hex; chainId: Hex };
};

/** Whoever has not seen the introduction gets it before anything else. */
export const selectIsMoneyOnboardingDue = (state: RootState): boolean =>
  !selectIsMoneyOnboardingSeen(state) && selectMoneyEnableMoneyAccountFlag(state);

/** Gives whether the user was sent to the introduction, which goes on with the redirect at its end. */
export function redirectToOnboardingIfNeeded(params: {
  postOnboardingRedirect?: MoneyPostOnboardingRedirect;
}): boolean {
  if (!selectIsMoneyOnboardingDue(ReduxService.store.getState())) return false;
  NavigationHolder.navigation?.navigate(RouteNames.MONEY.ONBOARDING, params);
  return true;
}
