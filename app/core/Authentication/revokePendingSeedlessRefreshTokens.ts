import { wait } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';

const DELAY_MS = 5000;

/** Revokes the old tokens of the social login, once the unlock has had its time. */
export async function revokePendingSeedlessRefreshTokens(): Promise<void> {
  await wait(DELAY_MS);
  // The Engine of now: one that has ended meanwhile would write its session over another's.
  await EngineHolder.context.SeedlessOnboardingController.revokePendingRefreshTokens();
}
