const MAIN_ENVIRONMENTS: Record<string, string> = {
  production: 'production',
  dev: 'development',
  beta: 'main-beta',
  rc: 'main-rc',
  exp: 'main-exp',
  e2e: 'main-e2e',
  test: 'main-test',
};

/** The environment's name in a build's reports. */
export function deriveSentryEnvironment(isDevelopment: boolean, environment = 'dev', buildType = 'main'): string {
  if (isDevelopment || !environment) return 'development';
  return buildType === 'main' ? (MAIN_ENVIRONMENTS[environment] ?? environment) : `${buildType}-${environment}`;
}
