export const ActionType = {
  SET_ALLOW_LOGIN_WITH_REMEMBER_ME: 'SET_ALLOW_LOGIN_WITH_REMEMBER_ME',
  SET_DATA_COLLECTION_FOR_MARKETING: 'SET_DATA_COLLECTION_FOR_MARKETING',
  SET_NFT_AUTO_DETECTION_MODAL_OPEN: 'SET_NFT_AUTO_DETECTION_MODAL_OPEN',
  SET_OS_AUTH_ENABLED: 'SET_OS_AUTH_ENABLED',
} as const;

export const setAllowLoginWithRememberMe = (enabled: boolean) =>
  ({ type: ActionType.SET_ALLOW_LOGIN_WITH_REMEMBER_ME, enabled }) as const;
/** `null` means that the user has not decided yet. */
export const setDataCollectionForMarketing = (enabled: boolean | null) =>
  ({ type: ActionType.SET_DATA_COLLECTION_FOR_MARKETING, enabled }) as const;
export const setNftAutoDetectionModalOpen = (open: boolean) =>
  ({ type: ActionType.SET_NFT_AUTO_DETECTION_MODAL_OPEN, open }) as const;
export const setOsAuthEnabled = (enabled: boolean) => ({ type: ActionType.SET_OS_AUTH_ENABLED, enabled }) as const;
