import { all, call, put, select, take } from 'redux-saga/effects';
import { NavigationActionType } from '~/actions/navigation';
import { setCompletedOnboarding } from '~/actions/onboarding';
import {
  passwordSet,
  type retryStartup,
  setAppServicesReady,
  setExistingUser,
  startupFailed,
  UserActionType,
} from '~/actions/user';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { lacksVaultBackup, VAULT_BACKUP_KEY } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { fileStorage } from '~/platform/file-storage';
import type { StartupFailure, UserState } from '~/reducers/user/types';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import { AppLogger } from '~/util/logger';
import { createLandingState } from '~/util/navigation/createLandingState';
import { inTime, persistKeyOf, toStorageFileName } from '../persistence';
import type { RootState } from '../types';
import type { WalletServices } from './services';
import { requestAuthOnAppStart, resetTo } from './unlock';

const KEYS_FILE = toStorageFileName(persistKeyOf('KeyringController'));
const IMPORT_OF_PHRASE = { onboardingType: 'srp', existing: 'true' };

/** Starts the app: the Engine, then the services that need it, then the login. */
export function* startAppServices(services: WalletServices) {
  log('startup.waiting');
  yield all([take(UserActionType.ON_PERSISTED_DATA_LOADED), take(NavigationActionType.ON_NAVIGATION_READY)]);
  log('startup.inputs.ready');
  const isNew: boolean = yield call(isPhoneNew);
  if (isNew) {
    // Show onboarding to new users before the Engine is built, which takes long. Their first action waits for it.
    resetTo({ name: RouteNames.ONBOARDING.ROOT_NAV });
    yield untilDrawn();
  }
  const erased: StartupFailure | undefined = yield call(startEngine);
  yield call(finishErasing, services);

  attempt('The deep links', () => services.deeplinks?.start());
  attempt('The links that arrive', () => AppStateEventProcessor.start());

  log('services.ready', { path: 'normal' });
  yield put(setAppServicesReady());
  yield untilDrawn();
  if (erased) {
    // A social login is chosen on the landing screen.
    const way = erased === 'social-vault-lost' ? undefined : IMPORT_OF_PHRASE;
    NavigationHolder.navigation?.reset(createLandingState({ delete: true, ...way }));
  } else if (!isLandingOpen()) yield call(requestAuthOnAppStart, services);
}

/** Whether the phone has no wallet. Checks the files, because the settings can be lost while the keys still exist. */
function* isPhoneNew() {
  const { existingUser, isErasing }: UserState = yield select(({ user }: RootState) => user);
  // Finish an interrupted erasure first, or it could delete a new wallet.
  if (existingUser || isErasing) return false;
  const names: string[] | undefined = yield inTime(fileStorage.list(), 'The list of files').catch(() => undefined);
  return names !== undefined && !names.some((name) => name.endsWith(KEYS_FILE) || name.startsWith(VAULT_BACKUP_KEY));
}

function isLandingOpen(): boolean {
  return NavigationHolder.navigation?.getRootState()?.routes[0]?.name === RouteNames.ONBOARDING.ROOT_NAV;
}

function untilDrawn(): Promise<unknown> {
  return new Promise((resolve) => requestAnimationFrame(resolve));
}

/**
 * Starts the Engine. After a failure it waits until the user retries, because no screen works without it. If the user
 * erased the wallet meanwhile, returns the failure that was the reason.
 */
function* startEngine() {
  let erased: StartupFailure | undefined;
  while (true) {
    log('engine.start.begin');
    const engineStarted: boolean = yield EngineService.start();
    log('engine.start.end', { engineStarted });
    const hasRestoredVault = engineStarted && Boolean(EngineHolder.state.KeyringController.vault);
    log('engine.context.checked', { hasRestoredVault });
    if (hasRestoredVault) yield call(recogniseUser);
    if (engineStarted) return erased;
    log('services.blocked', { reason: 'engine-failed' });
    const failure = EngineService.startupFailure;
    yield put(startupFailed(failure));
    const retry: ReturnType<typeof retryStartup> = yield take(UserActionType.RETRY_STARTUP);
    erased = retry.wasErased ? failure : undefined;
  }
}

/**
 * Marks onboarding as complete and the password as set if there is a vault, because the settings can be lost. Without a
 * set password, the home screen would ask for a backup even after it was made.
 */
export function* recogniseUser() {
  const hasCompletedOnboarding: boolean = yield select(selectCompletedOnboarding);
  const { existingUser, passwordSet: isPasswordSet }: UserState = yield select(({ user }: RootState) => user);
  if (!hasCompletedOnboarding) yield put(setCompletedOnboarding(true));
  if (!existingUser) yield put(setExistingUser(true));
  if (!isPasswordSet) yield put(passwordSet());
}

/** Finishes an erasure of the wallet that the end of the app interrupted. */
function* finishErasing({ authentication }: WalletServices) {
  const { isErasing }: UserState = yield select(({ user }: RootState) => user);
  if (!isErasing || EngineHolder.state.KeyringController.vault) return;
  try {
    // An erasure deletes the backup before the vault. If there is a backup, it belongs to a later wallet: keep it.
    const hasNoKeys: boolean = yield inTime(lacksVaultBackup(), 'lacksVaultBackup()');
    if (hasNoKeys) yield authentication?.deleteWallet?.();
  } catch (error) {
    AppLogger.error(error, 'What was left of an erased wallet could not be removed');
  }
}

// The wallet opens even if this fails.
function attempt(name: string, start: () => void): void {
  try {
    start();
  } catch (error) {
    AppLogger.error(error, `${name} could not be started`);
  }
}

function log(step: string, ...details: object[]): void {
  AppLogger.log(`[StartupTrace] ${step}`, ...details);
}
