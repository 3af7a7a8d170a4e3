/*
 * Holds security and privacy settings, where each handler takes the new value from its action and
 * returns only the setting it concerns.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { SecurityState } from './types';

/**
 * Null in dataCollectionForMarketing differs from false: until an action sets it, the state holds
 * neither a yes nor a no.
 */
export const initialState: SecurityState = {
  allowLoginWithRememberMe: false,
  dataCollectionForMarketing: null,
  isNFTAutoDetectionModalViewed: false,
  osAuthEnabled: true,
};

export const securityReducer = createSliceReducer<SecurityState, CreatedActions<typeof import('~/actions/security')>>(
  initialState,
  {
    SET_ALLOW_LOGIN_WITH_REMEMBER_ME: ({ enabled }) => ({ allowLoginWithRememberMe: enabled }),
    SET_DATA_COLLECTION_FOR_MARKETING: ({ enabled }) => ({ dataCollectionForMarketing: enabled }),
    SET_NFT_AUTO_DETECTION_MODAL_OPEN: ({ open }) => ({ isNFTAutoDetectionModalViewed: open }),
    SET_OS_AUTH_ENABLED: ({ enabled }) => ({ osAuthEnabled: enabled }),
  },
);
