import { select, take } from 'redux-saga/effects';
import { NavigationActionType } from '~/actions/navigation';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectExistingUser } from '~/selectors/user';
import { isUnlockAwaited } from './authStateMachine';
import { resetTo } from './unlock';

const { LOCK_SCREEN, MODAL, ONBOARDING, VAULT_RECOVERY } = RouteNames;

/** Routes that can be open while the wallet is locked. All others need an unlocked wallet. */
const OPEN_TO_ANYBODY: readonly unknown[] = [
  LOCK_SCREEN,
  ONBOARDING.LOGIN,
  ONBOARDING.REHYDRATE,
  ONBOARDING.ROOT_NAV,
  VAULT_RECOVERY.ROOT,
  VAULT_RECOVERY.MIGRATION_ERROR,
  MODAL.DELETE_WALLET,
];

/** Covers the wallet again if a screen opens while it is locked, for example by work that ends after the lock. */
export function* keepCovered() {
  while (true) {
    yield take(NavigationActionType.SET_CURRENT_ROUTE);
    if (EngineHolder.isUnlocked) continue;
    const hasWallet: boolean = yield select(selectExistingUser);
    const names = NavigationHolder.navigation?.getRootState()?.routes.flatMap(getNames) ?? [];
    const isExposed = hasWallet
      ? names.some((name) => !OPEN_TO_ANYBODY.includes(name))
      : names.includes(ONBOARDING.HOME_NAV);
    if (!isExposed || names.at(-1) === LOCK_SCREEN) continue;
    // Show the lock screen only while an unlock is being attempted. Otherwise it would never close.
    if (isUnlockAwaited()) NavigationHolder.navigation?.navigate(LOCK_SCREEN);
    else resetTo({ name: hasWallet ? ONBOARDING.LOGIN : ONBOARDING.ROOT_NAV });
  }
}

// Sheets of the login and of the wallet share one route, so compare the names within it.
function getNames({ name, params = {}, state }: ResetState['routes'][number]): unknown[] {
  if (name !== MODAL.ROOT_MODAL_FLOW) return [name];
  return state?.routes.map((sheet) => sheet.name) ?? ['screen' in params ? params.screen : name];
}
