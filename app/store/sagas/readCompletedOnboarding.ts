import type { Action } from '@reduxjs/toolkit';
import { select } from 'redux-saga/effects';
import { SET_COMPLETED_ONBOARDING, type setCompletedOnboarding } from '~/actions/onboarding';
import { selectCompletedOnboarding } from '~/selectors/onboarding';

/** Whether onboarding is complete: by the action if it sets that, otherwise by the store. */
export function* readCompletedOnboarding(action: Action) {
  if (action.type === SET_COMPLETED_ONBOARDING) {
    return (action as ReturnType<typeof setCompletedOnboarding>).completedOnboarding;
  }
  const isCompleted: boolean = yield select(selectCompletedOnboarding);
  return isCompleted;
}
