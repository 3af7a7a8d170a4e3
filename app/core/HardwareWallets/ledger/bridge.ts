import { LedgerBridgeSwitch } from '@nembra/ledger-keyring';

let bridge: LedgerBridgeSwitch | undefined;

/** The one line to a Ledger, whichever keyring asks. */
export function getLedgerBridge(): LedgerBridgeSwitch {
  bridge ??= new LedgerBridgeSwitch();
  return bridge;
}
