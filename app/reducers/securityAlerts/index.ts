export * from './securityAlertsReducer';
export type * from './types';
