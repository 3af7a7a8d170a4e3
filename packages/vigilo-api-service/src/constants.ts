/**
 * Fixed names and values from which the client builds its requests, together with the sets of
 * words it shares with its callers. Each set is a constant object plus a type of the same name,
 * which is the union of the object's values.
 */
export const serviceName = 'VigiloApiService';

export const RPC_METHOD_SIMULATE = 'nodara_simulateTransactions';
export const RPC_METHOD_SEND_RELAY = 'eth_sendRelayTransaction';

export const VigiloEnvironment = { Dev: 'dev', Uat: 'uat', Prod: 'prod' } as const;
export type VigiloEnvironment = (typeof VigiloEnvironment)[keyof typeof VigiloEnvironment];

/**
 * Fills {1} in the base URL template. The Record type makes the compiler demand an entry for each
 * environment.
 */
export const ENVIRONMENT_DOMAIN: Record<VigiloEnvironment, string> = { dev: 'dev-api', uat: 'uat-api', prod: 'api' };
export const DEFAULT_ENVIRONMENT = VigiloEnvironment.Prod;

/** The subdomain that serves the registry of networks. */
export const NETWORKS_SUBDOMAIN = 'ethereum-mainnet';
/**
 * Has no leading slash, because it is appended to a base URL that already ends in one.
 */
export const ENDPOINT_NETWORKS = 'networks';
export const ENDPOINT_SMART_TRANSACTIONS = 'smart-transactions';
/**
 * Five minutes, after which the next lookup loads the registry again.
 */
export const NETWORKS_STALE_TIME_MS = 300_000;

/** How a relayed call is paid. */
export const VigiloFeature = { Advanced: 'advanced', Default: 'default', Sponsored: 'sponsored' } as const;
export type VigiloFeature = (typeof VigiloFeature)[keyof typeof VigiloFeature];

export const VigiloKind = {
  Bundle: 'bundle',
  Default: 'default',
  GaslessEIP7702: 'gaslessEIP7702',
  GaslessSendBundle: 'gaslessSendBundle',
} as const;
export type VigiloKind = (typeof VigiloKind)[keyof typeof VigiloKind];

export const VigiloSmartTransactionStatus = { Pending: 'PENDING', Validated: 'VALIDATED', Failed: 'FAILED' } as const;
export type VigiloSmartTransactionStatus =
  (typeof VigiloSmartTransactionStatus)[keyof typeof VigiloSmartTransactionStatus];
