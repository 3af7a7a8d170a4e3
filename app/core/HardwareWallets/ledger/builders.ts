import {
  type Keyring,
  type KeyringBuilder,
  type KeyringMetadata,
  KeyringTypes,
  type KeyringV2Builder,
} from '@nembra/keyring-controller';
import { LedgerKeyring, LedgerKeyringV2 } from '@nembra/ledger-keyring';
import { getLedgerBridge } from './bridge';

const { ledger: type } = KeyringTypes;

export const ledgerKeyringBuilder: KeyringBuilder = Object.assign(
  () => new LedgerKeyring({ bridge: getLedgerBridge() }),
  { type },
);

export const ledgerKeyringV2Builder: KeyringV2Builder = Object.assign(
  (keyring: Keyring, { id }: KeyringMetadata) => {
    if (!(keyring instanceof LedgerKeyring)) throw new Error(`Expected a keyring of type ${type}`);
    return new LedgerKeyringV2(keyring, id);
  },
  { type },
);
