import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { appInfo } from '~/platform/app-info';
import { selectAppMinimumBuild } from '~/selectors/featureFlagController';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { isVornDistribution } from '~/util/vorn/distribution';
import { whenIdle } from '~/util/whenIdle';

export const createUpdateNeededNavDetails = createNavigationDetails('UpdateNeeded');

/**
 * Requires an update if the service no longer supports this build. The VORN distribution has its own build numbers, and
 * never asks.
 */
export function useMinimumVersions(): void {
  const navigation = useNavigation<NavigationReference>();
  const minimumBuild = useSelector(selectAppMinimumBuild);
  const isUpdateNeeded = !isVornDistribution() && minimumBuild > Number(appInfo.buildNumber || Number.NaN);
  useEffect(() => {
    if (isUpdateNeeded) whenIdle(() => navigation.navigate(...createUpdateNeededNavDetails()));
  }, [isUpdateNeeded, navigation]);
}
