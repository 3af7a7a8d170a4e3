import { useSelector } from 'react-redux';
import { selectDepositActiveFlag, selectDepositMinimumVersionFlag } from '~/selectors/featureFlagController/deposit';
import { hasMinimumRequiredVersion } from '~/util/remoteFeatureFlag';

/** Whether this version of the app offers deposits through the native provider. */
export function useDepositEnabled(): { isDepositEnabled: boolean } {
  const isActive = useSelector(selectDepositActiveFlag);
  const minimumVersion = useSelector(selectDepositMinimumVersionFlag);
  return { isDepositEnabled: isActive && minimumVersion !== null && hasMinimumRequiredVersion(minimumVersion) };
}
