import type { AnalyticsProperties } from '~/util/analytics';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { AuthConnection } from './constants';

export const OAUTH_RESUME_OUTCOME = {
  SUCCESS: 'success',
  DISMISSED: 'dismissed',
  FAILED: 'failed',
  ABANDONED: 'abandoned',
  RESTARTED: 'process_restarted',
} as const;
export type OAuthResumeOutcome = (typeof OAUTH_RESUME_OUTCOME)[keyof typeof OAUTH_RESUME_OUTCOME];

const KEY = StorageKeyNames.SOCIAL_LOGIN_UNDER_WAY;

/** A login in the phone's browser. It is stored, to notice whether the app was killed meanwhile. */
type Lifecycle = {
  authConnection: AuthConnection;
  startedAt: number;
  backgroundedAt?: number;
  backgroundCount: number;
  backgroundMs: number;
};

let current: Lifecycle | undefined;

export function beginOAuthLifecycle(authConnection: AuthConnection): void {
  keep({ authConnection, startedAt: Date.now(), backgroundCount: 0, backgroundMs: 0 });
}

export const getOAuthLifecycleAuthConnection = (): AuthConnection | undefined => current?.authConnection;

/** Returns whether there was a login to record it for. */
export function recordOAuthBackgrounded(): boolean {
  if (!current) return false;
  keep({ ...current, backgroundedAt: Date.now(), backgroundCount: current.backgroundCount + 1 });
  return true;
}

export function recordOAuthResumed(): void {
  if (!current?.backgroundedAt) return;
  const { backgroundedAt, ...rest } = current;
  keep({ ...rest, backgroundMs: rest.backgroundMs + Math.max(0, Date.now() - backgroundedAt) });
}

export function getOAuthBackgroundAnalyticsProperties(outcome?: OAuthResumeOutcome): AnalyticsProperties {
  return { ...describe(current), ...(outcome && { resume_outcome: outcome }) };
}

/** Deletes the record of the login. Send the events about it first. */
export async function finalizeOAuthLifecycle(_outcome: OAuthResumeOutcome): Promise<void> {
  current = undefined;
  await KeyValueStorage.removeItem(KEY);
}

/** Whether the app was killed while the user was on a provider's page. Returns true only once. */
export async function detectOAuthProcessRestart(): Promise<{
  detected: boolean;
  authConnection?: AuthConnection;
  analyticsProperties?: AnalyticsProperties;
}> {
  const text = current ? undefined : await KeyValueStorage.getItem(KEY);
  if (!text) return { detected: false };
  await KeyValueStorage.removeItem(KEY);
  const left: Lifecycle = JSON.parse(text);
  const authConnection = Object.values(AuthConnection).find((connection) => connection === left.authConnection);
  const outcome = { resume_outcome: OAUTH_RESUME_OUTCOME.RESTARTED };
  return { detected: true, authConnection, analyticsProperties: { ...describe(left), ...outcome } };
}

function keep(lifecycle: Lifecycle): void {
  current = lifecycle;
  KeyValueStorage.setItemSync(KEY, JSON.stringify(lifecycle));
}

function describe(lifecycle: Lifecycle | undefined): AnalyticsProperties {
  if (!lifecycle) return {};
  return { background_count: lifecycle.backgroundCount, background_ms: lifecycle.backgroundMs };
}
