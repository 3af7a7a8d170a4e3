import type { RootState } from '~/store/types';

export const selectAlert = (state: RootState) => state.alert;
