/*
 * Assembles the KeyringController: encryption, backup, the signing route and the builders for each
 * supported kind of keyring. The builders are gathered first by getInstanceOptions and then passed
 * to init as options. Signatures of hardware keyrings are routed through the device flow, and
 * locking the wallet ends the device session. The builders get their own messenger, separate from
 * the controller's, for reading a seed.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  type HdKeyringV2,
  type KeyringBuilder,
  KeyringController,
  type KeyringControllerActions,
  type KeyringControllerMessenger,
  type KeyringControllerOptions,
  type KeyringControllerState,
  type KeyringV2Builder,
} from '@nembra/keyring-controller';
import { getVaultFromBackup } from '~/core/BackupVault';
import { encryptorFactory } from '~/core/Encryptor';
import {
  getWalletTypeOfKeyring,
  hardwareWalletSession,
  ledgerKeyringBuilder,
  ledgerKeyringV2Builder,
  signWithDevice,
} from '~/core/HardwareWallets';
import {
  getLegacyMoxelKeyringBuilderMessenger,
  moxelKeyringV2AdaptedAsV1Builder,
  moxelKeyringV2Builder,
} from '~/core/Moxels';
import { qrKeyringBuilder, qrKeyringV2Builder } from '~/core/QrKeyring';
import { crypto } from '~/platform/crypto';
import { AppLogger } from '~/util/logger';

export type KeyringControllerInstanceOptions = Pick<
  KeyringControllerOptions,
  'keyringBuilders' | 'keyringV2Builders'
> & {
  /** Defaults to the encryptor with 600,000 iterations. */
  encryptor?: KeyringControllerOptions['encryptor'];
};

/**
 * Local to this client and different from the request type of the other clients: the state is this
 * controller's own part, and the builders arrive as options.
 */
type InitRequest = {
  state?: Partial<KeyringControllerState>;
  messenger: KeyringControllerMessenger;
  options: KeyringControllerInstanceOptions;
};

export const keyringController = {
  name: 'KeyringController',
  getMessenger: (parent: RootMessenger): KeyringControllerMessenger =>
    new Messenger({ namespace: 'KeyringController', parent }),
  getInstanceOptions: getKeyringControllerInstanceOptions,
  // The encryptor is taken out of the options so that the default applies when it is left out; the
  // rest, the two builder lists, is spread into the constructor.
  init: ({ state, messenger, options: { encryptor = encryptorFactory(), ...options } }: InitRequest) => {
    messenger.subscribe('KeyringController:lock', () => hardwareWalletSession.end());
    return new KeyringController({
      state,
      messenger,
      encryptor,
      crypto,
      ...options,
      // A keyring type without a hardware wallet type signs at once. For the others, sign is
      // handed on and signWithDevice decides when it runs.
      signingGate: (signature, sign) =>
        getWalletTypeOfKeyring(signature.keyringType) ? signWithDevice(signature, sign) : sign(),
      // A failed backup read is reported as undefined, so the caller has one value to test for a
      // missing vault.
      readBackup: async () => {
        const backup = await getVaultFromBackup();
        return backup.success ? backup.vault : undefined;
      },
      onUnreadableKeyring: (type) =>
        AppLogger.error(new Error('A stored keyring could not be rebuilt and stays as it is'), { extras: { type } }),
    });
  },
} as const;

export function getKeyringControllerInstanceOptions(parent: RootMessenger): KeyringControllerInstanceOptions {
  return { keyringBuilders: getKeyringBuilders(parent), keyringV2Builders: getKeyringV2Builders() };
}

/** One entry for each kind of keyring that the wallet supports. */
export function getKeyringBuilders(parent: RootMessenger): KeyringBuilder[] {
  const messenger: Messenger<'KeyringControllerInit', KeyringControllerActions> = new Messenger({
    namespace: 'KeyringControllerInit',
    parent,
  });
  parent.delegate({ messenger, actions: ['KeyringController:withKeyringV2Unsafe'] });
  // The action belongs to the controller that these builders are used to construct. That works
  // because the call is made when getSeed runs, not when it is defined.
  const getSeed = (id: string) =>
    messenger.call('KeyringController:withKeyringV2Unsafe', { id }, async ({ keyring }) => {
      // The cast holds only for ids of HD keyrings; getSeed must not be given another kind.
      return (keyring as HdKeyringV2).seed;
    }) as Promise<Uint8Array>;
  return [
    ...createLocalKeyringBuilders({ crypto, getSeed }),
    ledgerKeyringBuilder,
    qrKeyringBuilder,
    moxelKeyringV2AdaptedAsV1Builder(getLegacyMoxelKeyringBuilderMessenger(parent)),
  ];
}

/**
 * The V2 counterpart of getKeyringBuilders. Local, hardware, QR and Moxel keyrings appear in both
 * lists, so a new kind usually needs an entry in each.
 */
export function getKeyringV2Builders(): KeyringV2Builder[] {
  return [...createLocalKeyringV2Builders(), ledgerKeyringV2Builder, qrKeyringV2Builder, moxelKeyringV2Builder()];
}
