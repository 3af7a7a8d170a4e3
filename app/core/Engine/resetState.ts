import { AppLogger } from '~/util/logger';
import { EngineHolder } from './holder';
import type { EngineContext } from './types';
import { withinResetLimit } from './withinResetLimit';

/** One table entry for each client that holds data of one wallet, in the order in which they are cleared. */
const RESETS: ((context: EngineContext) => unknown)[] = [
  ({ AssetsController }) => AssetsController.resetState(),
  ({ NftController }) => NftController.resetState(),
  ({ DeFiPositionsController }) => DeFiPositionsController.resetState(),
  ({ DeFiPositionsControllerV2 }) => DeFiPositionsControllerV2.resetState(),
  ({ EarnController }) => EarnController.resetState(),
  ({ MultichainNetworkController }) => MultichainNetworkController.clearTransactionActivity(),
  ({ MultichainTransactionsController }) => MultichainTransactionsController.clearState(),
  ({ TransactionController }) => TransactionController.clearState(),
  ({ TransactionPayController }) => TransactionPayController.updateLeftCheckouts(() => []),
  ({ BridgeController }) => BridgeController.resetState(),
  ({ BridgeStatusController }) => BridgeStatusController.resetState(),
  ({ PerpsController }) => PerpsController.resetState(),
  ({ PredictController }) => PredictController.resetState(),
  ({ CardController }) => CardController.resetAll(),
  ({ MoneyAccountController }) => MoneyAccountController.clearState(),
  ({ MoneyAccountUpgradeController }) => MoneyAccountUpgradeController.clearState(),
  ({ RewardsController }) => RewardsController.resetAll(),
  ({ RampsController }) => RampsController.resetState(),
  // Before the session ends, because the back end has to remove the phone's registration.
  ({ NotificationServicesController }) => NotificationServicesController.clearState(),
  // Before the contacts, because a sync in progress would bring the old ones back.
  ({ UserStorageController }) => UserStorageController.clearState(),
  ({ AddressBookController }) => AddressBookController.clear(),
  ({ PreferencesController }) => PreferencesController.forgetAccounts(),
  ({ AuthenticationController }) => AuthenticationController.performSignOut(),
  ({ ProfileMetricsController }) => ProfileMetricsController.clearState(),
  ({ ComplianceController }) => ComplianceController.clearState(),
  ({ PhishingController }) => PhishingController.clearState(),
  ({ SmartTransactionsController }) => SmartTransactionsController.clearState(),
  ({ CorvelController }) => CorvelController.clearState(),
  ({ SocialController }) => SocialController.clearState(),
  ({ SocialService }) => SocialService.invalidateQueries(),
  ({ AiDigestController }) => AiDigestController.clearState(),
  ({ ClaimsController }) => ClaimsController.clearState(),
  ({ LoggingController }) => LoggingController.clear(),
  ({ QrSyncController }) => QrSyncController.forgetCutOffImport(),
  ({ PasskeyController }) => PasskeyController.clearState(),
  ({ PermissionController }) => PermissionController.clearState(),
  ({ VantroPermissionsController }) => VantroPermissionsController.clearState(),
  ({ MoxelInterfaceController }) => MoxelInterfaceController.clear(),
  ({ SelectedNetworkController }) => SelectedNetworkController.clearState(),
  ({ SubjectMetadataController }) => SubjectMetadataController.clearState(),
  // After the permissions, because the Moxels that ship with the wallet are reinstalled and get theirs again.
  ({ CronjobController }) => CronjobController.clear(),
  ({ MoxelController }) => MoxelController.clearState(),
];

/**
 * Clears the old wallet's data before another wallet takes its place. A client that fails or hangs does not stop the
 * others.
 */
export async function resetState(): Promise<void> {
  const { context } = EngineHolder;
  for (const reset of RESETS) {
    try {
      await withinResetLimit(() => reset(context));
    } catch (error) {
      AppLogger.error(error, 'Part of the old wallet could not be cleared');
    }
  }
}
