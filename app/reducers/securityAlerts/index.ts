export { securityAlertsReducer } from './securityAlertsReducer';
export type * from './types';
