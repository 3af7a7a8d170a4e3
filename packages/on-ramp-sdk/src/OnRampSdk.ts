import type { FetchFunction } from '@nembra/controller-host';
import { isObject, usableEntries } from '@nembra/primitives';
import { RegionsApiFactory } from './api';
import { Context, Environment } from './enums';
import { createHttpClient, type HttpClient, type HttpRequest, type HttpResponse } from './http';
import { Logger } from './Logger';
import { OrdersService } from './OrdersService';
import { ProviderList } from './ProviderList';
import { RegionsService } from './RegionsService';
import { NetworkSchema, parseAnswer } from './schemas';
import type { OnRampNetwork, SdkParameters } from './types';

/** For an error status, `error` contains the reason. */
export type QuoteResponse = HttpResponse & { error?: { statusCode: number; message: string } };

export type OnRampSdkOptions = {
  /** The URLs of the two services, for each environment that the app may use. */
  hosts: Partial<Record<Environment, SdkParameters['environment']>>;
  environment?: Environment;
  context?: Context;
  /** Keys that unlock providers which are not open to everyone. */
  getActivationKeys?(): readonly string[];
  fetch?: FetchFunction;
  logger?: Logger;
};

/** The entry point to the aggregator's services. One instance serves the whole run of the app. */
export class OnRampSdk {
  readonly sdkParameters: SdkParameters;
  readonly #client: HttpClient;
  readonly #regions: RegionsService;
  readonly #orders: OrdersService;
  readonly #context: Context;

  constructor({
    hosts,
    environment = Environment.Production,
    context = Context.MobileAndroid,
    getActivationKeys = () => [],
    fetch: fetchFunction,
    logger = new Logger(),
  }: OnRampSdkOptions) {
    const services = hosts[environment];
    if (!services) throw new Error(`No services are known for the environment ${environment}`);
    this.sdkParameters = { environment: services };
    this.#context = context;
    this.#client = createHttpClient({
      fetchFunction,
      getHeaders: (): Record<string, string> => {
        // The user types the keys, and a header allows only some characters.
        const keys = getActivationKeys().map(encodeURIComponent).join(',');
        return keys ? { 'X-Activation-Keys': keys } : {};
      },
    });
    const shared = { sdkParameters: this.sdkParameters, client: this.#client };
    this.#regions = new RegionsService({ ...shared, logger, providerList: new ProviderList(this, logger) });
    this.#orders = new OrdersService({ ...shared, context });
  }

  async regions(): Promise<RegionsService> {
    return this.#regions;
  }

  async orders(): Promise<OrdersService> {
    return this.#orders;
  }

  async getQuote(request: HttpRequest): Promise<QuoteResponse> {
    const response = await this.#client.request(request);
    if (response.status === 200) return response;
    const { message } = isObject(response.data) ? response.data : {};
    const error = { statusCode: response.status, message: typeof message === 'string' ? message : '' };
    return { ...response, error };
  }

  async getNetworks(): Promise<OnRampNetwork[]> {
    const calls = RegionsApiFactory(this.#client, { basePath: this.sdkParameters.environment.regions });
    const { data } = await calls.regionsControllerGetNetworks(this.#context);
    return parseAnswer(usableEntries(NetworkSchema), data);
  }
}
