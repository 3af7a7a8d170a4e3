import { fileStorage } from '~/platform/file-storage';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const ANALYTICS_STATE_FILE = 'persist-AnalyticsController';

/** "unknown" means that the user has not been asked yet: reports are kept, and sent if the user agrees. */
export type MetricsConsent = 'given' | 'refused' | 'unknown';

let consent: MetricsConsent = 'unknown';
const listeners = new Set<(consent: MetricsConsent) => void>();

export function getCachedConsent(): MetricsConsent {
  return consent;
}

/** Must be called whenever the user changes the choice. */
export function updateCachedConsent(isGiven: boolean): void {
  setConsent(isGiven ? 'given' : 'refused');
}

export function onConsentChange(listener: (consent: MetricsConsent) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Reads the stored choice and applies it. */
export async function hasMetricsConsent(): Promise<boolean> {
  const optedIn = await readOptedIn();
  // Read this after the await: the user may have refused in the meantime.
  const choice = KeyValueStorage.getItemSync(StorageKeyNames.METRICS_OPT_IN);
  const isGiven = choice !== StorageKeyNames.DENIED && (optedIn ?? choice === StorageKeyNames.AGREED);
  // The controller's state also says "no" for a user who has not been asked.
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
