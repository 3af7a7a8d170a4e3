import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import { eventTracker } from '~/util/analytics';
import { captureException } from '~/util/errorReports';
import { AppLogger } from '~/util/logger';
import { isSocialLogin } from './vaults';

/** Brings the layout of the backup up to date. Never fails. */
export async function runSeedlessOnboardingMigrations(): Promise<void> {
  if (!isSocialLogin() || !selectCompletedOnboarding(ReduxService.store.getState())) return;
  const { SeedlessOnboardingController } = EngineHolder.context;
  const versionOf = () => SeedlessOnboardingController.state.migrationVersion;
  try {
    if (!(await SeedlessOnboardingController.runMigrations())) return;
    orLog('Failed to track seedless onboarding migration completion', () =>
      eventTracker.track(KestlyticsEvents.SEEDLESS_ONBOARDING_MIGRATION_COMPLETED, { migration_version: versionOf() }),
    );
  } catch (failure) {
    const error = failure instanceof Error ? failure : new Error(String(failure));
    orLog('Failed to track seedless onboarding migration failure', () =>
      eventTracker.track(KestlyticsEvents.SEEDLESS_ONBOARDING_MIGRATION_FAILED, {
        migration_version: versionOf(),
        error: failure instanceof Error ? failure.message : 'Unknown error',
      }),
    );
    orLog('Failed to capture seedless onboarding migration failure', () => captureException(error));
  }
}

function orLog(message: string, task: () => unknown): void {
  try {
    task();
  } catch (error) {
    AppLogger.log(message, error);
  }
}
