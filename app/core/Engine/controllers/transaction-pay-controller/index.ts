import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { TransactionPayController, type TransactionPayControllerMessenger } from '@nembra/transaction-pay-controller';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { isAllowedPayContract } from '~/constants/payContracts';
import { type DelegationTransactionMessenger, getDelegationTransaction } from '~/core/RelayedPayments';
import {
  createPolymarketCallbacks,
  getAmountData,
  getPaymentOverrideData,
  resolveSourceAmount,
} from '~/core/TransactionPay';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const transactionPayController: MessengerClient<
  TransactionPayController,
  TransactionPayControllerMessenger,
  DelegationTransactionMessenger
> = {
  getMessenger: getTransactionPayControllerMessenger,
  getInitMessenger: getTransactionPayControllerInitMessenger,
  init: TransactionPayControllerInit,
};

export function getTransactionPayControllerMessenger(parent: RootMessenger): TransactionPayControllerMessenger {
  const messenger: TransactionPayControllerMessenger = new Messenger({ namespace: 'TransactionPayController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountTrackerController:getState',
      'AssetsController:getStateForTransactionPay',
      'CurrencyRateController:getState',
      'GasFeeController:fetchGasFeeEstimates',
      'GasFeeController:getState',
      'KeyringController:getState',
      'KeyringController:signTypedMessage',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getNetworkClientById',
      'NetworkController:getNetworkConfigurationByChainId',
      'RampsController:getOrder',
      'RampsController:getQuotes',
      'RemoteFeatureFlagController:getState',
      'TokenBalancesController:getState',
      'TokenRatesController:getState',
      'TokensController:getState',
      'TransactionController:addTransactionBatch',
      'TransactionController:estimateGas',
      'TransactionController:estimateGasBatch',
      'TransactionController:estimateGasFee',
      'TransactionController:getGasFeeTokens',
      'TransactionController:getLayer1GasFee',
      'TransactionController:getState',
      'TransactionController:isAtomicBatchSupported',
      'TransactionController:noteRelaySubmission',
      'TransactionController:updateTransaction',
      'VigiloApiService:simulateTransactions',
    ],
    events: [
      'AssetsController:stateChange',
      'CurrencyRateController:stateChange',
      'KeyringController:unlock',
      'TokenRatesController:stateChange',
      'TokensController:stateChange',
      'TransactionController:stateChange',
      'TransactionController:unapprovedTransactionAdded',
    ],
  });
  return messenger;
}

export function getTransactionPayControllerInitMessenger(parent: RootMessenger): DelegationTransactionMessenger {
  const messenger: DelegationTransactionMessenger = new Messenger({
    namespace: 'TransactionPayControllerInit',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'DelegationController:signDelegation',
      'KeyringController:signEip7702Authorization',
      'KeyringController:signPersonalMessage',
      'KeyringController:signTypedMessage',
      'NetworkController:getNetworkClientById',
      'TransactionController:getNonceLock',
      'TransactionController:isAtomicBatchSupported',
    ],
  });
  return messenger;
}

export function TransactionPayControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<TransactionPayControllerMessenger, DelegationTransactionMessenger>) {
  try {
    const controller = new TransactionPayController({
      getAmountData,
      getDelegationTransaction: ({ transaction, isSubsidized = false, ...terms }) =>
        getDelegationTransaction(initMessenger, transaction, isSubsidized, terms),
      getPaymentOverrideData: (request) => getPaymentOverrideData(request, initMessenger),
      messenger: controllerMessenger,
      polymarket: createPolymarketCallbacks(initMessenger),
      resolveSourceAmount,
      services: {
        relayUrl: buildSettings.payRelayUrl,
        acrossUrl: buildSettings.payAcrossUrl,
        intentsUrl: buildSettings.payIntentsUrl,
        hyperliquidUrl: buildSettings.perpsApiUrl,
        kusdAddresses: KUSD_TOKEN_ADDRESS_BY_CHAIN,
        signatureOrigins: buildSettings.paySignatureOrigins.split(','),
        isAllowedContract: isAllowedPayContract,
      },
      state: persistedState.TransactionPayController,
    });
    return { controller };
  } catch (error) {
    AppLogger.error(error, 'Failed to initialize TransactionPayController');
    throw error;
  }
}
