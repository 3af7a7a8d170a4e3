import { fileStorage } from '~/platform/file-storage';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const ANALYTICS_STATE_FILE = 'persist-AnalyticsController';

/** "unknown": the user has not been asked yet, so what happens now may still be told later. */
export type MetricsConsent = 'given' | 'refused' | 'unknown';

let consent: MetricsConsent = 'unknown';
const listeners = new Set<(consent: MetricsConsent) => void>();

export function getCachedConsent(): MetricsConsent {
  return consent;
}

/** To be called with every choice of the user. */
export function updateCachedConsent(isGiven: boolean): void {
  setConsent(isGiven ? 'given' : 'refused');
}

export function onConsentChange(listener: (consent: MetricsConsent) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Reads the stored choice, and goes by it from now on. */
export async function hasMetricsConsent(): Promise<boolean> {
  const optedIn = await readOptedIn();
  // After the wait, or a refusal in the meantime would be overruled.
  const choice = KeyValueStorage.getItemSync(StorageKeyNames.METRICS_OPT_IN);
  const isGiven = choice !== StorageKeyNames.DENIED && (optedIn ?? choice === StorageKeyNames.AGREED);
  // The wallet also stores "no" for a user who has not been asked.
  if (isGiven) setConsent('given');
  else setConsent(choice === StorageKeyNames.DENIED ? 'refused' : 'unknown');
  return isGiven;
}

async function readOptedIn(): Promise<boolean | undefined> {
  try {
    const { optedIn } = JSON.parse((await fileStorage.read(ANALYTICS_STATE_FILE)) ?? '{}');
    return typeof optedIn === 'boolean' ? optedIn : undefined;
  } catch {
    return undefined;
  }
}

function setConsent(newConsent: MetricsConsent): void {
  if (newConsent === consent) return;
  consent = newConsent;
  for (const listener of listeners) listener(consent);
}
