export const storageTexts = {
  device_full_alert: 'Your phone is out of storage. Free some space so that Vornel can save your changes.',
} as const;
