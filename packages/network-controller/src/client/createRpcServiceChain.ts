import {
  BrokenCircuitError,
  createServicePolicy,
  type FetchFunction,
  type ServicePolicy,
  type ServicePolicyOptions,
  wait,
} from '@nembra/controller-host';
import { isHex } from '@nembra/primitives';
import { keccak256 } from 'viem';
import type { NodeUrlForm } from '../nodeProvider';
import type { NodeRequest, RpcFailoverMode } from '../types';
import type { RetryReason } from './classifyRetryReason';
import { getAvailableEndpoints } from './getAvailableEndpoints';
import { RpcEndpointError, sendRpcRequest } from './sendRpcRequest';

export type RpcServiceOptions = {
  fetchFunction?: FetchFunction;
  /** The time limit of one attempt. */
  timeoutMs?: number;
  /** The delays before a request is sent again to the same endpoint. */
  retryDelaysMs?: number[];
  policyOptions?: Pick<ServicePolicyOptions, 'maxConsecutiveFailures' | 'circuitBreakDurationMs'>;
  /** While the phone is offline, failures do not count against an endpoint. */
  isOffline?: () => boolean;
};

export type RpcServiceChain = {
  request(request: NodeRequest): Promise<unknown>;
  setRpcFailoverMode(mode: RpcFailoverMode): void;
};

export type RpcServiceChainOptions = {
  primaryEndpointUrl: string;
  failoverRpcUrls?: string[];
  rpcFailoverMode: RpcFailoverMode;
  nodeUrlForm: NodeUrlForm;
  getRpcServiceOptions(endpointUrl: string): RpcServiceOptions;
  /** Called when all endpoints have failed, and when one answers again. */
  onAvailabilityChange?(isAvailable: boolean): void;
  /** Called when an endpoint has failed so often that it is skipped for a while. */
  onEndpointUnavailable?(endpointUrl: string, error: unknown): void;
};

type RpcService = Required<Pick<RpcServiceOptions, 'timeoutMs' | 'retryDelaysMs' | 'isOffline'>> & {
  url: string;
  fetchFunction?: FetchFunction;
  policy: ServicePolicy;
};

const LOST_CONNECTION: readonly RetryReason[] = ['connection_failed', 'connection_reset'];

/**
 * Sends requests to the first endpoint that answers. A quick failure is retried at the same endpoint. A timeout is
 * not, since the user has already waited.
 */
export function createRpcServiceChain(options: RpcServiceChainOptions): RpcServiceChain {
  const services = new Map<string, RpcService>();
  let rpcFailoverMode = options.rpcFailoverMode;
  let isAvailable = true;

  function serviceOf(url: string): RpcService {
    const service = services.get(url) ?? createRpcService(url, options);
    services.set(url, service);
    return service;
  }

  function setAvailable(value: boolean): void {
    if (value === isAvailable) return;
    isAvailable = value;
    options.onAvailabilityChange?.(value);
  }

  async function request(rpcRequest: NodeRequest): Promise<unknown> {
    let failure: unknown;
    for (const { url } of getAvailableEndpoints({ ...options, rpcFailoverMode })) {
      const service = serviceOf(url);
      for (let attempt = 0; ; attempt += 1) {
        try {
          const result = await send(service, rpcRequest);
          setAvailable(true);
          return result;
        } catch (error) {
          if (error instanceof BrokenCircuitError) {
            failure ??= error;
            break;
          }
          if (!(error instanceof RpcEndpointError)) {
            setAvailable(true);
            const sentHash = failure && (await findSentTransaction(service, rpcRequest));
            if (sentHash) return sentHash;
            throw error;
          }
          failure = error;
          const delayMs = service.retryDelaysMs[attempt];
          if (error.reason === 'timed_out' || delayMs === undefined || service.isOffline()) break;
          await wait(delayMs);
        }
      }
    }
    if (!serviceOf(options.primaryEndpointUrl).isOffline()) setAvailable(false);
    throw failure;
  }

  return {
    request,
    setRpcFailoverMode(mode) {
      rpcFailoverMode = mode;
    },
  };
}

function createRpcService(url: string, options: RpcServiceChainOptions): RpcService {
  const {
    fetchFunction,
    timeoutMs = 10_000,
    retryDelaysMs = [250, 1_000],
    isOffline = () => false,
    policyOptions = {},
  } = options.getRpcServiceOptions(url);
  const policy = createServicePolicy({
    maxConsecutiveFailures: 6,
    circuitBreakDurationMs: 20_000,
    ...policyOptions,
    maxRetries: 0,
    retryFilterPolicy: (error) => error instanceof RpcEndpointError && !isOffline(),
    // A payment sends several requests at once. A short gap in the phone's connection must not block the next payment.
    isMomentary: (error) => error instanceof RpcEndpointError && LOST_CONNECTION.includes(error.reason),
  });
  policy.onBreak(({ error }) => options.onEndpointUnavailable?.(url, error));
  return { url, fetchFunction, timeoutMs, retryDelaysMs, isOffline, policy };
}

function send({ url, policy, ...options }: RpcService, request: NodeRequest): Promise<unknown> {
  return policy.execute(() => sendRpcRequest(url, request, options));
}

/**
 * A transaction whose first request got no answer may already be published. The node then refuses the retry, and
 * reporting that as a failure would make the user pay twice.
 */
async function findSentTransaction(service: RpcService, { method, params }: NodeRequest): Promise<unknown> {
  const [rawTransaction] = Array.isArray(params) ? params : [];
  if (method !== 'eth_sendRawTransaction' || !isHex(rawTransaction)) return undefined;
  const hash = keccak256(rawTransaction);
  const transaction = await send(service, { method: 'eth_getTransactionByHash', params: [hash] }).catch(
    () => undefined,
  );
  return transaction ? hash : undefined;
}
