/*
 * Provides the two builders through which a keyring controller creates QR keyrings, each a
 * function that carries its keyring type.
 */
import { type Keyring, type KeyringBuilder, KeyringTypes, type KeyringV2Builder } from '@nembra/keyring-controller';
import { QrKeyring, QrKeyringV2 } from '@nembra/qr-keyring';
import { crypto } from '~/platform/crypto';
import { getQrKeyringScanner } from './qrKeyringScanner';

/**
 * The scanner is looked up when the builder runs, not when the module loads.
 */
export const qrKeyringBuilder: KeyringBuilder = Object.assign(
  () => new QrKeyring({ bridge: getQrKeyringScanner(), createRequestId: crypto.randomUuid }),
  { type: KeyringTypes.qr },
);

export const qrKeyringV2Builder: KeyringV2Builder = Object.assign(
  (keyring: Keyring, { id }: { id: string }) => new QrKeyringV2(keyring as QrKeyring, id),
  { type: KeyringTypes.qr },
);
