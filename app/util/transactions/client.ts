import { appInfo } from '~/platform/app-info';

/** What reports call this app. */
export function getClientForTransactionMetadata(): string {
  return appInfo.osName === 'iOS' ? 'mobileIOS' : 'mobileAndroid';
}

export const getClientVersionForTransactionMetadata = (): string => appInfo.version;

/** The host of a site, or the name that the wallet itself gave to whoever asked. */
export function sanitizeOrigin(origin: string | undefined): string | undefined {
  if (!origin) return undefined;
  try {
    return new URL(origin).hostname || origin;
  } catch {
    return origin;
  }
}
