/*
 * Joins the raw flags and local overrides from the store into one list for the screen, and hands
 * changes to the engine's flag controller. The setters return what the controller returns and
 * don't touch the list, which is rebuilt when either selector yields a new reference.
 */
import type { Json } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectLocalOverrides, selectRawFeatureFlags } from '~/selectors/featureFlagController';
import { countFeatureFlags, listFeatureFlags } from './featureFlagList';

export function useFeatureFlagOverride() {
  const flags = useSelector(selectRawFeatureFlags);
  const overrides = useSelector(selectLocalOverrides);
  // Looked up at each call, so a callback uses the controller the holder has at that moment.
  const controller = () => EngineHolder.context.RemoteFeatureFlagController;
  return {
    featureFlagsList: useMemo(() => listFeatureFlags(flags, overrides), [flags, overrides]),
    setOverride: (name: string, value: Json) => controller().setFlagOverride(name, value),
    removeOverride: (name: string) => controller().removeFlagOverride(name),
    clearAllOverrides: () => controller().clearAllFlagOverrides(),
  };
}

export function useFeatureFlagStats() {
  const { featureFlagsList } = useFeatureFlagOverride();
  return useMemo(() => countFeatureFlags(featureFlagsList), [featureFlagsList]);
}
