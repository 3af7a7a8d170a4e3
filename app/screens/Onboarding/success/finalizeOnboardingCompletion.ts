/*
 * Does the last work of onboarding when the user leaves the success screen. Pending QR
 * provisioning is finished for any flow, whereas the rest belongs to setups: marking the home
 * screen's steps as eligible, reporting the completed setup and, after an import, looking for
 * further accounts. Calls that take time are started and not awaited, so the caller can navigate
 * at once.
 */
import { setWalletHomeOnboardingStepsEligible } from '~/actions/onboarding';
import { ONBOARDING_SUCCESS_FLOW, type OnboardingSuccessFlow } from '~/constants/onboarding';
import { discoverAccounts } from '~/core/AccountDiscovery';
import { KestlyticsEvents } from '~/core/Analytics';
import { finishQrSync, needsQrProvisioning } from '~/core/QrSync';
import { getWalletSetupAttributionPropsFromStore, selectMarketingConsent } from '~/selectors/attribution';
import { selectPrimaryHDKeyring } from '~/selectors/keyringController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { AppStore } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { trackOnboardingStep } from '../tracking/trackOnboarding';

const { IMPORT_FROM_SEED_PHRASE, REMINDER_BACKUP, SETTINGS_BACKUP } = ONBOARDING_SUCCESS_FLOW;

/** True at the end of a setup, false at the end of a later backup. */
export function shouldMarkWalletHomeOnboardingStepsEligible(successFlow: OnboardingSuccessFlow | undefined): boolean {
  // A list of exceptions: a flow added later counts as a setup unless it is named here, while
  // undefined never does.
  return successFlow !== undefined && successFlow !== REMINDER_BACKUP && successFlow !== SETTINGS_BACKUP;
}

/** The remaining work when the user leaves for the wallet. It is not awaited. */
export function finalizeOnboardingCompletion({
  successFlow,
  store,
}: {
  successFlow: OnboardingSuccessFlow;
  store: AppStore;
}) {
  // The account names of a wallet from another device are still missing.
  if (needsQrProvisioning()) void finishQrSync('onboarding_success');
  if (!shouldMarkWalletHomeOnboardingStepsEligible(successFlow)) return;
  // One snapshot, taken before the dispatch below, serves the event and the checks that follow.
  const state = store.getState();
  const isImport = successFlow === IMPORT_FROM_SEED_PHRASE;
  store.dispatch(setWalletHomeOnboardingStepsEligible(true));
  trackOnboardingStep(KestlyticsEvents.WALLET_SETUP_COMPLETED, {
    wallet_setup_type: isImport ? 'import' : 'new',
    account_type: state.onboarding.accountType,
    ...getWalletSetupAttributionPropsFromStore(selectMarketingConsent(state)),
  });

  // Discovery needs the id of the primary keyring. It is skipped for a new wallet, without such a
  // keyring, or when basic functionality is off.
  const entropySource = selectPrimaryHDKeyring(state)?.metadata.id;
  if (!isImport || !entropySource || !selectBasicFunctionalityEnabled(state)) return;
  // The user may already be in the wallet when this fails, so the error is logged and nothing is
  // shown.
  discoverAccounts(entropySource).catch((error) =>
    AppLogger.error(error, 'OnboardingSuccess: accounts could not be discovered'),
  );
}
