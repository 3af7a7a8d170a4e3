/** Keys and values of the key-value storage. They are on people's phones: add, never change. */
export const StorageKeyNames = {
  ANALYTICS_ID: 'analyticsId',
  LOCALE: 'locale',
} as const;
