import { call, select } from 'redux-saga/effects';
import type { OutdatedCheck } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectExistingUser } from '~/selectors/user';
import { MIGRATION_ERROR_HAPPENED, readText, StateNotice } from '../persistence';
import type { WalletServices } from './services';

/** Tries to unlock with the phone's biometrics at the start. If that fails, opens the login or the onboarding. */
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

/**
 * Returns whether the wallet is open. If its password was changed on another device, the user has to type the new
 * one.
 */
export function* tryBiometricUnlock({ authentication }: WalletServices) {
  if (!authentication) throw new Error('Nothing can unlock the wallet');
  const outdatedCheck: OutdatedCheck = yield authentication.askIsPasswordOutdated();
  if (outdatedCheck.isOutdated) {
    resetTo({ name: RouteNames.ONBOARDING.REHYDRATE, params: { isSeedlessPasswordOutdated: true } });
    return false;
  }
  yield authentication.unlockWallet({ outdatedCheck });
  // The user may have left the app during the unlock, and the wallet may be locked again.
  if (!EngineHolder.isUnlocked) throw new Error('The wallet was locked again');
  return true;
}

/** Replaces all open screens. Does nothing before the navigation exists. */
export function resetTo(route: ResetState['routes'][number]): void {
  NavigationHolder.navigation?.reset({ routes: [route] });
}
