/*
 * Builds typed navigation arguments for the restore screen, one set for use inside the recovery
 * navigator and one that enters through its root.
 */
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const { ROOT, RESTORE_WALLET } = RouteNames.VAULT_RECOVERY;

export const createRestoreWalletNavDetails = createNavigationDetails(RESTORE_WALLET);
/** For screens outside the recovery navigator. */
export const createRestoreWalletNavDetailsNested = createNavigationDetails(ROOT, RESTORE_WALLET);
