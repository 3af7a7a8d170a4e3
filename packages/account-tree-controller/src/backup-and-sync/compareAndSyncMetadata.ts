import type { UpdatableField } from '../types';
import type { BackupAndSyncAnalyticsEvent } from './analytics';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';

type Comparison<Value> = {
  context: BackupAndSyncContext;
  local: UpdatableField<Value> | undefined;
  stored: UpdatableField<Value> | undefined;
  isValid(value: unknown): boolean;
  /** Applies the stored value with its own time. The present time would override a later change of another phone. */
  apply(stored: UpdatableField<Value>): void;
  analytics?: { action: BackupAndSyncAnalyticsEvent; profileId: string };
};

/** Syncs one field: the later value wins. Returns whether the local value has to be stored. */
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

/**
 * Whether the stored value wins. For equal times the rule must be the same on every phone, or each would keep storing
 * its own value.
 */
function isNewer<Value extends string | boolean>(stored: UpdatableField<Value>, local: UpdatableField<Value>): boolean {
  if (stored.lastUpdatedAt !== local.lastUpdatedAt) return stored.lastUpdatedAt > local.lastUpdatedAt;
  return stored.value > local.value;
}
