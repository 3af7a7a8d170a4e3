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
/** While choices are on their way to the server: what returns when the last one does not arrive. */
let held: Held | undefined;
let sending: Promise<unknown> = Promise.resolve();

/**
 * Keeps the user's choice, and brings it to the server of a social login. Fails when the server could not be told: the
 * choice holds on this phone, and is sent again at the next login and the next visit to the settings. With
 * `mustReachServer` the former one returns instead.
 */
export async function setMarketingConsent(isGiven: boolean, { mustReachServer = false } = {}): Promise<void> {
  const { store } = ReduxService;
  choices += 1;
  const choice = choices;
  const former = readHeld();
  store.dispatch(setDataCollectionForMarketing(isGiven));
  if (!selectSeedlessOnboardingLoginFlow(store.getState())) return;
  // Before the request, which the end of the app may cut off.
  markUnsent();
  held = mustReachServer ? (held ?? former) : readHeld();
  try {
    await sendChoice();
    held = choice === choices ? undefined : { consent: isGiven, unsentMark: null };
  } catch (error) {
    if (choice === choices) {
      if (mustReachServer && held) {
        store.dispatch(setDataCollectionForMarketing(held.consent));
        // The server may not have heard of the former choice either, and would bring back the one before it.
        // One that was made anew is still to be told: what lay between may have arrived without an answer.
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

/** For what ends marketing with it. Unlike this phone, the server may still hold an earlier consent. */
export async function withdrawMarketingConsent(): Promise<void> {
  const state = ReduxService.store.getState();
  if (selectMarketingConsent(state) || selectSeedlessOnboardingLoginFlow(state)) await setMarketingConsent(false);
}

/** Takes over what was chosen on another device. What this phone has still to say comes first. */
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
    // An answer from before the user's last choice would overrule it.
    if (asked === choices) store.dispatch(setDataCollectionForMarketing(isOptedIn));
  } catch (error) {
    AppLogger.error(error, 'The choice about news could not be brought up to date');
  }
}

/** Tells the login's server what it has not heard yet, such as what was said before there was a login. */
export async function sendPendingMarketingConsent(): Promise<void> {
  if (isUnsent() && selectSeedlessOnboardingLoginFlow(ReduxService.store.getState())) await sendChoice();
}

const isUnsent = () => Boolean(ReduxService.store.getState().onboarding.pendingSocialLoginMarketingConsentBackfill);

function markUnsent(): void {
  const { store } = ReduxService;
  const connection = selectSeedlessOnboardingAuthConnection(store.getState()) ?? 'unknown';
  store.dispatch(setPendingSocialLoginMarketingConsentBackfill(connection));
}

/** One request after the other, each with the choice that holds by then: the last one to arrive is the last one made. */
function sendChoice(): Promise<void> {
  const send = async () => {
    // Whoever was before in the line has sent it.
    if (!isUnsent()) return;
    const { store } = ReduxService;
    const sent = choices;
    const consent = selectMarketingConsent(store.getState());
    if (consent !== null) await oauthService.updateMarketingOptInStatus(consent);
    if (sent === choices) store.dispatch(setPendingSocialLoginMarketingConsentBackfill(null));
  };
  const result = sending.then(send, send);
  sending = result.catch(() => undefined);
  return result;
}
