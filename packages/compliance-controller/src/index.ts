export { ComplianceController, getDefaultComplianceControllerState } from './ComplianceController';
export { ComplianceService } from './ComplianceService';
export { getWalletComplianceStatus, selectAreAnyWalletsBlocked, selectIsWalletBlocked } from './selectors';
export type * from './types';
