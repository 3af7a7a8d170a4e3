import { useSelector } from 'react-redux';
import { selectDepositActiveFlag, selectDepositMinimumVersionFlag } from '~/selectors/featureFlagController/deposit';
import { hasMinimumRequiredVersion } from '~/util/remoteFeatureFlag';

/** Whether money can be deposited with the native provider in this version of the app. */
export function useDepositEnabled(): { isDepositEnabled: boolean } {
  const isActive = useSelector(selectDepositActiveFlag);
  const minimumVersion = useSelector(selectDepositMinimumVersionFlag);
  return { isDepositEnabled: isActive && minimumVersion !== null && hasMinimumRequiredVersion(minimumVersion) };
}
