import { appInfo } from '~/platform/app-info';

const LABELS: Record<string, string> = { rc: 'release-candidate', exp: 'experimental', dev: 'development' };

export function getAnalyticsAppVersion(): string {
  return formatAnalyticsAppVersion(appInfo.version, 'production');
}

/** "7.50.0", or "7.50.0-release-candidate" for a build that is not a public release. */
export function formatAnalyticsAppVersion(version: string, environment: string): string {
  const name = environment.trim();
  return !name || name === 'production' ? version : `${version}-${LABELS[name] ?? name}`;
}
