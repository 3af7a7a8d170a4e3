import { selectRemoteFeatureFlags } from './readFlags';
import { validatedVersionGatedFeatureFlag } from './versionGates';

/** Makes the selector of a flag that is on from some version of the app. */
export const createGateSelector =
  (key: string) =>
  (state: Parameters<typeof selectRemoteFeatureFlags>[0]): boolean =>
    validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;
