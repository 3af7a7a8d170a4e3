/** Asks the back end whether an address is blocked, and stores the results. */

export { ComplianceController, getDefaultComplianceControllerState } from './ComplianceController';
export { ComplianceService } from './ComplianceService';
export { getWalletComplianceStatus, selectAreAnyWalletsBlocked, selectIsWalletBlocked } from './selectors';
export type * from './types';
