import { toErrorMessage } from '@nembra/primitives';
import * as v from 'valibot';
import { OrdersApiFactory, OrdersApiParamCreator } from './api';
import type { Context } from './enums';
import type { HttpClient } from './http';
import { OrderSchema, parseAnswer } from './schemas';
import type { Order, SdkParameters } from './types';
import { lastSegment, setProviderAbsoluteUrls, trimUrl } from './utilities';

const CallbackSchema = v.object({ id: v.nullish(v.string()) });

/** Reads orders by their ids, and by the URL to which a provider's page has returned. */
export class OrdersService {
  readonly sdkParameters: SdkParameters;
  readonly client: HttpClient;
  readonly #context: Context;

  constructor({
    sdkParameters,
    client,
    context,
  }: {
    sdkParameters: SdkParameters;
    client: HttpClient;
    context: Context;
  }) {
    this.sdkParameters = sdkParameters;
    this.client = client;
    this.#context = context;
  }

  get #params() {
    return OrdersApiParamCreator();
  }

  get #calls() {
    return OrdersApiFactory(this.client, { basePath: this.sdkParameters.environment.orders });
  }

  /** `id` is the full path: "/providers/<code>/orders/<code>". */
  getOrder(id: string, walletAddress: string): Promise<Order> {
    const { providerCode, orderCode } = readOrderId(id);
    const { url } = this.#params.ordersControllerGetOrder(providerCode, orderCode, walletAddress);
    return this.#read(url);
  }

  getSellOrder(id: string, walletAddress: string): Promise<Order> {
    const { providerCode, orderCode } = readOrderId(id);
    const { url } = this.#params.ordersControllerGetSellOrder(providerCode, orderCode, walletAddress);
    return this.#read(url);
  }

  /** Undefined when the URL contains no order. */
  async getOrderFromCallback(
    providerId: string,
    callbackUrl: string,
    walletAddress: string,
  ): Promise<Order | undefined> {
    const code = lastSegment(providerId);
    const answer = await this.#calls.ordersControllerGetOrderIdFromCallback(code, callbackUrl, this.#context);
    const { id } = parseAnswer(CallbackSchema, answer.data);
    if (!id) return undefined;
    const { url } = this.#params.ordersControllerGetOrder(code, lastSegment(id), walletAddress, true);
    return this.#read(url);
  }

  async getSellOrderFromCallback(
    providerId: string,
    callbackUrl: string,
    walletAddress: string,
  ): Promise<Order | undefined> {
    const code = lastSegment(providerId);
    const answer = await this.#calls.ordersControllerGetSellOrderIdFromCallback(code, callbackUrl, this.#context);
    const { id } = parseAnswer(CallbackSchema, answer.data);
    return id ? this.getSellOrder(`/providers/${code}/orders/${lastSegment(id)}`, walletAddress) : undefined;
  }

  async getOrderWithParams(url: string, params: Record<string, string>): Promise<Order> {
    try {
      const { data } = await this.client.request({ url: `${url}?${new URLSearchParams(params)}` });
      const order = parseAnswer(OrderSchema, data);
      return { ...order, provider: setProviderAbsoluteUrls(this.sdkParameters.environment.regions, order.provider) };
    } catch (error) {
      const reason = toErrorMessage(error);
      throw new OrderRetrievalError(
        `An unexpected error occurred while retrieving order information.${reason ? ` ${reason}` : ''}`,
        { cause: error },
      );
    }
  }

  #read(relativeUrl: string): Promise<Order> {
    const [path = '', query] = relativeUrl.split('?');
    return this.getOrderWithParams(
      `${trimUrl(this.sdkParameters.environment.orders)}${path}`,
      Object.fromEntries(new URLSearchParams(query)),
    );
  }
}

export class OrderRetrievalError extends Error {
  override readonly name = 'OrderRetrievalError';
}

function readOrderId(id: string): { providerCode: string; orderCode: string } {
  const [, providerCode, orderCode] = /^\/providers\/([^/]+)\/orders\/([^/]+)$/.exec(id) ?? [];
  if (!providerCode || !orderCode) throw new TypeError('That is not the id of an order');
  return { providerCode, orderCode };
}
