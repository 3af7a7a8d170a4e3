import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Learns on which networks the accounts have been active. What cannot be learnt now stays as it was. */
export function refreshAccountActivity(): void {
  if (!EngineHolder.isRunning) return;
  const { MultichainNetworkController, PreferencesController } = EngineHolder.context;
  // Asking for several accounts at once tells the service that they have one owner.
  if (!PreferencesController.state.isMultiAccountBalancesEnabled) return;
  MultichainNetworkController.refreshTransactionActivity().catch((error) =>
    AppLogger.log('The activity of the accounts could not be read', error),
  );
}
