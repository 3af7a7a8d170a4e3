import { AccountTreeController } from '@nembra/account-tree-controller';
import { AccountsController } from '@nembra/accounts-controller';
import {
  AddressBookController,
  type AddressBookControllerActions,
  type AddressBookControllerEvents,
  type AddressBookControllerMessenger,
} from '@nembra/address-book-controller';
import type { FetchFunction } from '@nembra/controller-host';
import {
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  KeyringController,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  type KeyringControllerMessenger,
  mnemonicPhraseToBytes,
} from '@nembra/keyring-controller';
import { MessageSigner } from '@nembra/message-signer';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import { MultichainAccountService } from '@nembra/multichain-account-service';
import {
  AuthenticationController,
  type AuthenticationControllerActions,
  type AuthenticationControllerEvents,
  type AuthenticationControllerState,
  UserStorageController,
  type UserStorageControllerActions,
  type UserStorageControllerEvents,
} from '@nembra/profile-sync-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { createEncryptor } from '@nembra/vault-encryptor';
import { testWallets } from 'local-world/wallets';
import { getAccountTreeControllerMessenger } from '~/core/Engine/controllers/account-tree-controller';
import { getAccountsControllerMessenger } from '~/core/Engine/controllers/accounts-controller';
import { getAuthenticationControllerMessenger } from '~/core/Engine/controllers/authentication-controller';
import { getMoxelControllerInitMessenger } from '~/core/Engine/controllers/moxel-controller';
import { getMultichainAccountServiceMessenger } from '~/core/Engine/controllers/multichain-account-service';
import { getUserStorageControllerMessenger } from '~/core/Engine/controllers/user-storage-controller';
import { crypto } from '~/platform/crypto';

export const PASSWORD = 'correct horse';
export const PHRASE = testWallets.manyAccounts.recoveryPhrase;
export const OTHER_PHRASE = testWallets.new.recoveryPhrase;

/** Creates a wallet's keyrings and back-end session, with a secure storage that the test can read. */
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
    | AddressBookControllerActions
    | KeyringControllerActions
    | MoxelControllerActions
    | AuthenticationControllerActions
    | UserStorageControllerActions,
    AddressBookControllerEvents | KeyringControllerEvents | AuthenticationControllerEvents | UserStorageControllerEvents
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
  const signer = new MessageSigner({ messenger: getMoxelControllerInitMessenger(root) });
  root.answer({ 'MoxelController:handleRequest': (request) => signer.handleRequest(request) });
  const services = { areOn: true };
  const network = { isDown: false };
  const fetchFunction: FetchFunction = async (url, init) => {
    if (network.isDown) throw new Error('fetch failed: Unable to resolve host');
    return fetch(url, init);
  };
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
    fetchFunction,
  });
  const accounts = new AccountsController({ messenger: getAccountsControllerMessenger(root) });
  const tree = new AccountTreeController({ messenger: getAccountTreeControllerMessenger(root) });
  const service = new MultichainAccountService({ messenger: getMultichainAccountServiceMessenger(root) });
  const contacts = new AddressBookController({
    messenger: root.createChild('AddressBookController') as AddressBookControllerMessenger,
  });
  const tracked: string[] = [];
  const storage = new UserStorageController({
    messenger: getUserStorageControllerMessenger(root),
    crypto,
    fetchFunction,
    config: {
      userStorageUrl: `${worldUrl}/user-storage`,
      contactSyncing: {
        onContactUpdated: () => tracked.push('updated'),
        onContactDeleted: () => tracked.push('deleted'),
        onContactSyncErroneousSituation: (_, description) => tracked.push(description),
      },
    },
  });
  await service.createMultichainAccountWallet({
    type: 'restore',
    password: PASSWORD,
    mnemonic: mnemonicPhraseToBytes(phrase),
  });
  await accounts.updateAccounts();
  tree.init();
  await service.init();
  return {
    root,
    tree,
    service,
    contacts,
    storage,
    tracked,
    keyrings,
    authentication,
    secrets,
    services,
    network,
    reports,
    sources: () => keyrings.state.keyrings.map(({ metadata: { id } }) => id),
    importPhrase: async (other: string) => {
      const mnemonic = mnemonicPhraseToBytes(other);
      return (await service.createMultichainAccountWallet({ type: 'import', mnemonic })).entropySource;
    },
  };
}
