/*
 * Joins the states of all kinds into one table keyed by trigger type, and builds rows and pages
 * from it. Each lookup goes through findState, so a type without a state gives false or undefined
 * instead of an error. Building runs inside attempt, because stored records may lack the data that
 * a state reads.
 */
import {
  type ProcessedNotification,
  sortNotifications,
  TRIGGER_TYPES,
  type TriggerType,
} from '@nembra/notification-services-controller';
import { AppLogger } from '~/util/logger';
import { announcementState } from './announcement';
import { moxelState } from './moxel';
import { platformState } from './platform';
import type { NotificationMenuItemRecord, NotificationModalDetails, NotificationState, Wording } from './types';
import { walletActivityStates } from './walletActivity';

/** How to show each kind of notification. */
export const NotificationComponentState = {
  ...walletActivityStates,
  [TRIGGER_TYPES.PLATFORM]: platformState,
  [TRIGGER_TYPES.FEATURES_ANNOUNCEMENT]: announcementState,
  [TRIGGER_TYPES.MOXEL]: moxelState,
} satisfies Record<TriggerType, unknown> as unknown as Readonly<Record<TriggerType, NotificationState>>;

/**
 * The type may come from a stored record, so only own keys count: a type such as "toString" must
 * not find an inherited function.
 */
const findState = (type: TriggerType): NotificationState | undefined =>
  Object.hasOwn(NotificationComponentState, type) ? NotificationComponentState[type] : undefined;

export const hasNotificationComponents = (type: TriggerType): boolean => findState(type) !== undefined;
export const hasNotificationModal = (type: TriggerType): boolean => findState(type)?.createModalDetails !== undefined;
export const isValidNotificationComponent = (notification: ProcessedNotification): boolean =>
  findState(notification.type)?.guardFn(notification) ?? false;

/**
 * Undefined for a record that cannot be shown, for example one stored by an older version. Other records are not
 * affected.
 */
export function createMenuItem(
  notification: ProcessedNotification,
  wording: Wording,
): NotificationMenuItemRecord | undefined {
  return attempt(() => findState(notification.type)?.createMenuItem(notification, wording));
}

/**
 * Unlike a row, a page also needs the guard to accept the record. A kind without details gives
 * undefined as well.
 */
export function createModalDetails(notification: ProcessedNotification): NotificationModalDetails | undefined {
  if (!isValidNotificationComponent(notification)) return undefined;
  return attempt(() => findState(notification.type)?.createModalDetails?.(notification));
}

/** Removes duplicates, and sorts newest first. */
export function listOnce(notifications: readonly ProcessedNotification[]): ProcessedNotification[] {
  const ids = new Set<string>();
  // Set.add returns the set, which is truthy, so the first record of each id stays: a, b, a
  // becomes a, b.
  const first = notifications.filter(({ id }) => !ids.has(id) && ids.add(id));
  return sortNotifications(first);
}

/**
 * Logs the error and gives undefined, so that one broken record does not stop the caller's loop
 * over the others.
 */
function attempt<Result>(work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    AppLogger.log('A notification could not be shown', error);
    return undefined;
  }
}
