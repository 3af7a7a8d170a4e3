import { type CardOnboardingProgress, CardProviderIds } from '@nembra/card-controller';
import { resetOnboardingState, setContactVerificationId, setOnboardingCountry, setOnboardingId } from '~/actions/card';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';

const { Baanx } = CardProviderIds;
const getStore = () => EngineHolder.context.CardController.onboardingStore;

/** Returns the progress of the application, even if it was begun before the app was closed. */
export async function readOnboardingProgress(): Promise<CardOnboardingProgress> {
  const { onboardingId, contactVerificationId, onboardingCountry } = ReduxService.store.getState().card;
  const kept = await getStore().get(Baanx);
  // A sign-in may have found a different application from the stored one.
  if (onboardingId && onboardingId !== kept?.onboardingId) {
    return {
      onboardingId,
      contactVerificationId: contactVerificationId ?? undefined,
      country: onboardingCountry ?? undefined,
    };
  }
  return kept ?? {};
}

/** Stores a step in the store, for the screens, and in secure storage, for the next run of the app. */
export async function keepOnboardingProgress(change: CardOnboardingProgress): Promise<void> {
  const { CardController } = EngineHolder.context;
  const { resetCount } = CardController;
  const progress = { ...(await readOnboardingProgress()), ...change };
  if (resetCount !== CardController.resetCount) return;
  const { dispatch } = ReduxService.store;
  dispatch(setOnboardingId(progress.onboardingId ?? null));
  dispatch(setContactVerificationId(progress.contactVerificationId ?? null));
  dispatch(setOnboardingCountry(progress.country ?? null));
  await getStore().set(Baanx, progress);
}

/** Called when the application is finished or starts again. */
export async function forgetOnboardingProgress(): Promise<void> {
  ReduxService.store.dispatch(resetOnboardingState());
  await getStore().remove(Baanx);
}
