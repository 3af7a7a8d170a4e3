/** Accounts whose keys stay on a Ledger. */

export { createKitTransport, type LineOpener } from './dmk/createKitTransport';
/** The maker's kit is loaded by `create`. */
export { LedgerDmkBridge, type LedgerDmkBridgeOptions } from './dmk/LedgerDmkBridge';
export {
  DisconnectedDevice,
  handleLedgerTransportError,
  isDeviceExchangeError,
  TransportStatusError,
  translateDmkError,
} from './errors';
/** What the keyrings hold: `updateTransportMethod` and `use` bind it to a device. */
export { LedgerBridgeSwitch } from './LedgerBridgeSwitch';
export { LedgerKeyring } from './LedgerKeyring';
export { LedgerKeyringV2 } from './LedgerKeyringV2';
export { getAccountPath, LEDGER_BIP44_PATH, LEDGER_LEGACY_PATH, LEDGER_LIVE_PATH, parseDerivationPath } from './paths';
/** The few commands of the Ethereum app, over a plain line. */
export { EthereumAppClient } from './plain/EthereumAppClient';
export { LedgerTransportBridge } from './plain/LedgerTransportBridge';
export type {
  LedgerAccountDetail,
  LedgerBridge,
  LedgerPageEntry,
  LedgerPublicKey,
  LedgerSignature,
  LedgerTransport,
  LedgerTypedData,
} from './types';
