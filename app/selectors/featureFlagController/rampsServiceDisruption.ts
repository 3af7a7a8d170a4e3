import { isObject } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { hasMinimumRequiredVersion } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

const NONE: readonly string[] = [];

/** The regions where buying and selling is disrupted, in lower case: countries, or parts of them such as "us-ny". */
export const selectRampsServiceDisruptionRegions = createSelector(
  [selectRemoteFeatureFlags],
  ({ rampsServiceDisruptionModal: flag }): readonly string[] => {
    const record: Record<string, unknown> = isObject(flag) && !Array.isArray(flag) ? flag : { regions: flag };
    const { regions, minimumVersion } = record;
    if (!Array.isArray(regions)) return NONE;
    const codes = regions.filter((region) => typeof region === 'string').map((region) => region.toLowerCase().trim());
    const isMeant = typeof minimumVersion !== 'string' || hasMinimumRequiredVersion(minimumVersion);
    return codes.length > 0 && isMeant ? codes : NONE;
  },
);
