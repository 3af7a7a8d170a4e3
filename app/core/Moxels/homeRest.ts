import { withTimeLimit } from '@nembra/controller-host';
import { EngineHolder } from '~/core/Engine/holder';
import { ensureOnboardingComplete } from './onboarding';

/** Whoever waits for a Moxel gets it then, even if no home was ever drawn. */
const LONGEST_HOLD_MS = 20_000;

let held: { isOver: Promise<void>; end(): void } | undefined;

/**
 * The first moments after an unlock belong to the home: no Moxel starts in them, and so nothing is read of the accounts that
 * Moxels keep. The app's sagas say when they begin and end. Where nothing is drawn, nothing is held.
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

/** Resolves once the user has a wallet, and its home has been drawn in peace. A locked wallet has none to disturb. */
export async function ensureMoxelsMayStart(): Promise<void> {
  await ensureOnboardingComplete();
  const rest = held;
  if (!rest || !EngineHolder.isUnlocked) return;
  await withTimeLimit(rest.isOver, LONGEST_HOLD_MS, () => {
    // Nobody is coming to end it, and each further request would wait as long.
    if (held === rest && EngineHolder.isUnlocked) homeRest.release();
  });
}
