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
  return successFlow !== undefined && successFlow !== REMINDER_BACKUP && successFlow !== SETTINGS_BACKUP;
}

/** What is left to do when the user goes to the wallet. Nobody waits for it. */
export function finalizeOnboardingCompletion({
  successFlow,
  store,
}: {
  successFlow: OnboardingSuccessFlow;
  store: AppStore;
}) {
  // A wallet from another device still lacks its names.
  if (needsQrProvisioning()) void finishQrSync('onboarding_success');
  if (!shouldMarkWalletHomeOnboardingStepsEligible(successFlow)) return;
  const state = store.getState();
  const isImport = successFlow === IMPORT_FROM_SEED_PHRASE;
  store.dispatch(setWalletHomeOnboardingStepsEligible(true));
  trackOnboardingStep(KestlyticsEvents.WALLET_SETUP_COMPLETED, {
    wallet_setup_type: isImport ? 'import' : 'new',
    account_type: state.onboarding.accountType,
    ...getWalletSetupAttributionPropsFromStore(selectMarketingConsent(state)),
  });

  const entropySource = selectPrimaryHDKeyring(state)?.metadata.id;
  if (!isImport || !entropySource || !selectBasicFunctionalityEnabled(state)) return;
  discoverAccounts(entropySource).catch((error) =>
    AppLogger.error(error, 'OnboardingSuccess: accounts could not be discovered'),
  );
}
