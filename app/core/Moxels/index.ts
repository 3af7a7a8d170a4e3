export { MoxelsExecutionWebView } from './MoxelsExecutionWebView';
export { EndowmentPermissions, ExcludedMoxelEndowments, ExcludedMoxelPermissions } from './permissions';
export { sandboxHost } from './sandboxHost';
