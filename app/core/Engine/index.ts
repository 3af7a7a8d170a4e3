import { getQrKeyringScanner } from '~/core/QrKeyring';
import { acceptPendingApproval, rejectPendingApproval } from './approvals';
import { Engine as EngineInstance, type EngineOptions } from './Engine';
import { getTotalEvmFiatAccountBalance, hasFunds } from './funds';
import { EngineHolder } from './holder';
import { resetState } from './resetState';
import type { EngineContext, EngineMessenger, EngineState, PersistedState } from './types';

export { AppStateWebSocketManager, type ConnectableService } from './AppStateWebSocketManager';
export type { Engine as EngineInstance } from './Engine';
export {
  defineAllowedRouteCapabilities,
  defineExcludedCapabilities,
  EXCLUDED_CAPABILITIES,
  MESSENGERS_WITH_EXCLUSIONS,
  type RouteCapabilities,
  type RouteMessenger,
  type UIMessenger,
  uiMessenger,
} from './uiMessenger';
export { RESET_LIMIT_MS, withinResetLimit } from './withinResetLimit';

let running: EngineInstance | undefined;
let lastEnding = Promise.resolve();

/** The running wallet. Reading it throws "Engine does not exist" while there is none. */
export const Engine = {
  get context(): EngineContext {
    return EngineHolder.context;
  },

  get controllerMessenger(): EngineMessenger {
    return EngineHolder.controllerMessenger;
  },

  get state(): EngineState {
    return EngineHolder.state;
  },

  /** While this is true, changes of the vault are not copied to its backup. */
  get disableAutomaticVaultBackup(): boolean {
    return EngineInstance.disableAutomaticVaultBackup;
  },

  set disableAutomaticVaultBackup(isDisabled: boolean) {
    EngineInstance.disableAutomaticVaultBackup = isDisabled;
  },

  /** Builds the Engine from the persisted state. If one is running, returns that one. */
  init(
    analyticsId: string,
    persistedState: PersistedState = {},
    keyringState?: PersistedState['KeyringController'],
  ): EngineInstance {
    if (!running) {
      running = new EngineInstance({ analyticsId, persistedState, keyringState });
      EngineHolder.hold(running);
    }
    return running;
  },

  /** Whether the clients can be built from these states. The trial leaves nothing behind. */
  canBuild(options: Omit<EngineOptions, 'isTrial'>): boolean {
    try {
      void new EngineInstance({ ...options, isTrial: true }).destroy();
      return true;
    } catch {
      return false;
    }
  },

  /** Ends the running Engine, so that `init` builds a new one. Resolves when its last changes are on disk. */
  async destroyEngine(): Promise<void> {
    const engine = running;
    running = undefined;
    EngineHolder.hold(undefined);
    if (engine) lastEnding = engine.destroy();
    await lastEnding;
  },

  acceptPendingApproval,
  rejectPendingApproval,
  resetState,
  hasFunds,
  getTotalEvmFiatAccountBalance,

  getPreferences() {
    const {
      securityAlertsEnabled,
      useTransactionSimulations,
      useTokenDetection,
      privacyMode,
      useNftDetection,
      displayNftMedia,
      isMultiAccountBalancesEnabled,
      showTestNetworks,
    } = EngineHolder.context.PreferencesController.state;
    return {
      securityAlertsEnabled,
      useTransactionSimulations,
      useTokenDetection,
      privacyMode,
      useNftDetection,
      displayNftMedia,
      isMultiAccountBalancesEnabled,
      showTestNetworks,
    };
  },

  /** Passes a scanned QR code to the keyring that waits for it, or ends that wait. */
  getQrKeyringScanner() {
    return getQrKeyringScanner();
  },

  setSelectedAddress(address: string): void {
    const { AccountsController } = EngineHolder.context;
    AccountsController.setSelectedAccount(getAccountId(address));
  },

  setAccountLabel(address: string, label: string): void {
    EngineHolder.context.AccountsController.setAccountName(getAccountId(address), label);
  },
};

function getAccountId(address: string): string {
  const account = EngineHolder.context.AccountsController.getAccountByAddress(address);
  if (!account) throw new Error('No account has this address');
  return account.id;
}
