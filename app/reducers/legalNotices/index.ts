export {
  appStartedAt,
  isPastPrivacyPolicyDate,
  legalNoticesReducer,
  newPrivacyPolicyDate,
} from './legalNoticesReducer';
export type * from './types';
