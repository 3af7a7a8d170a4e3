export { EndowmentPermissions, ExcludedMoxelEndowments, ExcludedMoxelPermissions } from './permissions';
