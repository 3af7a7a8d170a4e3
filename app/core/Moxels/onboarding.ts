import { ReduxService } from '~/core/redux/ReduxService';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import type { AppStore } from '~/store/types';

export function isOnboardingComplete(): boolean {
  return selectCompletedOnboarding(ReduxService.store.getState());
}

let pendingWait: { store: AppStore; isOver: Promise<void> } | undefined;

/** Resolves once the user has a wallet, however long that takes. All callers share one subscription to the store. */
export async function ensureOnboardingComplete(): Promise<void> {
  if (isOnboardingComplete()) return;
  const { store } = ReduxService;
  if (pendingWait?.store !== store) {
    const isOver = new Promise<void>((resolve) => {
      const unsubscribe = store.subscribe(() => {
        if (!selectCompletedOnboarding(store.getState())) return;
        unsubscribe();
        resolve();
      });
    });
    pendingWait = { store, isOver };
  }
  await pendingWait.isOver;
}
