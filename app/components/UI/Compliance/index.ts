export { AccessRestrictedModal } from './AccessRestrictedModal';
export { AccessRestrictedProvider, useAccessRestrictedModal } from './AccessRestrictedProvider';
export { AccessRestrictedModalSelectorsIDs } from './testIds';
export { useComplianceGate } from './useComplianceGate';
