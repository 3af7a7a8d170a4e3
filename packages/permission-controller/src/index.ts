/** Keeps which site or Moxel may do what, and asks the user for more. */

export { CaveatDoesNotExistError, PermissionDoesNotExistError } from './errors';
export {
  getDefaultPermissionControllerState,
  PermissionController,
  type PermissionControllerOptions,
} from './PermissionController';
export { SubjectMetadataController, type SubjectMetadataControllerOptions } from './SubjectMetadataController';
export {
  type Caveat,
  type CaveatSpecification,
  type Permission,
  type PermissionControllerActions,
  type PermissionControllerEvents,
  type PermissionControllerMessenger,
  type PermissionControllerMethods,
  type PermissionControllerState,
  type PermissionRequestMetadata,
  type PermissionSpecification,
  type PermissionSubject,
  type Permissions,
  type PermissionsGrant,
  type PermissionsRequest,
  PermissionType,
  type RequestedPermissions,
  type RestrictedMethod,
  type RestrictedMethodRequest,
  type Subject,
  type SubjectMetadata,
  type SubjectMetadataControllerActions,
  type SubjectMetadataControllerEvents,
  type SubjectMetadataControllerMessenger,
  type SubjectMetadataControllerMethods,
  type SubjectMetadataControllerState,
  SubjectType,
} from './types';
