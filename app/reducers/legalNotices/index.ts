export { isPastPrivacyPolicyDate, legalNoticesReducer, newPrivacyPolicyDate } from './legalNoticesReducer';
export type * from './types';
