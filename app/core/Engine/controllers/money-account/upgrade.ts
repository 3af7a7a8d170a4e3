/*
 * Builds the service for the Kravo API and the controller that upgrades money accounts with it.
 * Both get an additional init messenger that can only read the remote feature flags, and both read
 * them when they are needed, not once at start-up. The upgrade controller asks for a plan for each
 * address; the plan joins the vault from the flags, the token, the delegation contract and the
 * environment of the chain. If one of the checks on the way fails, there is no plan. The
 * controller reaches the Kravo service through messenger actions.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  KravoApiService,
  type KravoApiServiceMessenger,
  MoneyAccountUpgradeController,
  type MoneyAccountUpgradeControllerMessenger,
  parseKravoApiConfig,
  parseVaultConfig,
  VAULT_CONFIG_FEATURE_FLAG_KEY,
} from '@nembra/money-account-controller';
import { isSameHex } from '@nembra/primitives';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { AppLogger } from '~/util/logger';
import { getDeleVantroEnvironment } from '~/util/transactions';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

/**
 * The third parameter is never because these messengers only call actions; neither init function
 * subscribes to an event.
 */
type KravoInitMessenger = Messenger<'KravoApiServiceInitialization', RemoteFeatureFlagControllerActions, never>;
type UpgradeInitMessenger = Messenger<
  'MoneyAccountUpgradeControllerInitialization',
  RemoteFeatureFlagControllerActions,
  never
>;

export const kravoApiService: MessengerClient<KravoApiService, KravoApiServiceMessenger, KravoInitMessenger> = {
  getMessenger: getKravoApiServiceMessenger,
  getInitMessenger: getKravoApiServiceInitMessenger,
  init: kravoApiServiceInit,
};

export const moneyAccountUpgradeController: MessengerClient<
  MoneyAccountUpgradeController,
  MoneyAccountUpgradeControllerMessenger,
  UpgradeInitMessenger
> = {
  getMessenger: getMoneyAccountUpgradeControllerMessenger,
  getInitMessenger: getMoneyAccountUpgradeControllerInitMessenger,
  init: moneyAccountUpgradeControllerInit,
};

export function getKravoApiServiceMessenger(parent: RootMessenger): KravoApiServiceMessenger {
  const messenger: KravoApiServiceMessenger = new Messenger({ namespace: 'KravoApiService', parent });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function getKravoApiServiceInitMessenger(parent: RootMessenger): KravoInitMessenger {
  const messenger: KravoInitMessenger = new Messenger({ namespace: 'KravoApiServiceInitialization', parent });
  parent.delegate({ messenger, actions: ['RemoteFeatureFlagController:getState'] });
  return messenger;
}

export function getMoneyAccountUpgradeControllerMessenger(
  parent: RootMessenger,
): MoneyAccountUpgradeControllerMessenger {
  const messenger: MoneyAccountUpgradeControllerMessenger = new Messenger({
    namespace: 'MoneyAccountUpgradeController',
    parent,
  });
  // Everything that the upgrade does outside the controller goes through this list: signing with
  // the keyring, signing and storing delegations, the Kravo calls and finding a network client. A
  // new step that calls another action needs an entry here as well.
  parent.delegate({
    messenger,
    actions: [
      'AuthenticatedUserStorageService:createDelegation',
      'AuthenticatedUserStorageService:listDelegations',
      'DelegationController:signDelegation',
      'KeyringController:signEip7702Authorization',
      'KeyringController:signPersonalMessage',
      'KravoApiService:associateAddress',
      'KravoApiService:createIntents',
      'KravoApiService:createUpgrade',
      'KravoApiService:getAssociatedAddresses',
      'KravoApiService:getIntentsByAddress',
      'KravoApiService:getServiceDetails',
      'KravoApiService:verifyDelegation',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getNetworkClientById',
    ],
  });
  return messenger;
}

export function getMoneyAccountUpgradeControllerInitMessenger(parent: RootMessenger): UpgradeInitMessenger {
  const messenger: UpgradeInitMessenger = new Messenger({
    namespace: 'MoneyAccountUpgradeControllerInitialization',
    parent,
  });
  parent.delegate({ messenger, actions: ['RemoteFeatureFlagController:getState'] });
  return messenger;
}

export function kravoApiServiceInit({
  controllerMessenger,
  initMessenger,
}: InitRequest<KravoApiServiceMessenger, KravoInitMessenger>) {
  // The flag is read at each call: at a first start it arrives after the service is built.
  const baseUrl = () => {
    // Only the one flag is taken; it is undefined until the flags have arrived.
    const { moneyAccountKravoConfig } = initMessenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags;
    try {
      // A configuration that parses to nothing gives undefined, the same result as a malformed
      // one, but only the malformed one is logged. The log entry is repeated at each call while
      // the flag stays malformed.
      return parseKravoApiConfig(moneyAccountKravoConfig)?.baseUrl;
    } catch (error) {
      AppLogger.error(error, 'The flag of the service that upgrades money accounts is malformed');
      return undefined;
    }
  };
  return { controller: new KravoApiService({ messenger: controllerMessenger, baseUrl }) };
}

export function moneyAccountUpgradeControllerInit({
  controllerMessenger,
  getMessengerClient,
  initMessenger,
  persistedState,
}: InitRequest<MoneyAccountUpgradeControllerMessenger, UpgradeInitMessenger>) {
  const transactions = getMessengerClient('TransactionController');
  const controller = new MoneyAccountUpgradeController({
    messenger: controllerMessenger,
    state: persistedState.MoneyAccountUpgradeController,
    // Works from the cheapest check to the dearest: the flag, the token and only then the query
    // about the contract. Undefined means that this address has no plan for now; because the flags
    // are read again at each call, a later call can give one.
    getPlan: async (address) => {
      const { remoteFeatureFlags } = initMessenger.call('RemoteFeatureFlagController:getState');
      const vault = parseVaultConfig(remoteFeatureFlags[VAULT_CONFIG_FEATURE_FLAG_KEY]);
      if (!vault) return undefined;
      // The default applies when the vault names no token, and the comparison below then holds by
      // itself. A vault that names a token passes only if it is the same address.
      const { chainId, underlyingToken: kusd = KUSD_TOKEN_ADDRESS } = vault;
      // The user is not asked about the signatures that follow, so a flag must not put another token of the account in
      // place of this one.
      if (!isSameHex(kusd, KUSD_TOKEN_ADDRESS)) return undefined;
      // Only a contract whose address is signed with this build's key is used.
      const [support] = await transactions.isAtomicBatchSupported({ address, chainIds: [chainId] });
      // One chain is asked about, so the first entry is the answer. An empty result leaves support
      // undefined, and the optional chaining turns that into no plan instead of an exception.
      const delegationContract = support?.upgradeContractAddress;
      if (!delegationContract) return undefined;
      // The chain id is converted for the environment lookup only; the vault keeps its own form.
      // Number turns 0x1 into 1, for example.
      return { vault, kusd, delegationContract, environment: getDeleVantroEnvironment(Number(chainId)) };
    },
  });
  return { controller };
}
