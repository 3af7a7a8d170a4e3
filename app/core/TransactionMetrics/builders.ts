/*
 * Builds the groups of analytics properties that go with a transaction event, each from the
 * request or from the transaction alone. A builder with nothing to report returns the shared empty
 * set, and the values it does report go into `properties`, leaving `sensitiveProperties` empty.
 * Some builders depend on the event's category: the node's domain, the hash and the smart
 * transaction's status wait for the final event, whereas A/B tests belong to the first one.
 */
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { NODARA_PROJECT_ID } from '~/constants/network';
import { takeTransactionAbTestAttributionForTransaction } from '~/core/ABTests';
import { selectIsPna25Acknowledged } from '~/selectors/legalNotices';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import {
  selectShouldUseSmartTransaction,
  selectSmartTransactionsEnabled,
  selectSmartTransactionsOptInStatus,
} from '~/selectors/smartTransactionsController';
import type { AnalyticsEventDefinition, AnalyticsProperties } from '~/util/analytics/types';
import { createProjectLogger } from '~/util/logger';
import { hostnameOf, isPublicEndpointUrl } from '~/util/networks';
import {
  getClientForTransactionMetadata,
  getClientVersionForTransactionMetadata,
  sanitizeOrigin,
} from '~/util/transactions';
import { TRANSACTION_EVENTS } from './constants';
import type { MetricsBuilder, MetricsRequest, PropertySet } from './types';

const log = createProjectLogger('transaction-metrics');

/**
 * One object serves all callers, so it is frozen at both levels: a write to it throws instead of
 * leaking into the next event. Merge it into a new object.
 */
export const EMPTY_METRICS: PropertySet = Object.freeze({
  properties: Object.freeze({}),
  sensitiveProperties: Object.freeze({}),
});

const toSet = (properties: AnalyticsProperties): PropertySet => ({ properties, sensitiveProperties: {} });

/** Whether this is the last event that is reported for a transaction. */
export const isFinalizedEvent = ({ category }: AnalyticsEventDefinition): boolean =>
  category === TRANSACTION_EVENTS.TRANSACTION_FINALIZED.category;

/** The properties of every event. They contain no address and no amount. */
export const getBaseProperties: MetricsBuilder = ({ transactionMeta }) => {
  const { chainId, origin, status, type } = transactionMeta;
  return toSet({
    chain_id: chainId,
    client: getClientForTransactionMetadata(),
    client_version: getClientVersionForTransactionMetadata(),
    source: sanitizeOrigin(origin),
    status,
    transaction_type: type,
  });
};

export function getSecurityAlertResponseProperties({ transactionMeta }: Pick<MetricsRequest, 'transactionMeta'>) {
  const { securityAlertResponse } = transactionMeta;
  if (!securityAlertResponse) return EMPTY_METRICS;
  const { providerRequestsCount = {}, reason, result_type } = securityAlertResponse;
  // Both customizations below depend on the same result type, so at most one of them is set and
  // neither overwrites the other.
  const isLoading = result_type === 'RequestInProgress';
  // Gives each provider a property of its own: a count of 2 under `eth_call` becomes
  // `ppom_eth_call_count: 2`.
  const counts = Object.entries(providerRequestsCount).map(([provider, count]) => [`ppom_${provider}_count`, count]);
  return toSet({
    security_alert_response: isLoading ? 'loading' : result_type,
    security_alert_reason: reason,
    ...(result_type === 'Malicious' && { ui_customizations: ['flagged_as_malicious'] }),
    ...(isLoading && { ui_customizations: ['security_alert_loading'] }),
    ...Object.fromEntries(counts),
  });
}

export function getSimulationValuesProperties({ transactionMeta }: Pick<MetricsRequest, 'transactionMeta'>) {
  // A value that is missing leaves its property out, which keeps "not simulated" apart from a
  // total of zero: the text "0" still passes the check and is reported as 0.
  const { receiving, sending } = transactionMeta.assetsFiatValues ?? {};
  return toSet({
    ...(sending && { simulation_sending_assets_total_value: Number(sending) }),
    ...(receiving && { simulation_receiving_assets_total_value: Number(receiving) }),
  });
}

