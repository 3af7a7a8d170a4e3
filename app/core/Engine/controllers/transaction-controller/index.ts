/*
 * Builds the transaction controller and connects it to the rest of the app. The options are
 * created first, around an init messenger of their own and functions that read the Redux store,
 * and init adds the state and the controller's messenger. The publish hooks and the gasless checks
 * share that messenger and state reader. Nearly every setting is passed as a function, so
 * decisions follow the user's current preferences and not those at start-up.
 */
import type { RootMessenger } from '@nembra/controller-host';
import {
  TransactionController,
  type TransactionControllerMessenger,
  type TransactionControllerOptions,
  type TransactionControllerState,
  TransactionStatus,
} from '@nembra/transaction-controller';
import { mayAwaitSigner } from '~/core/HardwareWallets';
import {
  getGaslessContext,
  getTransactionControllerHooks,
  getTransactionControllerView,
  isEIP7702GasFeeTokensEnabled,
  isGasFeeBundleEnabled,
  isGasFeeSponsored,
  isGasFeeTokenFair,
} from '~/core/RelayedPayments';
import { ReduxService } from '~/core/redux/ReduxService';
import { getSimulationConfig } from '~/core/Simulation';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { flushPersistence } from '~/store/persistence';
import { trace } from '~/util/trace';
import { getSavedGasFees } from './getSavedGasFees';
import { getTransactionControllerInitMessenger, getTransactionControllerMessenger } from './messengers';

type InstanceOptions = Omit<TransactionControllerOptions, 'messenger' | 'state'>;
type InitRequest = {
  state: Partial<TransactionControllerState> | undefined;
  messenger: TransactionControllerMessenger;
  options: InstanceOptions;
};

export const transactionController = {
  name: 'TransactionController',
  getMessenger: getTransactionControllerMessenger,
  getInstanceOptions: getTransactionControllerInstanceOptions,
  // Request is spread last, so the state and messenger given to init take effect.
  init: ({ options, ...request }: InitRequest) => new TransactionController({ ...options, ...request }),
} as const;

export function getTransactionControllerInstanceOptions(parent: RootMessenger): InstanceOptions {
  const messenger = getTransactionControllerInitMessenger(parent);
  // The store is looked up at each call, so callers must run after it exists but need not be
  // rebuilt when its state changes.
  const getState = () => ReduxService.store.getState();
  // The hooks need to look at transactions, yet they are part of the options from which the
  // controller is built. This view over the messenger stands in for the controller and avoids the
  // circular dependency.
  const view = getTransactionControllerView(messenger);
  const getTransactionController = () => view;
  // One context serves the token, sponsorship and bundle checks below, so they judge a transaction
  // from the same sources.
  const gaslessContext = getGaslessContext({ getState, initMessenger: messenger });
  // Basic functionality is the user's consent to contact services beyond the nodes, and
  // isSimulationEnabled respects it.
  const mayAskServices = () => selectBasicFunctionalityEnabled(getState());
  return {
    disableSwaps: true,
    // The flush is limited to this controller's persisted state, so it does not wait for a write
    // of the others.
    flush: () => flushPersistence('TransactionController'),
    // The messenger is bound here, so the controller passes only a transaction or a chain id.
    getSavedGasFees: (transactionOrChainId) => getSavedGasFees(transactionOrChainId, messenger),
    getSimulationConfig: (...request) => getSimulationConfig(...request),
    // A fee that the user has approved never changes.
    isAutomaticGasFeeUpdateEnabled: ({ status }) => status === TransactionStatus.unapproved,
    hooks: {
      ...getTransactionControllerHooks({ getState, getTransactionController, initMessenger: messenger }),
      // The account is looked up by the sender's address and not taken from the current selection,
      // since the user may have switched accounts since creating the transaction.
      mayAwaitSigner: (transactionMeta) =>
        mayAwaitSigner(
          transactionMeta,
          messenger.call('AccountsController:getAccountByAddress', transactionMeta.txParams.from),
        ),
    },
    // The check needs only these few fields, so the nested sender is lifted out of txParams and
    // passed at the top level.
    isEIP7702GasFeeTokensEnabled: ({ chainId, isExternalSign, txParams: { from }, type }) =>
      isEIP7702GasFeeTokensEnabled({ chainId, from, isExternalSign, type }, gaslessContext),
    isGasFeeSponsored: (transactionMeta) => isGasFeeSponsored(transactionMeta, gaslessContext),
    // Unlike its neighbours, this check takes the Redux state itself, read afresh for each token.
    isGasFeeTokenFair: (gasFeeToken, transactionMeta) => isGasFeeTokenFair(gasFeeToken, transactionMeta, getState()),
    isGasFeeBundleEnabled: ({ chainId }) => isGasFeeBundleEnabled(chainId, gaslessContext),
    isFirstTimeInteractionEnabled: () => messenger.call('PreferencesController:getState').securityAlertsEnabled,
    // Both the simulation preference and basic functionality must be on. Turning off either one
    // stops simulations from the next check on.
    isSimulationEnabled: () =>
      messenger.call('PreferencesController:getState').useTransactionSimulations && mayAskServices(),
    publicKeyEIP7702: buildSettings.eip7702PublicKey as `0x${string}`,
    trace,
  };
}
