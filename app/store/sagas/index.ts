import { fork } from 'redux-saga/effects';
import { authStateMachine } from './authStateMachine';
import { basicFunctionalityToggle } from './basicFunctionalityToggle';
import { followNewWindow } from './followNewWindow';
import { handleDeeplinkSaga, mainNavigatorReadyStateMachine } from './handleDeeplinkSaga';
import { keepAlive } from './keepAlive';
import { keepCovered } from './keepCovered';
import {
  watchMarketingAttributionOnClearOnboarding,
  watchMarketingAttributionOnConsentChange,
} from './marketingAttribution';
import { rewardsBulkLinkSaga } from './rewardsBulkLinkAccountGroups';
import { type WalletServices, walletServices } from './services';
import { backfillSocialLoginMarketingConsentSaga, promptIosGoogleWarningSheetSaga } from './socialLogin';
import {
  finishAccountSearchesSaga,
  finishQrSyncSaga,
  handleMoxelsRegistry,
  initializeSDKServicesSaga,
  startMoxelsSaga,
} from './startAfterLogin';
import { startAppServices } from './startAppServices';

export type { WalletServices } from './services';

/** All background tasks, in the order of their start. They run as long as the app. */
const TASKS: ((services: WalletServices) => Generator)[] = [
  startAppServices,
  authStateMachine,
  keepCovered,
  followNewWindow,
  basicFunctionalityToggle,
  mainNavigatorReadyStateMachine,
  handleDeeplinkSaga,
  initializeSDKServicesSaga,
  rewardsBulkLinkSaga,
  watchMarketingAttributionOnConsentChange,
  watchMarketingAttributionOnClearOnboarding,
  handleMoxelsRegistry,
  startMoxelsSaga,
  finishQrSyncSaga,
  finishAccountSearchesSaga,
  backfillSocialLoginMarketingConsentSaga,
  promptIosGoogleWarningSheetSaga,
];

/** Starts all background tasks. */
export function* rootSaga(services: WalletServices = walletServices) {
  for (const task of TASKS) yield fork(keepAlive, task, services);
}
