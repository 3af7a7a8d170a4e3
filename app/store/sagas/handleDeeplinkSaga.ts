import type { Action } from '@reduxjs/toolkit';
import { call, delay, fork, put, race, select, take } from 'redux-saga/effects';
import { saveAttribution } from '~/actions/attribution';
import { NavigationActionType } from '~/actions/navigation';
import { SET_COMPLETED_ONBOARDING } from '~/actions/onboarding';
import { UserActionType } from '~/actions/user';
import { BuildConstants } from '~/constants/BuildConstants';
import { ACTIONS } from '~/constants/deeplinks';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { getUtmAttributesFromDeeplinkUrl, isLink, isSDKServiceDeeplink, readAction } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { selectMarketingConsent } from '~/selectors/attribution';
import { selectExistingUser } from '~/selectors/user';
import { AppLogger } from '~/util/logger';
import { isCovered } from '~/util/navigation/isCovered';
import { readCompletedOnboarding } from './readCompletedOnboarding';
import type { WalletServices } from './services';

const MAIN_NAVIGATOR_TIMEOUT_MS = 10_000;
const ONBOARDING_LINK_DELAY_MS = 200;

type Link = { url: string; origin: string };

let isMainNavigatorReady = false;

export function* mainNavigatorReadyStateMachine() {
  yield take(NavigationActionType.MAIN_NAVIGATOR_READY);
  isMainNavigatorReady = true;
}

/** Waits for the main navigator. Returns false if it takes too long. */
export function* waitForMainNavigator() {
  if (isMainNavigatorReady) return true;
  const { isLate } = yield race({
    isReady: take(NavigationActionType.MAIN_NAVIGATOR_READY),
    isLate: delay(MAIN_NAVIGATOR_TIMEOUT_MS),
  });
  return !isLate;
}

/** Opens a waiting link once the wallet is unlocked and onboarded. A link into onboarding needs neither. */
export function* handleDeeplinkSaga(services: WalletServices) {
  while (true) {
    const action: Action = yield take([UserActionType.CHECK_FOR_DEEPLINK, SET_COMPLETED_ONBOARDING]);
    const isCompleted: boolean = yield call(readCompletedOnboarding, action);
    const isExistingUser: boolean = yield select(selectExistingUser);
    // Loop, because another link can arrive while this one waits.
    for (let link = getPendingLink(); services.deeplinks && link; link = getPendingLink()) {
      const isWorthless = !isLink(link.url);
      if (!isExistingUser) yield call(rememberCampaign, link);
      const isForOnboarding = !isExistingUser && readAction(link.url) === ACTIONS.ONBOARDING;
      const canOpen = EngineHolder.isUnlocked && isCompleted;
      if (!isWorthless && !isForOnboarding && !canOpen) break;

      AppStateEventProcessor.clearPendingDeeplink();
      if (isWorthless) AppLogger.log('A link that is no URL was dropped');
      else if (isForOnboarding) yield fork(parseOnboardingLink, services, link);
      else {
        yield call(waitForItsServices, services, link);
        yield fork(parseDeeplinkAfterNavReady, services, link);
      }
    }
  }
}

/**
 * Stores the campaign of a link that led to the app, only before the first wallet and unless the user refused
 * marketing data.
 */
function* rememberCampaign({ url }: Link) {
  const consent: boolean | null = yield select(selectMarketingConsent);
  const attributes = getUtmAttributesFromDeeplinkUrl(url);
  if (attributes && consent !== false) yield put(saveAttribution(attributes));
}

function* parseOnboardingLink(services: WalletServices, link: Link) {
  yield delay(ONBOARDING_LINK_DELAY_MS);
  yield call(parseDeeplink, services, link);
}

function* parseDeeplinkAfterNavReady(services: WalletServices, link: Link) {
  const isReady: boolean = yield call(waitForMainNavigator);
  if (!isReady) {
    AppLogger.log('parseDeeplinkAfterNavReady: MainNavigator did not mount within timeout, parsing anyway');
  }
  while (isCovered()) yield take(NavigationActionType.SET_CURRENT_ROUTE);
  // Keep the link if the wallet was locked meanwhile, or it would open behind the lock screen.
  if (!EngineHolder.isUnlocked) return AppStateEventProcessor.setCurrentDeeplink(link.url, link.origin);
  yield call(parseDeeplink, services, link);
}

function* waitForItsServices({ sdk }: WalletServices, { url }: Link) {
  if (!sdk || !isSDKServiceDeeplink(url)) return;
  try {
    yield sdk.waitForSDKServicesInitialization();
  } catch (error) {
    AppLogger.error(error, 'A link goes on without the services it is for');
  }
}

// Report neither the link nor its error, because links can contain session keys.
function* parseDeeplink({ deeplinks }: WalletServices, { url, origin }: Link) {
  try {
    yield deeplinks?.parse(url, { origin });
  } catch {
    AppLogger.error(new Error('A link could not be handled'));
  }
}

function getPendingLink(): Link | undefined {
  const { pendingDeeplink, pendingDeeplinkSource } = AppStateEventProcessor;
  if (!pendingDeeplink) return undefined;
  return { url: pendingDeeplink, origin: pendingDeeplinkSource ?? BuildConstants.DEEPLINKS.ORIGIN_DEEPLINK };
}
