/*
 * Pairs the region from the store with a setter that goes through the controller. The setter is
 * defined outside the hook, so the memo depends on the region alone.
 */
import type { CacheOptions } from '@nembra/ramps-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectUserRegion } from '~/selectors/rampsController';

const setUserRegion = (region: string, options?: CacheOptions) =>
  EngineHolder.context.RampsController.setUserRegion(region, options);

export function useRampsUserRegion() {
  const userRegion = useSelector(selectUserRegion);
  return useMemo(() => ({ userRegion, setUserRegion }), [userRegion]);
}
