import { appInfo } from '~/platform/app-info';

/** The name of this client in transaction metadata. */
export function getClientForTransactionMetadata(): string {
  return appInfo.osName === 'iOS' ? 'mobileIOS' : 'mobileAndroid';
}

export const getClientVersionForTransactionMetadata = (): string => appInfo.version;

/** The host of a site's URL. An origin that is not a URL is returned unchanged. */
export function sanitizeOrigin(origin: string | undefined): string | undefined {
  if (!origin) return undefined;
  try {
    return new URL(origin).hostname || origin;
  } catch {
    return origin;
  }
}
