import type { UpdatableField } from '../types';
import type { BackupAndSyncAnalyticsEvent } from './analytics';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';

type Comparison<Value> = {
  context: BackupAndSyncContext;
  local: UpdatableField<Value> | undefined;
  stored: UpdatableField<Value> | undefined;
  isValid(value: unknown): boolean;
  /** Takes the stored value with its time: with the present one it would win over a later change on another phone. */
  apply(stored: UpdatableField<Value>): void;
  analytics?: { action: BackupAndSyncAnalyticsEvent; profileId: string };
};

/** Settles one field: the value that was chosen later counts. Tells whether the local one has to be stored. */
export function compareAndSyncMetadata<Value extends string | boolean>({
  context,
  local,
  stored,
  isValid,
  apply,
  analytics,
}: Comparison<Value>): boolean {
  if (local?.value === stored?.value) return false;
  if (!stored || !isValid(stored.value) || (local && !isNewer(stored, local))) return true;
  apply(stored);
  if (analytics) context.emitAnalyticsEventFn(analytics);
  return false;
}

/** Of two values of one moment every phone has to choose the same, or each would go on storing its own. */
function isNewer<Value extends string | boolean>(stored: UpdatableField<Value>, local: UpdatableField<Value>): boolean {
  if (stored.lastUpdatedAt !== local.lastUpdatedAt) return stored.lastUpdatedAt > local.lastUpdatedAt;
  return stored.value > local.value;
}
