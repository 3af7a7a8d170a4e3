/*
 * Talks to the relay over HTTP: simulation and submission are JSON-RPC calls, while the network
 * list and the status are plain GET requests. Each operation first looks the chain up in the
 * registry of networks, which yields the host to address, so an unknown chain fails before its own
 * request is sent. The registry is the only state that changes; it is cached for a limited time
 * and shared by concurrent callers. Answers pass a schema check before they reach the caller.
 * VigiloApiService adds the token lookup through the messenger and exposes simulation as an
 * action.
 */
import {
  createModuleLogger,
  createProjectLogger,
  type FetchFunction,
  fetchAndRead,
  HttpError,
  isYoungerThan,
} from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import * as v from 'valibot';
import {
  DEFAULT_ENVIRONMENT,
  ENDPOINT_NETWORKS,
  ENDPOINT_SMART_TRANSACTIONS,
  ENVIRONMENT_DOMAIN,
  NETWORKS_STALE_TIME_MS,
  NETWORKS_SUBDOMAIN,
  RPC_METHOD_SEND_RELAY,
  RPC_METHOD_SIMULATE,
  serviceName,
  type VigiloEnvironment,
} from './constants';
import { VigiloApiResponseValidationError, VigiloChainNotSupportedError, VigiloJsonRpcError } from './errors';
import {
  type VigiloNetworkFeature,
  type VigiloNetworkRegistry,
  VigiloNetworkRegistryStruct,
  VigiloRelaySubmitResponseStruct,
  type VigiloSimulationResponse,
  VigiloSimulationResponseStruct,
  type VigiloSmartTransactionResponse,
  VigiloSmartTransactionResponseStruct,
} from './structs';
import type { RelayTransaction, VigiloApiServiceMessenger, VigiloSimulationRequest } from './types';

const projectLogger = createProjectLogger('vigilo-api-service');
const log = createModuleLogger(projectLogger, serviceName);

/**
 * Applies to each request separately, so an operation that must first load the registry can take
 * about twice as long.
 */
const TIMEOUT_MS = 10_000;

export type VigiloClientOptions = {
  fetch: FetchFunction;
  /** May throw or return undefined: the request is then sent without a token. */
  getBearerToken: () => Promise<string | undefined>;
  /** A URL that ends in "/", with {0} for the network and {1} for the environment's domain. */
  baseUrlTemplate: string;
  clientId?: string;
  clientVersion?: string;
  environment?: VigiloEnvironment;
};

export type VigiloApiServiceOptions = Omit<VigiloClientOptions, 'getBearerToken'> & {
  messenger: VigiloApiServiceMessenger;
};

/**
 * The client of the relay: simulates calls, has the relay send a call, and reads its status. It never retries by
 * itself.
 */
export class VigiloClient {
  readonly #options: VigiloClientOptions;
  /**
   * Holds the promise and not its result, so callers that arrive while the request is still
   * running can share it.
   */
  #registry: { networks: Promise<VigiloNetworkRegistry>; fetchedAt: number } | undefined;

  constructor(options: VigiloClientOptions) {
    this.#options = options;
  }

