export { createAccountPermissionsNavDetails } from './AccountPermissions';
export { ConnectApproval } from './ConnectApproval';
export { ConnectedApps } from './ConnectedApps';
export { ConnectedSites } from './ConnectedSites';
export { createMultichainAccountConnectNavDetails, PermissionApproval } from './PermissionApproval';
export { usePermittedValue } from './usePermittedValue';
