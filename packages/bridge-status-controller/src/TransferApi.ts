import {
  getClientHeaders,
  type IntentOrderStatusResponse,
  IntentOrderStatusSchema,
  type OrderStatusQuery,
  type StatusResponse,
  StatusResponseSchema,
  type SubmitOrderRequest,
  type TxStatusQuery,
} from '@nembra/bridge-controller';
import { fetchJson } from '@nembra/controller-host';
import * as v from 'valibot';
import type { BridgeApiAccess } from './quoteStatus/QuoteStatusApiService';

const TIMEOUT_MS = 15_000;

/** Requests the status of transfers and orders from the bridge API. */
export class TransferApi {
  readonly #access: BridgeApiAccess;

  constructor(access: BridgeApiAccess) {
    this.#access = access;
  }

  async getTransferStatus(query: TxStatusQuery): Promise<StatusResponse> {
    return v.parse(StatusResponseSchema, await this.#ask(`/getTxStatus?${new URLSearchParams(query)}`));
  }

  /** Can be repeated: an order is filled only once. */
  async submitOrder(request: SubmitOrderRequest): Promise<IntentOrderStatusResponse> {
    const init = { method: 'POST', body: JSON.stringify(request) };
    return v.parse(IntentOrderStatusSchema, await this.#ask('/submitOrder', init));
  }

  async getOrderStatus(query: OrderStatusQuery): Promise<IntentOrderStatusResponse> {
    return v.parse(IntentOrderStatusSchema, await this.#ask(`/getOrderStatus?${new URLSearchParams(query)}`));
  }

  async #ask(path: string, init: RequestInit = {}): Promise<unknown> {
    const { baseUrl, clientId, clientVersion, fetch: fetchFunction, getJwt } = this.#access;
    const headers = getClientHeaders({ clientId, clientVersion, jwt: await getJwt() });
    return fetchJson(`${baseUrl}${path}`, {
      ...init,
      headers: { ...headers, ...(init.body && { 'Content-Type': 'application/json' }) },
      fetchFunction,
      timeoutMs: TIMEOUT_MS,
    });
  }
}
