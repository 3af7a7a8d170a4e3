import type { AccountsControllerActions } from '@nembra/accounts-controller';
import {
  ApprovalController,
  type ApprovalControllerActions,
  type ApprovalControllerMessenger,
} from '@nembra/approval-controller';
import type { ConnectivityControllerEvents } from '@nembra/connectivity-controller';
import { type FetchFunction, Messenger } from '@nembra/controller-host';
import {
  GasFeeController,
  type GasFeeControllerActions,
  type GasFeeControllerEvents,
  type GasFeeControllerMessenger,
} from '@nembra/gas-fee-controller';
import {
  createLocalKeyringBuilders,
  createLocalKeyringV2Builders,
  KeyringController,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  type KeyringControllerOptions,
  KeyringTypes,
  mnemonicPhraseToBytes,
} from '@nembra/keyring-controller';
import {
  NetworkController,
  type NetworkControllerActions,
  type NetworkControllerEvents,
  type NetworkControllerMessenger,
} from '@nembra/network-controller';
import { type Hex, type Json, toHex } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import { createSampleAccount, TestRootMessenger } from '@nembra/test-kit';
import {
  type AccountActivityEvents,
  type AddTransactionOptions,
  TransactionController,
  type TransactionControllerActions,
  type TransactionControllerEvents,
  type TransactionControllerMessenger,
  type TransactionControllerOptions,
  type TransactionControllerState,
  type TransactionParams,
} from '@nembra/transaction-controller';
import { createEncryptor, type EncryptorCrypto } from '@nembra/vault-encryptor';
import { testWallets } from '../wallets';

type Actions =
  | AccountsControllerActions
  | ApprovalControllerActions
  | GasFeeControllerActions
  | KeyringControllerActions
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions
  | TransactionControllerActions;
type Events =
  | AccountActivityEvents
  | GasFeeControllerEvents
  | KeyringControllerEvents
  | ConnectivityControllerEvents
  | NetworkControllerEvents
  | RemoteFeatureFlagControllerEvents
  | TransactionControllerEvents;

type Crypto = KeyringControllerOptions['crypto'] & EncryptorCrypto;

/** Opens a keyring with accounts of the test wallet. */
export async function openKeyring(crypto: Crypto, accountCount = 20): Promise<KeyringController> {
  const { recoveryPhrase, password } = testWallets.manyAccounts;
  const root = new TestRootMessenger<KeyringControllerActions, KeyringControllerEvents>();
  const keyring = new KeyringController({
    messenger: root.createChild('KeyringController'),
    encryptor: createEncryptor({ crypto, derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 2 } } }),
    crypto,
    keyringBuilders: createLocalKeyringBuilders({ crypto, getSeed: async () => new Uint8Array() }),
    keyringV2Builders: createLocalKeyringV2Builders(),
  });
  await keyring.createNewVaultAndRestore(password, mnemonicPhraseToBytes(recoveryPhrase));
  await keyring.withKeyring({ type: KeyringTypes.hd }, async (selected) => {
    await selected.keyring.addAccounts?.(accountCount - 1);
  });
  return keyring;
}

export type WalletOptions = Pick<
  TransactionControllerOptions,
  'hooks' | 'publicKeyEIP7702' | 'flush' | 'getSimulationConfig' | 'isSimulationEnabled'
> & {
  worldUrl: string;
  keyring: KeyringController;
  /** The stored state of an earlier run. */
  disk?: Partial<TransactionControllerState>;
  flags?: Record<string, Json>;
  fetchFunction?: FetchFunction;
};

