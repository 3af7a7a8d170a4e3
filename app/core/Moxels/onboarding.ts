import { ReduxService } from '~/core/redux/ReduxService';
import { selectCompletedOnboarding } from '~/selectors/onboarding';

export function isOnboardingComplete(): boolean {
  return selectCompletedOnboarding(ReduxService.store.getState());
}

let pendingWait: Promise<void> | undefined;

/** Resolves once the user has a wallet, however long that takes. All who wait share one look at the store. */
export async function ensureOnboardingComplete(): Promise<void> {
  if (isOnboardingComplete()) return;
  pendingWait ??= new Promise<void>((resolve) => {
    const unsubscribe = ReduxService.store.subscribe(() => {
      if (!isOnboardingComplete()) return;
      unsubscribe();
      pendingWait = undefined;
      resolve();
    });
  });
  await pendingWait;
}
