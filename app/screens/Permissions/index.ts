export { createAccountPermissionsNavDetails } from './AccountPermissions';
export { createMultichainAccountConnectNavDetails, PermissionApproval } from './PermissionApproval';
