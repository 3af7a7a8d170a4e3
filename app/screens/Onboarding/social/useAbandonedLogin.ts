/*
 * Follows a login while the user is away on a provider's page and gives up waiting for it after
 * the return. One effect runs once per mount and reports a login that an earlier run of the app
 * left open. The other listens to the app state: leaving during a login is recorded, and coming
 * back starts a countdown that ends in onAbandoned if the login is still running. The caller owns
 * both refs and changes them; this code only reads them.
 */
import { type RefObject, useEffect, useRef } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import {
  detectOAuthProcessRestart,
  finalizeOAuthLifecycle,
  getOAuthBackgroundAnalyticsProperties,
  getOAuthLifecycleAuthConnection,
  OAUTH_RESUME_OUTCOME,
  recordOAuthBackgrounded,
  recordOAuthResumed,
} from '~/core/OAuthService';
import { appState } from '~/platform/app-state';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { endTrace, TraceName } from '~/util/trace';
import { trackOnboardingStep } from '../tracking/trackOnboarding';

/**
 * Counted from the return to the foreground, not from the start of the login, so a slow provider
 * page costs the user no waiting time.
 */
const ABANDONED_AFTER_MS = 25_000;

const STEPS = [
  TraceName.OnboardingOAuthProviderLogin,
  TraceName.OnboardingOAuthBYOAServerGetAuthTokens,
  TraceName.OnboardingOAuthSeedlessAuthenticate,
];

type Options = { isRunning: RefObject<boolean>; isRehydration: RefObject<boolean>; onAbandoned: () => void };

/** Detects that the user has returned from a provider's page without a result, and stops waiting after a while. */
export function useAbandonedLogin({ isRunning, isRehydration, onAbandoned }: Options): void {
  // The countdown is set up in an effect that does not run again for a new callback, so it reads
  // the newest one through this ref.
  const latest = useRef(onAbandoned);
  latest.current = onAbandoned;

  useEffect(() => {
    // The service is loaded only if a login was under way, because this is the first screen of a new phone.
    if (!KeyValueStorage.getItemSync(StorageKeyNames.SOCIAL_LOGIN_UNDER_WAY)) return;
    detectOAuthProcessRestart()
      .then(({ detected, authConnection, analyticsProperties }) => {
        if (!detected || !authConnection) return;
        const properties = { auth_connection: authConnection, ...analyticsProperties };
        trackOnboardingStep(KestlyticsEvents.SOCIAL_LOGIN_ABANDONED, properties);
      })
      .catch((error) => AppLogger.log('An earlier login could not be looked up', error));
  }, []);

  useEffect(() => {
    let wasBackgrounded = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const describe = () => {
      const connection = getOAuthLifecycleAuthConnection();
      return connection && { auth_connection: connection, is_rehydration: String(isRehydration.current) };
    };
    const abandon = () => {
      // A login that ends by itself does not clear the timer, so a finished login has to be
      // filtered out here.
      if (!isRunning.current) return;
      for (const name of STEPS) endTrace({ name, data: { success: false, abandoned: true } });
      const login = describe();
      const outcome = getOAuthBackgroundAnalyticsProperties(OAUTH_RESUME_OUTCOME.ABANDONED);
      if (login) trackOnboardingStep(KestlyticsEvents.SOCIAL_LOGIN_ABANDONED, { ...login, ...outcome });
      // Not awaited and its failure is swallowed, so onAbandoned runs whatever happens to the
      // record.
      finalizeOAuthLifecycle(OAUTH_RESUME_OUTCOME.ABANDONED).catch(() => undefined);
      latest.current();
    };
    const stop = appState.subscribe((phase) => {
      if (phase === 'background' && isRunning.current) {
        wasBackgrounded = true;
        // Leaving again stops the countdown. Someone who returns, leaves after 10 seconds and
        // returns once more gets the full 25 seconds anew.
        clearTimeout(timer);
        const login = recordOAuthBackgrounded() && describe();
        if (!login) return;
        const properties = { ...login, ...getOAuthBackgroundAnalyticsProperties() };
        trackOnboardingStep(KestlyticsEvents.SOCIAL_LOGIN_BACKGROUNDED, properties);
      } else if (phase === 'active' && wasBackgrounded) {
        // Reset so that a later return counts only if a login was running when the app went to the
        // background again.
        wasBackgrounded = false;
        recordOAuthResumed();
        const login = describe();
        const properties = getOAuthBackgroundAnalyticsProperties();
        if (login) trackOnboardingStep(KestlyticsEvents.SOCIAL_LOGIN_RESUMED, { ...login, ...properties });
        clearTimeout(timer);
        timer = setTimeout(abandon, ABANDONED_AFTER_MS);
      }
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [isRunning, isRehydration]);
}
