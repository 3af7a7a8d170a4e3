import { withTimeLimit } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';
import { ensureOnboardingComplete } from './onboarding';

/** After this time a Moxel starts even if no home screen was ever drawn. */
const LONGEST_HOLD_MS = 20_000;

let held: { isOver: Promise<void>; end(): void } | undefined;

/**
 * Delays the Moxels after an unlock, so that the home screen is drawn first: no Moxel starts meanwhile, and no data of
 * their accounts is read. The app's sagas call `hold` and `release`. Without screens there is no delay.
 */
export const homeRest = {
  hold(): void {
    if (held) return;
    let end = () => {};
    const isOver = new Promise<void>((resolve) => {
      end = resolve;
    });
    held = { isOver, end };
  },
  release(): void {
    held?.end();
    held = undefined;
  },
};

/**
 * Resolves once the user has a wallet and its home screen has been drawn. While the wallet is locked there is no
 * delay.
 */
export async function ensureMoxelsMayStart(): Promise<void> {
  await ensureOnboardingComplete();
  const rest = held;
  if (!rest || !EngineHolder.isUnlocked) return;
  await withTimeLimit(rest.isOver, LONGEST_HOLD_MS, () => {
    // Nothing will call `release`, and each further request would wait as long.
    if (held === rest && EngineHolder.isUnlocked) homeRest.release();
  });
}
