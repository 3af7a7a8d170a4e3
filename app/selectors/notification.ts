import type { RootState } from '~/store/types';

export const selectCurrentNotification = (state: RootState) => state.notification.notifications[0];
