import { selectRemoteFeatureFlags } from './readFlags';
import { validatedVersionGatedFeatureFlag } from './versionGates';

/** Creates the selector of a flag that requires a minimum version of the app. */
export const createGateSelector =
  (key: string) =>
  (state: Parameters<typeof selectRemoteFeatureFlags>[0]): boolean =>
    validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;
