import { buildSettings, environmentKind } from '~/platform/build-settings';

export const ETH_TICKER = 'ETH';

/** The card's website for each environment. */
const WEB_URL = { DEV: buildSettings.cardWebDevUrl, UAT: buildSettings.cardWebUatUrl, PRD: buildSettings.cardWebUrl };

const URLS_BY_ENVIRONMENT: Record<string, string | undefined> = {
  e2e: WEB_URL.DEV,
  dev: WEB_URL.DEV,
  local: WEB_URL.DEV,
  'pre-release': WEB_URL.UAT,
  exp: WEB_URL.UAT,
  beta: WEB_URL.UAT,
};

export const getCardWebBaseUrlForNembraEnv = (environment: string): string =>
  (Object.hasOwn(URLS_BY_ENVIRONMENT, environment) && URLS_BY_ENVIRONMENT[environment]) || WEB_URL.PRD;

/** The card's website for this build. */
export const cardWebUrl = getCardWebBaseUrlForNembraEnv(environmentKind);
