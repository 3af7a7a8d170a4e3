export const notificationsFlags = {
  assetsNotificationsEnabled: true,
};
