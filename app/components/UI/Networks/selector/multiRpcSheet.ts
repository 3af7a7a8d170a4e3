import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectShowMultiRpcModal } from '~/selectors/preferencesController';

/** Whether the user has yet to hear that a network can have several endpoints. */
export const useMultiRpcMigrationPrompt = (): boolean => useSelector(selectShowMultiRpcModal);

/** Opens over the home until it has been accepted. */
export const multiRpcSheet = {
  useIsDue: useMultiRpcMigrationPrompt,
  open: (navigate: NavigationReference['navigate']) => navigate(RouteNames.MODAL.MULTI_RPC_MIGRATION_MODAL),
};
