import { withTimeLimit } from '@nembra/controller-host';
import { KestlyticsEvents } from '~/core/Analytics';
import { installReferrer, type ReferringParams } from '~/platform/install-referrer';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger, DevLogger } from '~/util/logger';
import type { DeeplinkUrlParams } from './extractURLParams';
import type { SignatureStatus } from './signature';

/**
 * The event's property that names the link's destination. Reports are built on the values: add new ones, never change
 * one.
 */
export const DeepLinkRoute = {
  SWAP: 'swap',
  BATCH_SELL: 'batch-sell',
  PERPS: 'perps',
  TRANSACTION: 'transaction',
  BUY: 'buy',
  SELL: 'sell',
  HOME: 'home',
  ASSET: 'asset',
  DAPP: 'dapp',
  WC: 'wc',
  REWARDS: 'rewards',
  CREATE_ACCOUNT: 'create-account',
  ONBOARDING: 'onboarding',
  PREDICT: 'predict',
  CORVEL: 'corvel',
  TRENDING: 'trending',
  WHATS_HAPPENING: 'whats-happening',
  TOP_TRADERS: 'top-traders',
  SOCIAL_TRADER_POSITION: 'social-trader-position',
  CARD_ONBOARDING: 'card-onboarding',
  CARD_HOME: 'card-home',
  NFT: 'nft',
  AGENTIC_CLI: 'agentic-cli',
  MONEY: 'money',
  PRIVACY: 'privacy',
  INVALID: 'invalid',
} as const;
export type DeepLinkRoute = (typeof DeepLinkRoute)[keyof typeof DeepLinkRoute];

export const InterstitialState = { ACCEPTED: 'accepted', REJECTED: 'rejected', NOT_SHOWN: 'not shown' } as const;
export type InterstitialState = (typeof InterstitialState)[keyof typeof InterstitialState];

export type DeepLinkAnalyticsArgs = {
  url: string;
  route: DeepLinkRoute;
  signatureStatus: SignatureStatus;
  urlParams: DeeplinkUrlParams;
  branchParams?: ReferringParams;
  branchParamsPromise?: Promise<ReferringParams>;
  interstitialShown: boolean;
  interstitialAction?: InterstitialState;
};

/** The link parameters that are reported: choices from a few words, never an address or an amount. */
const TOLD_PARAMETERS: { [Route in DeepLinkRoute]?: readonly string[] } = {
  [DeepLinkRoute.HOME]: ['openNetworkSelector'],
  [DeepLinkRoute.ONBOARDING]: ['type', 'existing'],
  [DeepLinkRoute.PRIVACY]: ['setting'],
};

const STORE_LIMIT_MS = 5000;

/** Matches a path segment or a choice. Keys, phrases and addresses are longer or have other characters. */
const PLAIN_WORD = /^[\w-]{1,32}$/;

/** Reports a link once, in the background. Never fails. */
export function trackDeepLinkAnalytics(args: DeepLinkAnalyticsArgs): void {
  createDeepLinkUsedEventBuilder(args)
    .then((builder) => {
      const event = builder.build();
      analytics.trackEvent(event);
      DevLogger.log('DeepLinkAnalytics: Tracked consolidated deep link event:', event);
    })
    .catch((error) => DevLogger.log('DeepLinkAnalytics: Failed to track analytics:', error));
}

export async function createDeepLinkUsedEventBuilder(args: DeepLinkAnalyticsArgs): Promise<AnalyticsEventBuilder> {
  const { url, route, signatureStatus, urlParams, interstitialShown, interstitialAction } = args;
  const branchParams = args.branchParams ?? (await args.branchParamsPromise);
  const told = (TOLD_PARAMETERS[route] ?? []).flatMap((name) => {
    const value = urlParams[name];
    return typeof value === 'string' && PLAIN_WORD.test(value) ? [[name, value]] : [];
  });
  return AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.DEEP_LINK_USED)
    .addProperties({
      route,
      was_app_installed: await detectAppInstallation(branchParams),
      signature: signatureStatus,
      interstitial: determineInterstitialState({ interstitialShown, interstitialAction, branchParams }),
      attribution_id: cut(urlParams.attributionId),
      utm_source: cut(urlParams.utm_source),
      utm_medium: cut(urlParams.utm_medium),
      utm_campaign: cut(urlParams.utm_campaign),
      utm_term: cut(urlParams.utm_term),
      utm_content: cut(urlParams.utm_content),
      ...(route === DeepLinkRoute.INVALID && { target: describeTarget(url) }),
    })
    .addSensitiveProperties(Object.fromEntries(told));
}

/** Whether the app was installed before the user followed the link. */
export async function detectAppInstallation(params?: ReferringParams): Promise<boolean> {
  try {
    return determineAppInstallationStatus(params ?? (await askStore()));
  } catch (error) {
    AppLogger.error(error, 'Reading the attribution parameters failed');
    return true;
  }
}

export function determineInterstitialState({
  interstitialAction,
}: Pick<DeepLinkAnalyticsArgs, 'interstitialShown' | 'interstitialAction' | 'branchParams'>): InterstitialState {
  return interstitialAction ?? InterstitialState.NOT_SHOWN;
}

export function extractRouteFromUrl(url: string): DeepLinkRoute {
  try {
    const [segment] = new URL(url).pathname.split('/').filter(Boolean);
    if (!segment) return DeepLinkRoute.HOME;
    return Object.values(DeepLinkRoute).find((route) => route === segment.toLowerCase()) ?? DeepLinkRoute.INVALID;
  } catch {
    // The parser's own error repeats the text, which may contain a key.
    AppLogger.error(new Error('Not a URL'), 'DeepLinkAnalytics: Error extracting route from URL');
    return DeepLinkRoute.INVALID;
  }
}

// The event waits for the store's service, which may never answer.
const askStore = () =>
  withTimeLimit(installReferrer.getReferringParams(), STORE_LIMIT_MS, () => {
    throw new Error('The store does not tell who has brought the app');
  });

/** A campaign's values are short, but a link can put thousands of characters there. */
const cut = (value: string) => value.slice(0, 200);

/** A campaign link leads to the store, which attaches the campaign to the install. */
function determineAppInstallationStatus(params: ReferringParams): boolean {
  return !params.attributionId && !params.utm_campaign;
}

/** The destination that a link names, without anything that could be a secret. */
function describeTarget(url: string): string | undefined {
  if (!URL.canParse(url)) return undefined;
  const { protocol, hostname, pathname } = new URL(url);
  if (protocol !== 'https:' && protocol !== 'http:') return undefined;
  const [segment = ''] = pathname.split('/').filter(Boolean);
  return `${protocol}//${hostname}/${PLAIN_WORD.test(segment) ? segment : ''}`;
}
