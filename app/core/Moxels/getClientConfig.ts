import { appInfo } from '~/platform/app-info';

/** How the wallet identifies itself to the registry of Moxels. */
export function getClientConfig(): { type: 'mobile'; version: string } {
  return { type: 'mobile', version: appInfo.version };
}
