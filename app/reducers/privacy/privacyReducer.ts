import type { forgetBrowser } from '~/actions/browser';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { PrivacyState } from './types';

const initialState: PrivacyState = { approvedHosts: {}, revealSRPTimestamps: [] };

export const privacyReducer = createSliceReducer<
  PrivacyState,
  CreatedActions<typeof import('~/actions/privacy')> | ReturnType<typeof forgetBrowser> | { type: 'CLEAR_HOSTS' }
>(initialState, {
  APPROVE_HOST: ({ hostname }, { approvedHosts }) => ({ approvedHosts: { ...approvedHosts, [hostname]: true } }),
  REJECT_HOST: ({ hostname }, { approvedHosts }) => {
    const { [hostname]: _, ...others } = approvedHosts;
    return { approvedHosts: others };
  },
  CLEAR_HOSTS: () => ({ approvedHosts: {} }),
  FORGET_BROWSER: () => initialState,
  RECORD_SRP_REVEAL_TIMESTAMP: ({ timestamp }, { revealSRPTimestamps }) => ({
    revealSRPTimestamps: [...revealSRPTimestamps, timestamp],
  }),
});
