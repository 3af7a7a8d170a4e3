import { call, select, take } from 'redux-saga/effects';
import { UserActionType } from '~/actions/user';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { waitForMainNavigator } from './handleDeeplinkSaga';
import type { WalletServices } from './services';

const selectIsMarked = ({ onboarding }: RootState) => Boolean(onboarding.pendingSocialLoginMarketingConsentBackfill);

/** Sends the user's earlier choice about marketing messages to the login server. */
export function* backfillSocialLoginMarketingConsentSaga({ socialLogin }: WalletServices) {
  while (true) {
    yield take(UserActionType.LOGIN);
    const isMarked: boolean = yield select(selectIsMarked);
    if (!isMarked) continue;
    try {
      yield socialLogin?.sendPendingMarketingConsent();
    } catch (error) {
      // The flag stays set, so the next login tries again.
      AppLogger.log('The choice about news could not be sent', error);
    }
  }
}

/** Shows the warning once for each start of the app. */
export function* promptIosGoogleWarningSheetSaga({ socialLogin }: WalletServices) {
  yield take(UserActionType.LOGIN);
  yield call(waitForMainNavigator);
  yield socialLogin?.remindOfIosVersion();
}
