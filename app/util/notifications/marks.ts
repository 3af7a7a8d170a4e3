import { STORAGE_IDS } from '~/constants/notifications';
import { qxStorage } from './storage';

const DAY_MS = 86_400_000;
const { NOTIFICATIONS_SETTINGS } = STORAGE_IDS;

type Marks = {
  /** The subscription need not be renewed before this time. */
  subscriptionExpiresAt?: number;
  hasTurnedOffOnce?: boolean;
};

const readMarks = () => qxStorage.getLocal(NOTIFICATIONS_SETTINGS) as Marks;
const mark = (marks: Marks) => qxStorage.saveLocal(NOTIFICATIONS_SETTINGS, { ...readMarks(), ...marks });

export async function updateNotificationSubscriptionExpiration(): Promise<void> {
  mark({ subscriptionExpiresAt: Date.now() + DAY_MS });
}

export function hasNotificationSubscriptionExpired(): boolean {
  const { subscriptionExpiresAt = 0 } = readMarks();
  // A time more than a day ahead means that the clock was set back.
  return subscriptionExpiresAt <= Date.now() || subscriptionExpiresAt > Date.now() + DAY_MS;
}

/**
 * Records that the user has turned notifications off. They are then neither asked again nor subscribed automatically.
 */
export async function setUserHasTurnedOffNotificationsOnce(): Promise<void> {
  mark({ hasTurnedOffOnce: true });
}

export const hasUserTurnedOffNotificationsOnce = (): boolean => readMarks().hasTurnedOffOnce === true;
