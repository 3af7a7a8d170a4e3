import { LedgerBridgeSwitch } from '@nembra/ledger-keyring';

let bridge: LedgerBridgeSwitch | undefined;

/** Returns the only bridge to a Ledger, which all keyrings share. */
export function getLedgerBridge(): LedgerBridgeSwitch {
  bridge ??= new LedgerBridgeSwitch();
  return bridge;
}
