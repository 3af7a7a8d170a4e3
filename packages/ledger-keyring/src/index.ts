/** Accounts whose keys stay on a Ledger. */

export { createKitTransport, type LineOpener } from './dmk/createKitTransport';
/** `create` loads Ledger's device-management kit. */
export { LedgerDmkBridge, type LedgerDmkBridgeOptions } from './dmk/LedgerDmkBridge';
export {
  DisconnectedDevice,
  handleLedgerTransportError,
  isDeviceExchangeError,
  TransportStatusError,
  translateDmkError,
} from './errors';
/** The bridge for the keyrings: `updateTransportMethod` and `use` connect it to a device. */
export { LedgerBridgeSwitch } from './LedgerBridgeSwitch';
export { LedgerKeyring } from './LedgerKeyring';
export { LedgerKeyringV2 } from './LedgerKeyringV2';
export { getAccountPath, LEDGER_BIP44_PATH, LEDGER_LEGACY_PATH, LEDGER_LIVE_PATH, parseDerivationPath } from './paths';
/** The commands of the Ethereum app over a plain connection. */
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
