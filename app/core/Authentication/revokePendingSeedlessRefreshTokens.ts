import { wait } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';

const DELAY_MS = 5000;

/** Revokes the old tokens of the social login, some time after the unlock. */
export async function revokePendingSeedlessRefreshTokens(): Promise<void> {
  await wait(DELAY_MS);
  // EngineHolder is read after the wait: a replaced Engine would write its session over the current one.
  await EngineHolder.context.SeedlessOnboardingController.revokePendingRefreshTokens();
}