/** The node's domain, unless it is a private one. */
export const getRPCMetricsProperties: MetricsBuilder = ({ eventType, getState, transactionMeta }) => {
  if (!isFinalizedEvent(eventType)) return EMPTY_METRICS;
  const network = selectNetworkConfigurationByChainId(getState(), transactionMeta.chainId);
  // The network may be unknown or may come without endpoints. The empty list lets the search below
  // end without a result instead of throwing.
  const endpoints = network && 'rpcEndpoints' in network ? network.rpcEndpoints : [];
  // Looks for the endpoint that this transaction used, which need not be the network's current
  // default.
  const url = endpoints.find(({ networkClientId }) => networkClientId === transactionMeta.networkClientId)?.url;
  // An unknown endpoint, a URL that is not public and a URL without a host name all lead to the
  // empty set, so a missing domain does not tell which of them applied.
  const domain = url && isPublicEndpointUrl(url, NODARA_PROJECT_ID) ? hostnameOf(url) : undefined;
  return domain ? toSet({ rpc_domain: domain }) : EMPTY_METRICS;
};

export const getStxMetricsProperties: MetricsBuilder = async (request) => {
  // The selectors and the messenger call are all inside this block. If one throws, the error is
  // logged and the promise still resolves, with an empty set.
  try {
    const { eventType, getState, transactionMeta } = request;
    const state = getState();
    const isUsed = selectShouldUseSmartTransaction(state, transactionMeta.chainId);
    const flags = {
      is_smart_transactions_user_opt_in: selectSmartTransactionsOptInStatus(state),
      is_smart_transactions_available: selectSmartTransactionsEnabled(state, transactionMeta.chainId),
      is_smart_transaction: isUsed,
    };
    // Until the final event only the flags are reported. The relay's status is looked up at the
    // end, and only if the settings call for a smart transaction.
    return toSet(isUsed && isFinalizedEvent(eventType) ? getSmartTransactionMetricsProperties(request, flags) : flags);
  } catch (error) {
    log('Error getting smart transaction metrics', error);
    return EMPTY_METRICS;
  }
};

/** How the relay has ended the transaction, if it was sent there. */
function getSmartTransactionMetricsProperties(
  { initMessenger, transactionMeta }: MetricsRequest,
  flags: AnalyticsProperties,
): AnalyticsProperties {
  const { smartTransactions } = initMessenger.call('SmartTransactionsController:getState').smartTransactionsState;
  const uuid = transactionMeta.relay?.uuid;
  // The list is kept per chain, and the relay's uuid links an entry to this transaction. Without a
  // uuid, a list for the chain or a matching entry, `is_smart_transaction` turns from true to
  // false: at the end it tells what happened, not what the settings asked for.
  const found = uuid && smartTransactions[transactionMeta.chainId]?.find((transaction) => transaction.uuid === uuid);
  return found ? { ...flags, smart_transaction_status: found.status } : { ...flags, is_smart_transaction: false };
}

/** The hash leads to the user's accounts, so it needs their consent. */
export const getHashMetricsProperties: MetricsBuilder = ({ eventType, getState, transactionMeta }) => {
  if (!isFinalizedEvent(eventType)) return EMPTY_METRICS;
  // The consent is read when the event is built. Without it the property is still named, but its
  // value is undefined.
  const isAcknowledged = selectIsPna25Acknowledged(getState());
  return toSet({ transaction_hash: isAcknowledged ? transactionMeta.hash : undefined });
};

/**
 * The element type allows undefined because a transaction may have no type. Such a transaction
 * matches no entry and gets no test properties.
 */
const AB_TESTED_TYPES: readonly (TransactionType | undefined)[] = [
  TransactionType.swap,
  TransactionType.bridge,
  TransactionType.swapApproval,
  TransactionType.swapAndSend,
  TransactionType.bridgeApproval,
  TransactionType.moneyAccountDeposit,
  TransactionType.moneyAccountWithdraw,
  TransactionType.perpsAcrossDeposit,
  TransactionType.perpsDeposit,
  TransactionType.perpsDepositAndOrder,
  TransactionType.perpsRelayDeposit,
  TransactionType.perpsWithdraw,
  TransactionType.predictAcrossDeposit,
  TransactionType.predictClaim,
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
  TransactionType.predictWithdraw,
  TransactionType.predictRelayDeposit,
];

export function getSwapTransactionActiveAbTestProperties({
  eventType,
  transactionMeta,
}: {
  eventType: AnalyticsEventDefinition;
  transactionMeta: TransactionMeta;
}): PropertySet {
  const isAdded = eventType.category === TRANSACTION_EVENTS.TRANSACTION_ADDED.category;
  if (!isAdded || !AB_TESTED_TYPES.includes(transactionMeta.type)) return EMPTY_METRICS;
  // Asked for only after the event and the type have matched, so other events never touch the
  // attribution. Keep this call behind the check above.
  const tests = takeTransactionAbTestAttributionForTransaction();
  return tests?.length ? toSet({ active_ab_tests: tests }) : EMPTY_METRICS;
}
