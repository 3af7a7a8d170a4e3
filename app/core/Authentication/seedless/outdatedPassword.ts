import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import type { LockOptions } from '../types';
import { isSocialLogin } from './vaults';

export type OutdatedPasswordCheck = {
  skipCache?: boolean;
  captureSentryError?: boolean;
  /** Receives the reason when the check could not be made. */
  onFailure?: (error: unknown) => void;
};

export async function checkIsSeedlessPasswordOutdated({
  skipCache = true,
  captureSentryError = false,
  onFailure,
}: OutdatedPasswordCheck = {}): Promise<boolean> {
  if (!isSocialLogin()) return false;
  try {
    return await EngineHolder.context.SeedlessOnboardingController.checkIsPasswordOutdated({ skipCache });
  } catch (error) {
    onFailure?.(error);
    if (captureSentryError) AppLogger.error(error, 'Error in checkIsSeedlessPasswordOutdated');
    else AppLogger.log('checkIsSeedlessPasswordOutdated', error);
    return false;
  }
}

export async function checkAndShowSeedlessPasswordOutdatedModal(
  isWanted: boolean,
  lockApp: (options: LockOptions) => Promise<void>,
): Promise<void> {
  if (!isWanted) return;
  if (!(await checkIsSeedlessPasswordOutdated({ skipCache: false, captureSentryError: true }))) return;
  const { navigation } = NavigationHolder;
  if (!navigation) return;
  const viewed = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.PASSWORD_OUTDATED_MODAL_VIEWED);
  analytics.trackEvent(viewed.addProperties({ category: 'App' }).build());
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('login.seedless_password_outdated_modal_title'),
    description: strings('login.seedless_password_outdated_modal_content'),
    primaryButtonLabel: strings('login.seedless_password_outdated_modal_confirm'),
    isInteractable: false,
    closeOnPrimaryButtonPress: true,
    onPrimaryButtonPress: () => {
      lockApp({ locked: true }).catch((error) =>
        AppLogger.error(error, 'The wallet with an old password was not locked'),
      );
    },
  });
}
