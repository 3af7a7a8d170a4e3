export { createAccountPermissionsNavDetails } from './AccountPermissions';
export { ConnectApproval } from './ConnectApproval';
export { ConnectedApps, useRemoteConnections } from './ConnectedApps';
export { createMultichainAccountConnectNavDetails, PermissionApproval } from './PermissionApproval';
export { usePermittedValue } from './usePermittedValue';
