import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from './readFlags';
import { validatedVersionGatedFeatureFlag } from './versionGates';

/** Makes the selector of a flag that is on from some version of the app. */
export const createGateSelector =
  (key: string) =>
  (state: RootState): boolean =>
    validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;
