export { createAccountPermissionsNavDetails } from './AccountPermissions';
export { ConnectApproval } from './ConnectApproval';
export { createMultichainAccountConnectNavDetails, PermissionApproval } from './PermissionApproval';
export { usePermittedValue } from './usePermittedValue';
