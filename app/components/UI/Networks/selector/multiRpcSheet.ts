import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectShowMultiRpcModal } from '~/selectors/preferencesController';

/** Opens over the home until it has been accepted. */
export const multiRpcSheet = {
  useIsDue: (): boolean => useSelector(selectShowMultiRpcModal),
  open: (navigate: NavigationReference['navigate']) => navigate(RouteNames.MODAL.MULTI_RPC_MIGRATION_MODAL),
};
