import { STORAGE_IDS } from '~/constants/notifications';
import { qxStorage } from './storage';

const DAY_MS = 86_400_000;
const { NOTIFICATIONS_SETTINGS } = STORAGE_IDS;

type Marks = {
  /** Until then the back end need not be asked anew. */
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
  // The clock may have gone back.
  return subscriptionExpiresAt <= Date.now() || subscriptionExpiresAt > Date.now() + DAY_MS;
}

/** Whoever has said no once is not asked again, and nothing is switched on behind their back. */
export async function setUserHasTurnedOffNotificationsOnce(): Promise<void> {
  mark({ hasTurnedOffOnce: true });
}

export const hasUserTurnedOffNotificationsOnce = (): boolean => readMarks().hasTurnedOffOnce === true;
