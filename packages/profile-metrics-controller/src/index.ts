/** Links each account with the user's profile at the back end, with a proof of ownership. */

export {
  getDefaultProfileMetricsControllerState,
  ProfileMetricsController,
  type ProfileMetricsControllerOptions,
} from './ProfileMetricsController';
export { ProfileMetricsService } from './ProfileMetricsService';
export { createProofMessage, ProofOfOwnershipService } from './ProofOfOwnershipService';
export {
  type ProfileMetrics,
  type ProfileMetricsControllerActions,
  type ProfileMetricsControllerEvents,
  type ProfileMetricsControllerMessenger,
  type ProfileMetricsControllerState,
  type ProfileMetricsServiceActions,
  type ProfileMetricsServiceMessenger,
  type ProofOfOwnershipServiceActions,
  type ProofOfOwnershipServiceMessenger,
  proofOfOwnershipServiceName,
  serviceName,
  serviceName as profileMetricsServiceName,
} from './types';
