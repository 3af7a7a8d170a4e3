import {
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  KeyringController,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  type KeyringControllerMessenger,
  KeyringTypes,
  mnemonicPhraseToBytes,
} from '@nembra/keyring-controller';
import { MessageSigner, type MessageSignerActions } from '@nembra/message-signer';
import {
  AuthenticationController,
  type AuthenticationControllerActions,
  type AuthenticationControllerEvents,
  type AuthenticationControllerState,
} from '@nembra/profile-sync-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { createEncryptor } from '@nembra/vault-encryptor';
import { testWallets } from 'local-world/wallets';
import { getAuthenticationControllerMessenger } from '~/core/Engine/controllers/authentication-controller';
import { getMoxelControllerMessenger } from '~/core/Engine/controllers/moxel-controller';
import { crypto } from '~/platform/crypto';

export const PASSWORD = 'correct horse';
export const PHRASE = testWallets.manyAccounts.recoveryPhrase;
export const OTHER_PHRASE = testWallets.new.recoveryPhrase;

/** A wallet's keys and its back-end session, with a secure storage that a test can read. */
export async function createTestPhone({
  worldUrl,
  phrase = PHRASE,
  secrets = new Map<string, string>(),
  state,
}: {
  worldUrl: string;
  phrase?: string;
  secrets?: Map<string, string>;
  state?: AuthenticationControllerState;
}) {
  const reports: unknown[] = [];
  const root = new TestRootMessenger<
    KeyringControllerActions | MessageSignerActions | AuthenticationControllerActions,
    KeyringControllerEvents | AuthenticationControllerEvents
  >({ captureException: (error) => reports.push(error) });
  const keyrings = new KeyringController({
    messenger: root.createChild('KeyringController') as KeyringControllerMessenger,
    encryptor: createEncryptor({
      crypto,
      derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 2 } },
    }),
    crypto,
    keyringBuilders: createLocalKeyringBuilders({ crypto, getSeed: async () => new Uint8Array(64) }),
    keyringV2Builders: createLocalKeyringV2Builders(),
  });
  await keyrings.createNewVaultAndRestore(PASSWORD, mnemonicPhraseToBytes(phrase));
  new MessageSigner({ messenger: getMoxelControllerMessenger(root) });
  const services = { areOn: true };
  const authentication = new AuthenticationController({
    messenger: getAuthenticationControllerMessenger(root),
    state,
    config: { authApiUrl: `${worldUrl}/authentication` },
    kestlytics: { agent: 'mobile', getKestlyticsId: async () => 'analytics-id', getAppVersion: () => '1.0.0' },
    tokenStorage: {
      read: async () => secrets.get('tokens'),
      write: async (tokens) => void secrets.set('tokens', tokens),
      remove: async () => void secrets.delete('tokens'),
    },
    isAllowed: () => services.areOn,
  });
  return {
    root,
    keyrings,
    authentication,
    secrets,
    services,
    reports,
    sources: () => keyrings.state.keyrings.map(({ metadata: { id } }) => id),
    importPhrase: async (other: string) => {
      const mnemonic = mnemonicPhraseToBytes(other);
      return (await keyrings.addNewKeyring(KeyringTypes.hd, { mnemonic, numberOfAccounts: 1 })).id;
    },
  };
}
