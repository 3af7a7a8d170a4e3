import type { RootState } from '~/store/types';

export const getNodaraBlockedSelector = (state: Partial<RootState>) => state.nodaraAvailability?.isBlocked;
