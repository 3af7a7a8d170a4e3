import { NOTIFICATION_SECTIONS } from '@nembra/notification-services-controller';
import { isObject } from '@nembra/primitives';
import { updateSection } from '~/actions/notificationServices';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { DEFAULT_TX_AMOUNT_LIMIT, TX_AMOUNT_THRESHOLDS } from './thresholds';

const { SOCIAL_AI } = NOTIFICATION_SECTIONS;

/** The user's notification settings for followed traders. Each change throws when it could not be stored. */
export function useNotificationPreferences() {
  const { preferences, isLoading, getSectionChannels } = useNotificationStoragePreferences();
  const stored = isObject(preferences?.[SOCIAL_AI]) ? preferences[SOCIAL_AI] : {};
  const muted = Array.isArray(stored.mutedTraderProfileIds) ? stored.mutedTraderProfileIds : [];
  return {
    ...getSectionChannels(SOCIAL_AI),
    isLoading,
    txAmountLimit: TX_AMOUNT_THRESHOLDS.find((value) => value === stored.txAmountLimit) ?? DEFAULT_TX_AMOUNT_LIMIT,
    isTraderMuted: (id: string): boolean => muted.includes(id),
    setEnabled: (isOn: boolean) =>
      updateSection(SOCIAL_AI, () => ({ pushNotificationsEnabled: isOn, inAppNotificationsEnabled: isOn })),
    setTxAmountLimit: (txAmountLimit: number) => updateSection(SOCIAL_AI, () => ({ txAmountLimit })),
    setTraderMuted: (id: string, isMuted: boolean) =>
      updateSection(SOCIAL_AI, ({ mutedTraderProfileIds: ids }) => {
        const others = Array.isArray(ids) ? ids.filter((other) => other !== id) : [];
        return { mutedTraderProfileIds: isMuted ? [...others, id] : others };
      }),
  };
}
