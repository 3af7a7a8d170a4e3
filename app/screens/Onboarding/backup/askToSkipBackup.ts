/*
 * Opens the sheet that warns about skipping the backup, and defines what follows each answer.
 * Confirming ends the journey and finishes the setup without a backup; cancelling is only tracked.
 */
import { AccountType, ONBOARDING_SUCCESS_FLOW } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { TraceName } from '~/util/trace';
import { finishSetup } from '../finishSetup';
import { endJourney } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import { createSkipBackupNavDetails } from './SkipAccountSecurityModal';

export function askToSkipBackup(navigation: NavigationReference): void {
  // `finishSetup` comes last because it resets the navigation state, which removes the sheet and
  // the backup screen beneath it.
  const onConfirm = () => {
    trackOnboardingStep(KestlyticsEvents.WALLET_SECURITY_SKIP_CONFIRMED);
    endJourney(TraceName.OnboardingNewSrpCreateWallet);
    finishSetup(navigation, ONBOARDING_SUCCESS_FLOW.NO_BACKED_UP_SRP, AccountType.Nembra);
  };
  const onCancel = () => trackOnboardingStep(KestlyticsEvents.WALLET_SECURITY_SKIP_CANCELED);
  navigation.navigate(...createSkipBackupNavDetails({ onConfirm, onCancel }));
  trackOnboardingStep(KestlyticsEvents.WALLET_SECURITY_SKIP_INITIATED);
}
