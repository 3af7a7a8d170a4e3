import { LEDGER_OPERATION_TIMEOUT_MS, withLedgerTimeout } from '../errors/ledger';
import { closeRunningAppOnLedger, openEthereumAppOnLedger } from './ledgerService';

/** The name that the device reports for its own menu. */
const DASHBOARD = 'BOLOS';

type WrongApp = {
  /** The app that is running. */
  appName: string;
  cleanup(): Promise<void>;
  emitAppNotOpen(): void;
  log?(...parts: unknown[]): void;
};

/** Brings the device one step closer to its Ethereum app. Only the next check tells whether it has got there. */
export async function handleWrongLedgerApp({ appName, cleanup, emitAppNotOpen, log }: WrongApp): Promise<void> {
  log?.('Wrong app or BOLOS:', appName, '- user needs to open Ethereum app');
  emitAppNotOpen();
  const isOnDashboard = appName === DASHBOARD;
  log?.(isOnDashboard ? 'Requesting Ethereum app to open...' : 'Closing wrong app:', appName);
  try {
    await withLedgerTimeout(
      isOnDashboard ? openEthereumAppOnLedger() : closeRunningAppOnLedger(),
      LEDGER_OPERATION_TIMEOUT_MS,
      `Device unresponsive while ${isOnDashboard ? 'opening Ethereum app' : 'closing current app'}`,
      cleanup,
    );
    log?.(isOnDashboard ? 'Open app command sent' : 'Close app command sent');
  } catch (error) {
    log?.(isOnDashboard ? 'Failed to send open app command:' : 'Failed to close app:', error);
    await cleanup();
  }
}
