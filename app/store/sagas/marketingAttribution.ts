import { put, takeEvery } from 'redux-saga/effects';
import { clearAttribution } from '~/actions/attribution';
import { CLEAR_ONBOARDING } from '~/actions/onboarding';
import { ActionType, type setDataCollectionForMarketing } from '~/actions/security';

/** Clears the attribution when onboarding starts again. */
export function* watchMarketingAttributionOnClearOnboarding() {
  yield takeEvery(CLEAR_ONBOARDING, forget);
}

export function* watchMarketingAttributionOnConsentChange() {
  yield takeEvery(
    ActionType.SET_DATA_COLLECTION_FOR_MARKETING,
    function* ({ enabled }: ReturnType<typeof setDataCollectionForMarketing>) {
      if (enabled === false) yield* forget();
    },
  );
}

function* forget() {
  yield put(clearAttribution());
}
