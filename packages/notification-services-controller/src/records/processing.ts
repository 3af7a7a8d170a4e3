import {
  type FeatureAnnouncement,
  type MoxelNotification,
  type PlatformNotification,
  type ProcessedNotification,
  type RawFeatureAnnouncement,
  type RawMoxelNotification,
  type RawNotification,
  type RawPlatformNotification,
  type RawWalletActivityNotification,
  TRIGGER_TYPES,
  type TriggerType,
  type WalletActivityNotification,
} from './types';

const LOCAL_TYPES: readonly TriggerType[] = [TRIGGER_TYPES.FEATURES_ANNOUNCEMENT, TRIGGER_TYPES.MOXEL];

/** The types that the notification service sends: wallet activity and product notifications. */
export const NOTIFICATION_API_TRIGGER_TYPES_SET: ReadonlySet<string> = new Set(
  Object.values(TRIGGER_TYPES).filter((type) => !LOCAL_TYPES.includes(type)),
);

/** Throws for a type that this version does not know. `readIds` are the notifications that were read on this phone. */
export function processNotification(raw: RawNotification, readIds: readonly string[] = []): ProcessedNotification {
  if (raw.type === TRIGGER_TYPES.FEATURES_ANNOUNCEMENT) {
    const processed = processFeatureAnnouncement(raw);
    return { ...processed, isRead: isFeatureAnnouncementRead(processed, readIds) };
  }
  if (raw.type === TRIGGER_TYPES.MOXEL) return processMoxelNotification(raw);
  if (NOTIFICATION_API_TRIGGER_TYPES_SET.has(raw.type)) return processAPINotifications(raw);
  throw new Error(`No processor found for notification kind ${(raw as { type: unknown }).type}`);
}

/** Returns undefined for a record that cannot be processed. */
export function safeProcessNotification(
  raw: RawNotification,
  readIds: readonly string[] = [],
): ProcessedNotification | undefined {
  try {
    return processNotification(raw, readIds);
  } catch {
    return undefined;
  }
}

/** Skips records that cannot be processed. */
export function processAndFilterNotifications(
  raws: readonly RawNotification[],
  readIds: readonly string[] = [],
): ProcessedNotification[] {
  return raws.flatMap((raw) => safeProcessNotification(raw, readIds) ?? []);
}

/** Creates a new record with its own id on each call. */
export function processMoxelNotification(raw: RawMoxelNotification): MoxelNotification {
  return {
    id: crypto.randomUUID(),
    notification_subtype: getNotificationSubtype(raw),
    readDate: raw.readDate,
    createdAt: new Date().toISOString(),
    isRead: false,
    type: raw.type,
    data: raw.data,
  };
}

export function processFeatureAnnouncement({ id, type, createdAt, data }: RawFeatureAnnouncement): FeatureAnnouncement {
  return { id, type, createdAt: toIsoDate(createdAt), isRead: false, data };
}

export function isFeatureAnnouncementRead({ id }: { id: string }, readIds: readonly string[]): boolean {
  return readIds.includes(id);
}

export function processAPINotifications(
  raw: RawWalletActivityNotification | RawPlatformNotification,
): WalletActivityNotification | PlatformNotification {
  const { unread, created_at: createdAt, ...fields } = raw;
  return { ...fields, isRead: !unread, createdAt: toIsoDate(createdAt) } as
    | WalletActivityNotification
    | PlatformNotification;
}

/** The subtype for analytics. Records of the notification service have one; for the others it is the type. */
export function getNotificationSubtype(notification: RawNotification | ProcessedNotification): string {
  const { type } = notification;
  if (type === TRIGGER_TYPES.MOXEL || !('notification_subtype' in notification)) return type;
  return notification.notification_subtype;
}

/** Whether it is about an on-chain event of the user's account. */
export function isOnChainNotification(
  notification: RawNotification | ProcessedNotification,
): notification is RawWalletActivityNotification | WalletActivityNotification {
  return notification.type !== TRIGGER_TYPES.PLATFORM && NOTIFICATION_API_TRIGGER_TYPES_SET.has(notification.type);
}

/** Newest first. */
export function sortNotifications<Listed extends { createdAt: string }>(notifications: readonly Listed[]): Listed[] {
  return [...notifications].sort((one, other) => Date.parse(other.createdAt) - Date.parse(one.createdAt));
}

/** Throws for an invalid date. */
function toIsoDate(text: string): string {
  return new Date(text).toISOString();
}
