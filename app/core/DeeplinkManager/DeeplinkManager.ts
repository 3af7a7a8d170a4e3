import { isYoungerThan } from '@nembra/controller-host';
import { BuildConstants } from '~/constants/BuildConstants';
import { QX_PLAY_STORE_LINK } from '~/constants/urls';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { selectExistingUser } from '~/selectors/user';
import { showAlert } from '~/util/alert';
import { isCovered } from '~/util/navigation/isCovered';
import { openTable } from '~/util/tables';
import {
  type DeepLinkAnalyticsArgs,
  DeepLinkRoute,
  extractRouteFromUrl,
  trackDeepLinkAnalytics,
} from './DeepLinkAnalytics';
import { extractURLParams } from './extractURLParams';
import { handleFastOnboarding } from './handlers/handleFastOnboarding';
import { handlePrivacyUrl } from './handlers/handlePrivacyUrl';
import { navigateToHomeUrl } from './handlers/navigateToHomeUrl';
import { type DeepLinkAnswer, handleDeepLinkModalDisplay, isInterstitialSkipped } from './interstitial';
import { INVALID, MISSING, type SignatureStatus, VALID, verifyDeeplinkSignature } from './signature';
import { DeepLinkModalLinkType, isSupportedAction } from './supportedActions';
import type { LinkHandler } from './tables';
import { readAction, toUniversalLink } from './util/deeplinks';

/** Some phones and scanners deliver a link twice. */
const REPEAT_MS = 1000;

const NO_LINK = `https://${BuildConstants.QX_UNIVERSAL_LINK_HOST}/`;

export type ParseOptions = { origin: string; browserCallBack?: (url: string) => void };

const actions = openTable('links', 'actions', {
  home: () => ({
    destination: () => strings('deep_link_modal.opens.home'),
    open: ({ actionPath }) => navigateToHomeUrl({ homePath: actionPath }),
  }),
  onboarding: () => ({
    destination: () => strings('deep_link_modal.opens.onboarding'),
    // A link without a kind of setup opens the landing screen, which offers all of them.
    open: ({ actionPath }) =>
      handleFastOnboarding({ onboardingPath: actionPath }) || (EngineHolder.isUnlocked && navigateToHomeUrl({})),
  }),
  privacy: () => ({
    destination: () => strings('deep_link_modal.opens.privacy'),
    open: ({ actionPath }) => handlePrivacyUrl({ privacyPath: actionPath }),
  }),
});

/** Handles every link that reaches the wallet, wherever it comes from. */
export class DeeplinkManager {
  #isStarted = false;
  #last: { text: string; at: number } | undefined;
  /** The last link that the user followed, while its handler is running. */
  #opening: { text: string } | undefined;

  start(): void {
    this.#isStarted = true;
  }

  getInstance(): this {
    return this;
  }

  /** Resolves when the user has answered and the link is open. Throws if it could not be opened. */
  async parse(text: string, { origin, browserCallBack }: ParseOptions): Promise<void> {
    if (!this.#isStarted) throw new Error('The links are not handled yet');
    // On a slow network, users press the same link again.
    if (this.#opening?.text === text || this.#isRepeated(text)) return;
    const url = toUniversalLink(text);
    const { urlObj, params } = extractURLParams(url ?? NO_LINK);
    const action = readAction(url ?? NO_LINK) ?? '';
    const signatureStatus = url ? verifyDeeplinkSignature(url) : MISSING;
    const handler = isSupportedAction(action) ? actions.find(action) : undefined;
    const linkType = url ? findLinkType(signatureStatus, handler, origin) : DeepLinkModalLinkType.INVALID;
    const actionPath = urlObj.pathname.replace(/^\/+[^/]*/, '') + urlObj.search;
    const { asksAgain = false } = handler ?? {};
    const isAskedLater =
      linkType !== 'invalid' && (typeof asksAgain === 'function' ? asksAgain({ actionPath, params }) : asksAgain);
    const interstitialShown = !isAskedLater && !isInterstitialSkipped(linkType);

    let isPostponed = false;
    const postpone = () => {
      isPostponed = true;
      this.#last = undefined;
      if (!AppStateEventProcessor.pendingDeeplink) AppStateEventProcessor.setCurrentDeeplink(text, origin);
    };
    const newest = this.#last;
    let answer = isAskedLater ? 'accepted' : await askUser(linkType, handler);
    // An earlier link that waited for its network may have covered this question with its screen.
    if (!answer && !isLocked() && this.#last === newest) answer = await askUser(linkType, handler);
    const opening = { text };
    try {
      // The wallet may also lock between the answer and the closing of the sheet.
      if (answer !== 'rejected' && isLocked()) postpone();
      else if (answer === 'accepted' && url && handler && linkType !== 'invalid') {
        this.#opening = opening;
        const mayStillOpen = () => {
          if (this.#opening !== opening) return false;
          if (isLocked() || isCovered()) postpone();
          return !isPostponed;
        };
        await handler.open({ url, actionPath, urlObj, params, origin, browserCallBack, mayStillOpen });
      }
    } catch (error) {
      showAlert({ title: strings('deeplink.failed'), message: strings('deeplink.failed_description') });
      throw error;
    } finally {
      if (this.#opening === opening) this.#opening = undefined;
      const interstitialAction = interstitialShown ? answer : undefined;
      if (!isPostponed) track({ url, urlParams: params, signatureStatus, interstitialShown, interstitialAction });
    }
  }

  #isRepeated(text: string): boolean {
    if (this.#last?.text === text && isYoungerThan(REPEAT_MS, this.#last.at)) return true;
    this.#last = { text, at: Date.now() };
    return false;
  }
}

function findLinkType(
  signature: SignatureStatus,
  handler: LinkHandler | undefined,
  origin: string,
): DeepLinkModalLinkType {
  if (signature === INVALID) return DeepLinkModalLinkType.INVALID;
  if (!handler) return DeepLinkModalLinkType.UNSUPPORTED;
  // A page can pass on a link that was signed for another user, so links from pages are always shown.
  const isTrusted = signature === VALID && origin !== BuildConstants.DEEPLINKS.ORIGIN_IN_APP_BROWSER;
  return isTrusted ? DeepLinkModalLinkType.PRIVATE : DeepLinkModalLinkType.PUBLIC;
}

function askUser(
  linkType: DeepLinkModalLinkType,
  handler: LinkHandler | undefined,
): Promise<DeepLinkAnswer | undefined> {
  return new Promise((resolve, reject) => {
    const params =
      linkType === 'invalid' || linkType === 'unsupported'
        ? {
            linkType,
            description: strings(`deep_link_modal.${linkType}.description`),
            onOpenNembraStore: openStore,
          }
        : {
            linkType,
            description: strings('deep_link_modal.opens.sentence', { destination: handler?.destination() ?? '' }),
            onContinue: () => resolve('accepted'),
          };
    handleDeepLinkModalDisplay({ ...params, onClose: resolve }).catch(reject);
  });
}

function openStore(): void {
  links.open(QX_PLAY_STORE_LINK).catch(() => showAlert({ title: strings('recovery_phrase.help_failed') }));
}

const isLocked = () => selectExistingUser(ReduxService.store.getState()) && !EngineHolder.isUnlocked;

function track({ url, ...args }: Omit<DeepLinkAnalyticsArgs, 'route' | 'url'> & { url: string | undefined }): void {
  const route = url ? extractRouteFromUrl(url) : DeepLinkRoute.INVALID;
  trackDeepLinkAnalytics({ ...args, url: url ?? '', route });
}
