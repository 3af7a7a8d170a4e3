import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

/** The user's last choice about analytics; undefined before the first choice. */
export function readStoredMetricsConsent(): boolean | undefined {
  const choice = KeyValueStorage.getItemSync(StorageKeyNames.METRICS_OPT_IN);
  return choice === undefined ? undefined : choice === StorageKeyNames.AGREED;
}

export function storeMetricsConsent(isGiven: boolean): Promise<void> {
  const choice = isGiven ? StorageKeyNames.AGREED : StorageKeyNames.DENIED;
  return KeyValueStorage.setItem(StorageKeyNames.METRICS_OPT_IN, choice);
}
