import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Requests on which networks the accounts have been active. If a request fails, the earlier answer is kept. */
export function refreshAccountActivity(): void {
  if (!EngineHolder.isRunning) return;
  const { MultichainNetworkController, PreferencesController } = EngineHolder.context;
  // A request for several addresses tells the service that they have one owner, so it needs the user's consent.
  if (!PreferencesController.state.isMultiAccountBalancesEnabled) return;
  MultichainNetworkController.refreshTransactionActivity().catch((error) =>
    AppLogger.log('The activity of the accounts could not be read', error),
  );
}
