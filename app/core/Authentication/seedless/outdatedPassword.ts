import { withTimeLimit } from '@nembra/controller-host';
import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import type { LockOptions, OutdatedCheck } from '../types';
import { isSocialLogin } from './vaults';

export type OutdatedPasswordCheck = {
  skipCache?: boolean;
  captureSentryError?: boolean;
  /** Receives the reason when the check could not be made. */
  onFailure?: (error: unknown) => void;
};

const ANSWER_LIMIT_MS = 3000;

/** Resolves with the answer, or without one after three seconds. A later answer is added to the result. */
export async function askIsPasswordOutdated(
  options?: Pick<OutdatedPasswordCheck, 'captureSentryError'>,
): Promise<OutdatedCheck> {
  const check: OutdatedCheck = {};
  const onFailure = (error: unknown) => {
    if (isLoginEndedError(error)) check.endedLogin = error;
  };
  // After a password change elsewhere, the old password must stop working at once. So a "no" is always asked for again.
  // A "yes" is kept, because on a slow network it comes too late for the unlock that has asked.
  const { passwordOutdatedCache } = EngineHolder.context.SeedlessOnboardingController.state;
  const skipCache = !passwordOutdatedCache?.isExpiredPwd;
  const answer = checkIsSeedlessPasswordOutdated({ ...options, skipCache, onFailure }).then((isOutdated) => {
    check.isOutdated = isOutdated;
  });
  await withTimeLimit(answer, ANSWER_LIMIT_MS, () => undefined);
  return check;
}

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
