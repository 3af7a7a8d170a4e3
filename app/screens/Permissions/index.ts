export { createMultichainAccountConnectNavDetails, PermissionApproval } from './PermissionApproval';
