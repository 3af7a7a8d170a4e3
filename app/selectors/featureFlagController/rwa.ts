import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from '.';

export const FEATURE_FLAG_NAME = 'rwaTokensEnabled';

/** Whether tokens for real-world assets are marked as such. */
export const selectRWAEnabledFlag = (state: RootState) => selectRemoteFeatureFlags(state)[FEATURE_FLAG_NAME] ?? false;
