import { setLockTime } from '~/actions/settings';
import { passwordSet, passwordUnset } from '~/actions/user';
import { PASSCODE_NOT_SET_ERROR } from '~/constants/error';
import { DEFAULT_LOCK_TIMEOUT, NEVER_LOCK } from '~/constants/lockTimes';
import type { AccountType } from '~/constants/onboarding';
import { noteAccountSearch } from '~/core/AccountDiscovery';
import { KestlyticsEvents } from '~/core/Analytics';
import { Authentication, messageOf } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { showAlert } from '~/util/alert';
import { analytics } from '~/util/analytics';
import { captureException } from '~/util/errorReports';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { traceSetupError } from './tracking/journey';
import { trackOnboardingStep } from './tracking/trackOnboarding';

const REPORT_TAGS = {
  new: { view: 'ChoosePassword', context: 'Wallet creation failed - auto reported' },
  import: { view: 'ImportFromSecretRecoveryPhrase', context: 'Wallet import failed - auto reported' },
};

type Setup = {
  navigation: NavigationReference;
  type: keyof typeof REPORT_TAGS;
  /** The social login behind the wallet, if any. */
  accountType?: AccountType;
  /**
   * Called with a failure before which nothing was created. Returns whether the user can correct it on the same screen.
   */
  onRefused?: (error: unknown) => boolean;
};

export const hasVault = () => Boolean(Engine.context.KeyringController.state.vault);

/** Creates the phone's first wallet, and resolves to whether it exists. If not, the user has already seen an error. */
export async function setUpWallet(setup: Setup, makeWallet: () => Promise<void>): Promise<boolean> {
  // Neither the new vault nor the clean-up after a failure may ever replace existing keys.
  if (hasVault()) {
    showAlert({
      title: strings('onboarding.wallet_exists_title'),
      message: strings('onboarding.wallet_exists_message'),
    });
    setup.navigation.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
    return false;
  }
  try {
    await makeWallet();
  } catch (error) {
    if (!hasVault() && setup.onRefused?.(error)) return false;
    await removeHalfMadeWallet();
    handleFailure(setup, error);
    return false;
  }
  ReduxService.store.dispatch(passwordSet());
  ReduxService.store.dispatch(setLockTime(DEFAULT_LOCK_TIMEOUT));
  // The last setup screen starts the search for accounts. Noted here, so that it also runs if the app is locked or
  // closed before that.
  const [primary] = Engine.context.KeyringController.state.keyrings;
  if (setup.type === 'import' && primary) noteAccountSearch(primary.metadata.id);
  return true;
}

async function removeHalfMadeWallet(): Promise<void> {
  const steps = [
    () => Authentication.deleteWallet(),
    () => KeyValueStorage.removeItem(StorageKeyNames.SEED_PHRASE_HINTS),
  ];
  for (const step of steps) {
    await step().catch((error) => AppLogger.error(error, 'What was left of a failed setup could not be removed'));
  }
  ReduxService.store.dispatch(passwordUnset());
  ReduxService.store.dispatch(setLockTime(NEVER_LOCK));
}

function handleFailure({ navigation, type, accountType }: Setup, error: unknown): void {
  trackOnboardingStep(KestlyticsEvents.WALLET_SETUP_FAILURE, {
    wallet_setup_type: type,
    error_type: String(error),
    account_type: accountType,
  });
  traceSetupError(error);
  if (messageOf(error) === PASSCODE_NOT_SET_ERROR) {
    showAlert({
      title: strings('import_from_seed.passcode_title'),
      message: strings('import_from_seed.passcode_message'),
    });
    return;
  }
  const metricsEnabled = analytics.isEnabled();
  if (metricsEnabled) captureException(error, { tags: REPORT_TAGS[type] });
  navigation.reset({
    routes: [{ name: RouteNames.ONBOARDING.WALLET_CREATION_ERROR, params: { metricsEnabled, error, accountType } }],
  });
}