/** Starts the real controllers between a request and the chain. Only the accounts are simulated. */
export function startWallet({ worldUrl, keyring, disk, flags = {}, fetchFunction, ...options }: WalletOptions) {
  const root = new TestRootMessenger<Actions, Events>();
  const accounts = testWallets.manyAccounts.addresses.map((address) => createSampleAccount({ id: address, address }));
  root.answer({
    'AccountsController:getState': () => ({
      internalAccounts: {
        accounts: Object.fromEntries(accounts.map((account) => [account.id, account])),
        selectedAccount: accounts[0]!.id,
      },
      accountIdByAddress: {},
    }),
    'AccountsController:getSelectedAccount': () => accounts[0]!,
    'KeyringController:getState': () => keyring.state,
    'KeyringController:signTransaction': (...args) => keyring.signTransaction(...args),
    'KeyringController:signEip7702Authorization': (authorization) => keyring.signEip7702Authorization(authorization),
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: flags, cacheTimestamp: 0 }),
  });
  const approvalMessenger: ApprovalControllerMessenger = new Messenger({
    namespace: 'ApprovalController',
    parent: root,
  });
  const networkMessenger: NetworkControllerMessenger = new Messenger({ namespace: 'NetworkController', parent: root });
  const gasFeeMessenger: GasFeeControllerMessenger = new Messenger({ namespace: 'GasFeeController', parent: root });
  const transactionMessenger: TransactionControllerMessenger = new Messenger({
    namespace: 'TransactionController',
    parent: root,
  });
  root.delegate({
    messenger: networkMessenger,
    actions: ['RemoteFeatureFlagController:getState'],
    events: ['ConnectivityController:stateChange', 'RemoteFeatureFlagController:stateChange'],
  });
  root.delegate({
    messenger: gasFeeMessenger,
    actions: [
      'NetworkController:getEIP1559Compatibility',
      'NetworkController:getNetworkClientById',
      'NetworkController:getNetworkConfigurationByNetworkClientId',
      'NetworkController:getState',
    ],
    events: ['NetworkController:networkDidChange'],
  });
  root.delegate({
    messenger: transactionMessenger,
    actions: [
      'AccountsController:getSelectedAccount',
      'AccountsController:getState',
      'ApprovalController:addRequest',
      'GasFeeController:fetchGasFeeEstimates',
      'KeyringController:getState',
      'KeyringController:signEip7702Authorization',
      'KeyringController:signTransaction',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getEIP1559Compatibility',
      'NetworkController:getNetworkClientById',
      'NetworkController:getNetworkClientRegistry',
      'NetworkController:getState',
      'RemoteFeatureFlagController:getState',
    ],
    events: ['AccountActivityService:transactionUpdated', 'NetworkController:stateChange'],
  });

  const approvals = new ApprovalController({ messenger: approvalMessenger });
  const networks = new NetworkController({
    messenger: networkMessenger,
    nodaraProjectId: 'test-key',
    nodeUrlForm: `${worldUrl}/chains/{network}/v3/{key}`,
    getRpcServiceOptions: () => ({
      fetchFunction,
      timeoutMs: 2_000,
      retryDelaysMs: [10],
      policyOptions: { circuitBreakDurationMs: 100 },
    }),
    getBlockTrackerOptions: () => ({ pollingInterval: 200, retryTimeout: 200 }),
  });
  const gasFees = new GasFeeController({
    messenger: gasFeeMessenger,
    clientId: 'test',
    EIP1559APIEndpoint: `${worldUrl}/gas/networks/<chain_id>/suggestedGasFees`,
    legacyAPIEndpoint: `${worldUrl}/gas/networks/<chain_id>/gasPrices`,
    getCurrentNetworkLegacyGasAPICompatibility: () => true,
  });
  const transactions = new TransactionController({
    messenger: transactionMessenger,
    state: disk,
    getSimulationConfig: (chainId) => ({ url: `${worldUrl}/simulation/${Number(chainId)}` }),
    isSimulationEnabled: () => true,
    ...options,
  });
  networks.init();
  transactions.init();

  return {
    root,
    approvals,
    networks,
    transactions,
    /** Reads a transaction's current record. */
    read: (id: string) => transactions.state.transactions.find((transaction) => transaction.id === id),
    /** Adds a transaction on Ethereum and approves it. */
    async send(params: TransactionParams, addOptions: Partial<AddTransactionOptions> = {}) {
      const added = await transactions.addTransaction(params, { networkClientId: 'mainnet', ...addOptions });
      if (addOptions.requireApproval !== false) await approvals.acceptRequest(added.transactionMeta.id);
      return { id: added.transactionMeta.id, hash: (await added.result) as Hex };
    },
    stop(): void {
      for (const controller of [transactions, gasFees, networks, approvals]) controller.destroy();
    },
  };
}

export type TestWalletInUse = ReturnType<typeof startWallet>;

export const payment = ({ from, to, valueWei }: { from: Hex; to: Hex; valueWei: bigint }): TransactionParams => ({
  from,
  to,
  value: toHex(valueWei),
});
