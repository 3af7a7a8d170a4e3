/*
 * Supplies the dashboard's addresses from the build settings, compares origins, and strips secrets
 * from addresses before they are logged.
 */
import { buildSettings } from '~/platform/build-settings';

export const CLI_DASHBOARD_TOKEN_PATH = '/api/v2/qx-qr-login/token';

export const getDashboardWebviewUrl = (): string => buildSettings.dashboardLoginUrl;

export const getCliDashboardTokenUrl = (): string => buildSettings.authenticationUrl + CLI_DASHBOARD_TOKEN_PATH;

/**
 * Scheme, host and port must agree, while the path is ignored. An unparsable address gives false.
 */
export const isOfOrigin = (url: string, of: string): boolean =>
  URL.canParse(url) && URL.canParse(of) && new URL(url).origin === new URL(of).origin;

const SECRET_NAMES = 'auth_token|cli_?token|access_token|token|signature|rudedSignature|sig|code|secret';
/**
 * The leading separator keeps longer names intact: `?barcode=1` isn't touched by `code`.
 */
const SECRETS = new RegExp(`([?&#](?:${SECRET_NAMES})=)[^&#\\s]*`, 'gi');

/** Removes the values of all tokens, codes and signatures from a URL, for logs. */
export function redactUrlToken(url: string | undefined): string | undefined {
  return url ? url.replace(SECRETS, '$1[REDACTED]') : undefined;
}
