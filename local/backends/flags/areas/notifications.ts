export const notificationsFlags = {
  assetsNotificationsEnabled: true,
  prePushPromptEnabled: { enabled: true, minimumVersion: '1.0.0' },
};
