import { Mutex } from '@nembra/controller-host';
import { setPendingSocialLoginMarketingConsentBackfill } from '~/actions/onboarding';
import { setDataCollectionForMarketing } from '~/actions/security';
import { oauthService } from '~/core/OAuthService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectMarketingConsent } from '~/selectors/attribution';
import {
  selectSeedlessOnboardingAuthConnection,
  selectSeedlessOnboardingLoginFlow,
} from '~/selectors/seedlessOnboardingController';
import { AppLogger } from '~/util/logger';

type Held = { consent: boolean | null; unsentMark: string | null };

let choices = 0;
/** While choices are being sent: the consent that is restored if the last one does not arrive. */
let held: Held | undefined;
const turns = new Mutex();

/**
 * Stores the user's choice, and sends it to the server of a social login. Throws if the server could not be reached:
 * the choice is kept on this phone and sent again at the next login and the next visit to the settings. With
 * `mustReachServer` the previous choice is restored instead.
 */
export async function setMarketingConsent(isGiven: boolean, { mustReachServer = false } = {}): Promise<void> {
  const { store } = ReduxService;
  choices += 1;
  const choice = choices;
  const former = readHeld();
  store.dispatch(setDataCollectionForMarketing(isGiven));
  if (!selectSeedlessOnboardingLoginFlow(store.getState())) return;
  // Marked before the request, which may be cut off by the end of the app.
  markUnsent();
  held = mustReachServer ? (held ?? former) : readHeld();
  try {
    await sendChoice();
    held = choice === choices ? undefined : { consent: isGiven, unsentMark: null };
  } catch (error) {
    if (choice === choices) {
      if (mustReachServer && held) {
        store.dispatch(setDataCollectionForMarketing(held.consent));
        // The previous choice may not have reached the server either, so its mark is restored with it. If the same
        // choice was made again, it still has to be sent: a choice in between may have arrived without an answer.
        if (held.consent !== isGiven) store.dispatch(setPendingSocialLoginMarketingConsentBackfill(held.unsentMark));
      }
      held = undefined;
    }
    throw error;
  }
}

function readHeld(): Held {
  const state = ReduxService.store.getState();
  const { pendingSocialLoginMarketingConsentBackfill: unsentMark = null } = state.onboarding;
  return { consent: selectMarketingConsent(state), unsentMark };
}

/** For settings that also end marketing. The server may still hold an earlier consent that this phone does not know. */
export async function withdrawMarketingConsent(): Promise<void> {
  const state = ReduxService.store.getState();
  if (selectMarketingConsent(state) || selectSeedlessOnboardingLoginFlow(state)) await setMarketingConsent(false);
}

/** Adopts a choice that was made on another device. A choice of this phone that is still unsent is sent first. */
export async function refreshMarketingConsent(): Promise<void> {
  const { store } = ReduxService;
  if (!selectSeedlessOnboardingLoginFlow(store.getState())) return;
  try {
    if (isUnsent()) {
      await sendChoice();
      return;
    }
    const asked = choices;
    const { is_opt_in: isOptedIn } = await oauthService.getMarketingOptInStatus();
    // An answer that was requested before the user's last choice would override it.
    if (asked === choices) store.dispatch(setDataCollectionForMarketing(isOptedIn));
  } catch (error) {
    AppLogger.error(error, 'The choice about news could not be brought up to date');
  }
}

/** Sends the login's server a choice that it does not know yet, for example one from before the login. */
export async function sendPendingMarketingConsent(): Promise<void> {
  if (isUnsent() && selectSeedlessOnboardingLoginFlow(ReduxService.store.getState())) await sendChoice();
}

const isUnsent = () => Boolean(ReduxService.store.getState().onboarding.pendingSocialLoginMarketingConsentBackfill);

function markUnsent(): void {
  const { store } = ReduxService;
  const connection = selectSeedlessOnboardingAuthConnection(store.getState()) ?? 'unknown';
  store.dispatch(setPendingSocialLoginMarketingConsentBackfill(connection));
}

/** Requests run one after the other, each with the current choice, so the last one to arrive is the last choice. */
function sendChoice(): Promise<void> {
  return turns.run(async () => {
    // An earlier request in the queue has already sent it.
    if (!isUnsent()) return;
    const { store } = ReduxService;
    const sent = choices;
    const consent = selectMarketingConsent(store.getState());
    if (consent !== null) await oauthService.updateMarketingOptInStatus(consent);
    if (sent === choices) store.dispatch(setPendingSocialLoginMarketingConsentBackfill(null));
  });
}
