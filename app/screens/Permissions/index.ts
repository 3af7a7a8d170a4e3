export { createAccountPermissionsNavDetails } from './AccountPermissions';
export { ConnectApproval } from './ConnectApproval';
export { ConnectedApps, useRemoteConnections } from './ConnectedApps';
export { ConnectedSites } from './ConnectedSites';
export { createMultichainAccountConnectNavDetails, PermissionApproval } from './PermissionApproval';
export { usePermittedValue } from './usePermittedValue';
