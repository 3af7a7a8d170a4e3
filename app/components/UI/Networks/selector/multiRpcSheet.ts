import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectShowMultiRpcModal } from '~/selectors/preferencesController';

/** Whether the user still has to be told that a network can have several endpoints. */
export const useMultiRpcMigrationPrompt = (): boolean => useSelector(selectShowMultiRpcModal);

/** Opens over the home screen until the user has accepted it. */
export const multiRpcSheet = {
  useIsDue: useMultiRpcMigrationPrompt,
  open: (navigate: NavigationReference['navigate']) => navigate(RouteNames.MODAL.MULTI_RPC_MIGRATION_MODAL),
};
