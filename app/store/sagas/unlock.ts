import { withTimeLimit } from '@nembra/controller-host';
import { call, select } from 'redux-saga/effects';
import { OUTDATED_CHECK_LIMIT_MS } from '~/constants/authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectExistingUser } from '~/selectors/user';
import { MIGRATION_ERROR_HAPPENED, readText, StateNotice } from '../persistence';
import type { WalletServices } from './services';

/** Opens the wallet at start if the phone's owner can be asked, and else shows where to go on. */
export function* requestAuthOnAppStart(services: WalletServices) {
  const notice: string | undefined = yield readText(MIGRATION_ERROR_HAPPENED).catch(() => undefined);
  if (notice !== undefined && EngineHolder.state.KeyringController.vault) {
    const params = { isDamage: notice === StateNotice.Damaged };
    return resetTo({ name: RouteNames.VAULT_RECOVERY.MIGRATION_ERROR, params });
  }
  try {
    const isUnlocked: boolean = yield call(tryBiometricUnlock, services);
    if (isUnlocked) resetTo({ name: RouteNames.ONBOARDING.HOME_NAV });
  } catch {
    const isExistingUser: boolean = yield select(selectExistingUser);
    const hasWallet = isExistingUser || Boolean(EngineHolder.state.KeyringController.vault);
    resetTo({ name: hasWallet ? RouteNames.ONBOARDING.LOGIN : RouteNames.ONBOARDING.ROOT_NAV });
  }
}

/** Tells whether the wallet is open now. When the password was changed on another device, the user has to type the new one. */
export function* tryBiometricUnlock({ authentication }: WalletServices) {
  if (!authentication) throw new Error('Nothing can unlock the wallet');
  const check = authentication.checkIsSeedlessPasswordOutdated({ skipCache: true, captureSentryError: false });
  const isOutdated: boolean = yield withTimeLimit(check, OUTDATED_CHECK_LIMIT_MS, () => false);
  if (isOutdated) {
    resetTo({ name: RouteNames.ONBOARDING.REHYDRATE, params: { isSeedlessPasswordOutdated: true } });
    return false;
  }
  yield authentication.unlockWallet();
  // The user may have left again, and the wallet locked, before the unlock had come to its end.
  if (!EngineHolder.isUnlocked) throw new Error('The wallet was locked again');
  return true;
}

/** Replaces all that is open. Without a navigation there is nothing to replace. */
export function resetTo(route: ResetState['routes'][number]): void {
  NavigationHolder.navigation?.reset({ routes: [route] });
}
