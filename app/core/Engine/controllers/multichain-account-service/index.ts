/*
 * Builds the multichain account service with its providers, their time limits and a lookup for
 * active addresses. Solana, Bitcoin and Tron providers are set up by configuration under their
 * names, while the Stellar provider is constructed here and wrapped with a check on its feature
 * flag. The flag and the user's preference are read when the callbacks run, not when the service
 * is built.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  type AccountProviderConfig,
  AccountProviderWrapper,
  BTC_ACCOUNT_PROVIDER_NAME,
  MultichainAccountService,
  type MultichainAccountServiceMessenger,
  SOL_ACCOUNT_PROVIDER_NAME,
  TRX_ACCOUNT_PROVIDER_NAME,
  XlmAccountProvider,
} from '@nembra/multichain-account-service';
import { MultichainNetworkService } from '@nembra/multichain-network-controller';
import { apiClient } from '~/core/apiClient';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectIsStellarAccountsEnabled } from '~/selectors/featureFlagController';
import { EngineHolder } from '../../holder';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

/**
 * Shared by the Solana, Bitcoin and Tron entries as one object, and the base for Stellar. A change
 * here therefore reaches all four.
 */
const accountProviderConfig: AccountProviderConfig = {
  maxConcurrency: 1,
  discovery: { timeoutMs: 2000, maxAttempts: 3, backOffMs: 1000 },
  createAccounts: { timeoutMs: 3000 },
  resyncAccounts: { autoRemoveExtraMoxelAccounts: false },
};

export const multichainAccountService: MessengerClient<MultichainAccountService, MultichainAccountServiceMessenger> = {
  getMessenger: getMultichainAccountServiceMessenger,
  init: multichainAccountServiceInit,
};

export function getMultichainAccountServiceMessenger(parent: RootMessenger): MultichainAccountServiceMessenger {
  const messenger: MultichainAccountServiceMessenger = new Messenger({
    namespace: 'MultichainAccountService',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:listMultichainAccounts',
      'AccountsController:getAccountByAddress',
      'AccountsController:getAccount',
      'AccountsController:getAccounts',
      'KeyringController:getState',
      'KeyringController:withKeyring',
      'KeyringController:withKeyringV2',
      'KeyringController:addNewKeyring',
      'KeyringController:getKeyringsByType',
      'KeyringController:createNewVaultAndKeychain',
      'KeyringController:createNewVaultAndRestore',
      'NetworkController:getNetworkClientById',
      'NetworkController:findNetworkClientIdByChainId',
      'MoxelAccountService:ensureReady',
    ],
    events: ['AccountsController:accountRemoved'],
  });
  return messenger;
}

export function multichainAccountServiceInit({ controllerMessenger }: InitRequest<MultichainAccountServiceMessenger>) {
  // The override must follow the spread, or the shared 3000 ms would win over 10,000 ms. The
  // spread is shallow: createAccounts is replaced whole, so a field added to the shared
  // createAccounts would not carry over to Stellar.
  const stellarProvider = new XlmAccountProvider(controllerMessenger, {
    ...accountProviderConfig,
    createAccounts: { timeoutMs: 10_000 },
  });
  // hasStore comes first so that a call before the store exists yields false without touching the
  // store. Later calls follow the current flag.
  const isStellarOffered = () => ReduxService.hasStore && selectIsStellarAccountsEnabled(ReduxService.store.getState());
  const networkService = new MultichainNetworkService({ apiClient });
  // Resolves to the addresses with activity, in their given order. With the preference off it
  // resolves to an empty list and sends no request, and a failed request rejects to the caller.
  const findActiveAddresses = async (addresses: string[]) => {
    // A request for several addresses tells the service that they have one owner, so it needs the user's consent.
    if (!EngineHolder.context.PreferencesController.state.isMultiAccountBalancesEnabled) return [];
    const activity = await networkService.fetchNetworkActivity(addresses);
    // Lookup uses the lower-case form, but the original spelling is returned. For ['0xAB', '0xCD']
    // and activity holding one active chain under '0xab', the result is ['0xAB']; a missing entry
    // or an empty activeChains drops the address.
    return addresses.filter((address) => activity[address.toLowerCase()]?.activeChains.length);
  };
  return {
    controller: new MultichainAccountService({
      messenger: controllerMessenger,
      findActiveAddresses,
      providers: [new AccountProviderWrapper(stellarProvider, isStellarOffered)],
      providerConfigs: {
        [SOL_ACCOUNT_PROVIDER_NAME]: accountProviderConfig,
        [BTC_ACCOUNT_PROVIDER_NAME]: accountProviderConfig,
        [TRX_ACCOUNT_PROVIDER_NAME]: accountProviderConfig,
      },
    }),
    memStateKey: null,
    persistedStateKey: null,
  };
}
