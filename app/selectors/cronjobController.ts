import type { RootState } from '~/store/types';

export const selectCronjobControllerState = (state: RootState) => state.cronjobController;
export const selectCronjobControllerStorage = (state: RootState) => selectCronjobControllerState(state).storage;
