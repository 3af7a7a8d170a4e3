import { call, select, take } from 'redux-saga/effects';
import { UserActionType } from '~/actions/user';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { waitForMainNavigator } from './handleDeeplinkSaga';
import type { WalletServices } from './services';

const selectIsMarked = ({ onboarding }: RootState) => Boolean(onboarding.pendingSocialLoginMarketingConsentBackfill);

/** Tells the login's server what somebody has said about news before it was asked to keep that. */
export function* backfillSocialLoginMarketingConsentSaga({ socialLogin }: WalletServices) {
  while (true) {
    yield take(UserActionType.LOGIN);
    const isMarked: boolean = yield select(selectIsMarked);
    if (!isMarked) continue;
    try {
      yield socialLogin?.sendPendingMarketingConsent();
    } catch (error) {
      // The mark stays, and the next login tries again.
      AppLogger.log('The choice about news could not be sent', error);
    }
  }
}

/** Once for each start of the app. */
export function* promptIosGoogleWarningSheetSaga({ socialLogin }: WalletServices) {
  yield take(UserActionType.LOGIN);
  yield call(waitForMainNavigator);
  yield socialLogin?.remindOfIosVersion();
}
