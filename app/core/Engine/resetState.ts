import { AppLogger } from '~/util/logger';
import { EngineHolder } from './holder';
import type { EngineContext } from './types';
import { withinResetLimit } from './withinResetLimit';

/** One line for each client that holds data of one wallet, in the order in which they forget it. */
const RESETS: ((context: EngineContext) => unknown)[] = [
  ({ AssetsController }) => AssetsController.resetState(),
  ({ NftController }) => NftController.resetState(),
  ({ DeFiPositionsController }) => DeFiPositionsController.resetState(),
  ({ DeFiPositionsControllerV2 }) => DeFiPositionsControllerV2.resetState(),
  ({ EarnController }) => EarnController.resetState(),
  ({ MultichainNetworkController }) => MultichainNetworkController.clearTransactionActivity(),
  ({ MultichainTransactionsController }) => MultichainTransactionsController.clearState(),
  ({ TransactionController }) => TransactionController.clearState(),
  ({ BridgeController }) => BridgeController.resetState(),
  ({ BridgeStatusController }) => BridgeStatusController.resetState(),
  ({ PerpsController }) => PerpsController.resetState(),
  ({ PredictController }) => PredictController.resetState(),
  ({ CardController }) => CardController.resetAll(),
  ({ MoneyAccountController }) => MoneyAccountController.clearState(),
  ({ MoneyAccountUpgradeController }) => MoneyAccountUpgradeController.clearState(),
  ({ RewardsController }) => RewardsController.resetAll(),
  ({ RampsController }) => RampsController.resetState(),
  // Before the session ends: the back end takes the phone's registration back.
  ({ NotificationServicesController }) => NotificationServicesController.clearState(),
  // Before the contacts: a sync under way would bring the old ones back.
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
  // After the permissions: those that ship with the wallet are installed anew, and get theirs.
  ({ CronjobController }) => CronjobController.clear(),
  ({ MoxelController }) => MoxelController.clearState(),
];

/** Clears what belongs to the old wallet before another takes its place. One that fails or hangs stops no other. */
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
