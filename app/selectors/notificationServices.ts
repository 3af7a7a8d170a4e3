import {
  defaultState,
  getDefaultPushControllerState,
  type ProcessedNotification,
} from '@nembra/notification-services-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { hasTestOverrides } from '~/util/environment';
import { createGateSelector } from '~/util/remoteFeatureFlag';

export const PRE_PUSH_PROMPT_FLAG_KEY = 'prePushPromptEnabled';

const pushOff = getDefaultPushControllerState();

const selectServices = (state: RootState) =>
  state.engine.backgroundState.NotificationServicesController ?? defaultState;
const selectPush = (state: RootState) => state.engine.backgroundState.NotificationServicesPushController ?? pushOff;

export const selectIsNembraNotificationsEnabled = (state: RootState) =>
  selectServices(state).isNotificationServicesEnabled;
export const selectIsUpdatingNembraNotifications = (state: RootState) =>
  selectServices(state).isUpdatingNembraNotifications;
export const selectIsFetchingNembraNotifications = (state: RootState) =>
  selectServices(state).isFetchingNembraNotifications;
export const selectIsFeatureAnnouncementsEnabled = (state: RootState) =>
  selectServices(state).isFeatureAnnouncementsEnabled;

/** The notifications, newest first. */
export const getNotificationsList = (state: RootState): ProcessedNotification[] =>
  selectServices(state).nembraNotificationsList;
export const selectUnreadNotificationsCount = createSelector(
  [getNotificationsList],
  (list) => list.filter(({ isRead }) => !isRead).length,
);

export const selectIsNembraPushNotificationsEnabled = (state: RootState) => selectPush(state).isPushEnabled;
export const selectIsUpdatingPushNotifications = (state: RootState) => selectPush(state).isUpdatingFCMToken;

export const selectPrePushPromptEnabled = createGateSelector(PRE_PUSH_PROMPT_FLAG_KEY);
/** Like `isNotificationsFeatureEnabled`, for components that must render again when the flag changes. */
export const selectIsNotificationsFeatureEnabled = (state: RootState): boolean =>
  hasTestOverrides ||
  Boolean(state.engine.backgroundState.RemoteFeatureFlagController?.remoteFeatureFlags?.assetsNotificationsEnabled);

/** Null means that the user has not been asked yet, and does not count as consent. */
export const selectDataCollectionForMarketingEnabled = (state: RootState): boolean =>
  state.security.dataCollectionForMarketing === true;

/** Whether the phone has already asked the user to allow push notifications. */
export const selectPushNotificationOsPromptRequested = (state: RootState): boolean =>
  state.pushPermission.isOsPromptRequested;
export const selectIsPushPrePromptAnswered = (state: RootState): boolean => state.pushPermission.isPrePromptAnswered;