  async simulateTransactions(chainId: Hex, request: VigiloSimulationRequest): Promise<VigiloSimulationResponse> {
    // No feature is named, so the chain only has to be listed. submitRelayTransaction also
    // requires the relayTransactions flag.
    const url = await this.#getUrl(chainId);
    return check(VigiloSimulationResponseStruct, await this.#call(url, RPC_METHOD_SIMULATE, [request]));
  }

  async submitRelayTransaction({ chainId, ...call }: RelayTransaction): Promise<{ uuid: string }> {
    const url = await this.#getUrl(chainId, 'relayTransactions');
    const answer = await this.#call(url, RPC_METHOD_SEND_RELAY, [{ chainId, ...call }]);
    return check(VigiloRelaySubmitResponseStruct, answer);
  }

  async getSmartTransaction(chainId: Hex, uuid: string): Promise<VigiloSmartTransactionResponse> {
    const url = await this.#getUrl(chainId);
    // Encoding the uuid keeps characters such as "/" or "?" from changing the path of the request.
    const path = `${ENDPOINT_SMART_TRANSACTIONS}/${encodeURIComponent(uuid)}`;
    return check(VigiloSmartTransactionResponseStruct, await this.#get(`${url}${path}`, 'smart-transaction status'));
  }

  /** Whether the relay supports a feature on a chain. Throws when the relay cannot be reached. */
  async isSupported(chainId: Hex, feature: VigiloNetworkFeature): Promise<boolean> {
    // The registry is keyed by decimal id, so "0xa4b1" is looked up as "42161". An unlisted chain
    // and an absent flag both give false.
    return (await this.#getNetworks())[String(Number(chainId))]?.[feature] === true;
  }

  /** Clears the cached list of networks. */
  refresh(): void {
    this.#registry = undefined;
  }

  #urlOf(network: string): string {
    const { baseUrlTemplate, environment = DEFAULT_ENVIRONMENT } = this.#options;
    // The replacements are functions because a plain string would have patterns such as "$&"
    // interpreted. In production, "{0}.{1}" becomes "ethereum-mainnet.api" for that network.
    return baseUrlTemplate.replace('{0}', () => network).replace('{1}', () => ENVIRONMENT_DOMAIN[environment]);
  }

  async #getUrl(chainId: Hex, feature?: VigiloNetworkFeature): Promise<string> {
    const entry = (await this.#getNetworks())[String(Number(chainId))];
    if (!entry || (feature && !entry[feature])) throw new VigiloChainNotSupportedError(chainId, feature);
    return this.#urlOf(entry.network);
  }

  /** Concurrent callers share one request. A failure is not cached. */
  #getNetworks(): Promise<VigiloNetworkRegistry> {
    const known = this.#registry;
    if (known && isYoungerThan(NETWORKS_STALE_TIME_MS, known.fetchedAt)) return known.networks;
    const networks = this.#get(`${this.#urlOf(NETWORKS_SUBDOMAIN)}${ENDPOINT_NETWORKS}`, 'network registry').then(
      (answer) => check(VigiloNetworkRegistryStruct, answer),
    );
    // The age counts from the start of the request, not from the arrival of the answer.
    const registry = { networks, fetchedAt: Date.now() };
    this.#registry = registry;
    networks.catch(() => {
      // The comparison matters after refresh: if an older request fails once a newer one has been
      // stored, the newer entry must stay. The callers still see the failure, as they hold the
      // networks promise itself.
      if (this.#registry === registry) this.#registry = undefined;
    });
    return networks;
  }

  async #call(url: string, method: string, params: unknown): Promise<unknown> {
    const answer = await this.#ask(url, `JSON-RPC request '${method}'`, {
      method: 'POST',
      headers: { ...(await this.#getHeaders()), 'Content-Type': 'application/json' },
      body: JSON.stringify({ id: '1', jsonrpc: '2.0', method, params }),
    });
    // Object turns a null answer into an empty object, so destructuring cannot throw and the
    // missing result is reported below.
    const { error, result } = Object(answer) as { error?: { message?: string; code?: number }; result?: unknown };
    if (error) throw new VigiloJsonRpcError(`Vigilo API: JSON-RPC error: ${error.message}`, Number(error.code));
    // Only an absent result is refused here. A null result is returned and left to the caller's
    // schema check.
    if (result === undefined) throw new VigiloJsonRpcError('Vigilo API: JSON-RPC response missing result', -32603);
    return result;
  }

  async #get(url: string, subject: string): Promise<unknown> {
    return this.#ask(url, subject, { headers: await this.#getHeaders() });
  }

  #ask(url: string, subject: string, init: RequestInit): Promise<unknown> {
    const options = { ...init, fetchFunction: this.#options.fetch, timeoutMs: TIMEOUT_MS };
    return fetchAndRead(url, options, async (response) => {
      // The status is tested before the body is parsed, so an error page that is not JSON still
      // gives an HttpError with its status.
      if (response.ok) return response.json();
      throw new HttpError(response.status, `Vigilo API: ${subject} failed with status '${response.status}'`);
    });
  }

  async #getHeaders(): Promise<Record<string, string>> {
    const { clientId, clientVersion, getBearerToken } = this.#options;
    // A failed lookup is only logged. The handler returns nothing, so token is undefined and the
    // Authorization header is left out.
    const token = await getBearerToken().catch((error) => {
      log('getHeaders', 'Auth token unavailable, proceeding unauthenticated', error);
    });
    // Spreading undefined or an empty string adds no members, so an unset value produces no header
    // at all.
    return {
      ...(clientId && { 'X-Client-Id': clientId }),
      ...(clientVersion && { 'X-Client-Version': clientVersion }),
      ...(token && { Authorization: `Bearer ${token}` }),
    };
  }
}

/** The relay's client as a service with messenger actions. */
export class VigiloApiService extends VigiloClient {
  readonly name = serviceName;

  constructor({ messenger, ...options }: VigiloApiServiceOptions) {
    super({
      ...options,
      // The token is asked for again on each request, so a token that was renewed or lost in the
      // meantime is taken into account.
      getBearerToken: () => getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken')),
    });
    // Only simulation can be called through the messenger; the other methods need a reference to
    // the service.
    messenger.registerMethodActionHandlers(this, ['simulateTransactions']);
  }
}

/**
 * Returns the parsed output, so callers get the schema's type without a cast. The error thrown
 * does not say which member was wrong.
 */
function check<Schema extends v.GenericSchema>(schema: Schema, answer: unknown): v.InferOutput<Schema> {
  const { success, output } = v.safeParse(schema, answer);
  if (!success) throw new VigiloApiResponseValidationError();
  return output;
}
