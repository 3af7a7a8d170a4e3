/**
 * Names the events that a sync reports and turns an action into the payload for the
 * `onBackupAndSyncEvent` callback, with snake_case keys and one fixed feature name.
 */
export const BackupAndSyncAnalyticsEvent = {
  WalletRenamed: 'wallet_renamed',
  GroupAdded: 'group_added',
  GroupRenamed: 'group_renamed',
  GroupHiddenStatusChanged: 'group_hidden_status_changed',
  GroupPinnedStatusChanged: 'group_pinned_status_changed',
  LegacySyncingDone: 'legacy_syncing_done',
  LegacyGroupAddedFromAccount: 'legacy_group_added_from_account',
  LegacyGroupRenamed: 'legacy_group_renamed',
} as const;
export type BackupAndSyncAnalyticsEvent =
  (typeof BackupAndSyncAnalyticsEvent)[keyof typeof BackupAndSyncAnalyticsEvent];

export type BackupAndSyncAction = {
  action: BackupAndSyncAnalyticsEvent;
  profileId: string;
  additionalDescription?: string;
};

export type BackupAndSyncEventProperties = ReturnType<typeof formatAnalyticsEvent>;

/**
 * An undefined or empty `additionalDescription` adds no key at all, because spreading a falsy
 * value adds nothing to the object.
 */
export function formatAnalyticsEvent({ action, profileId, additionalDescription }: BackupAndSyncAction) {
  return {
    feature_name: 'Multichain Account Syncing',
    action,
    profile_id: profileId,
    ...(additionalDescription && { additional_description: additionalDescription }),
  };
}
