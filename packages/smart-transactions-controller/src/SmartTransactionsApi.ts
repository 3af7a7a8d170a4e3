import { type FetchFunction, fetchJson, HttpError } from '@nembra/controller-host';
import { detail, type Hex, isHex } from '@nembra/primitives';
import * as v from 'valibot';
import {
  type SmartTransactionFee,
  SmartTransactionStatuses,
  type SubmitSignedTransactionsRequest,
  type SubmitSignedTransactionsResponse,
  type TradeTransaction,
} from './types';

const TIMEOUT_MS = 10_000;

const HashSchema = v.custom<Hex>((value) => typeof value === 'string' && isHex(value) && value.length === 66);
const UuidSchema = v.pipe(v.string(), v.minLength(1), v.maxLength(200));
const WeiSchema = v.pipe(v.string(), v.regex(/^\d{1,30}$/));

const LivenessSchema = v.object({ isLive: v.boolean() });
/** The account signs the payment once for each fee. */
const MOST_FEES = 50;
const FeesSchema = v.object({
  fees: v.pipe(
    v.array(v.object({ maxFeePerGas: WeiSchema, maxPriorityFeePerGas: WeiSchema })),
    v.transform((fees) => fees.slice(0, MOST_FEES)),
  ),
});
// Without its uuid, an accepted payment would count as unanswered, and the wallet would publish it to everybody. So a
// missing hash must not spoil the answer.
const SubmissionSchema = v.object({
  uuid: UuidSchema,
  txHash: detail(HashSchema),
  txHashes: detail(v.array(HashSchema)),
});
const StatusSchema = v.object({
  status: v.fallback(v.enum(SmartTransactionStatuses), 'unknown'),
  minedHash: detail(HashSchema),
});
/** An unreadable entry counts as unknown and costs the others nothing. */
const StatusesSchema = v.record(v.string(), v.fallback(StatusSchema, { status: 'unknown' }));
export type ReportedStatuses = v.InferOutput<typeof StatusesSchema>;

export type SmartTransactionsApiOptions = {
  url: string;
  clientId: string;
  fetch: FetchFunction;
  getBearerToken: () => Promise<string | undefined>;
};

/** The client of the relay. It never retries a request. */
export class SmartTransactionsApi {
  readonly #options: SmartTransactionsApiOptions;

  constructor(options: SmartTransactionsApiOptions) {
    this.#options = options;
  }

  async fetchLiveness(chainId: Hex): Promise<boolean> {
    return v.parse(LivenessSchema, await this.#ask(`/${Number(chainId)}/liveness`)).isLive;
  }

  async fetchFees(chainId: Hex, transactions: TradeTransaction[]): Promise<SmartTransactionFee[]> {
    return v.parse(FeesSchema, await this.#ask(`/${Number(chainId)}/fees`, { transactions })).fees;
  }

  async submit({
    chainId,
    signedTransactions,
    signedCanceledTransaction,
  }: SubmitSignedTransactionsRequest): Promise<SubmitSignedTransactionsResponse> {
    const body = { transactions: signedTransactions, cancellation: signedCanceledTransaction };
    return v.parse(SubmissionSchema, await this.#ask(`/${Number(chainId)}/submissions`, body));
  }

  async fetchStatuses(chainId: Hex, uuids: string[]): Promise<ReportedStatuses> {
    const query = uuids.map(encodeURIComponent).join(',');
    return v.parse(StatusesSchema, await this.#ask(`/${Number(chainId)}/submissions?uuids=${query}`));
  }

  async #ask(path: string, body?: object): Promise<unknown> {
    const { url, clientId, fetch: fetchFunction, getBearerToken } = this.#options;
    const token = await getBearerToken().catch(() => undefined);
    return fetchJson(`${url}${path}`, {
      fetchFunction,
      timeoutMs: TIMEOUT_MS,
      headers: {
        'X-Client-Id': clientId,
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(body && { 'Content-Type': 'application/json' }),
      },
      ...(body && { method: 'POST', body: JSON.stringify(body) }),
    });
  }
}

/** Whether the relay answered and refused. */
export function isRelayRefusal(error: unknown): boolean {
  return error instanceof HttpError && error.httpStatus >= 400 && error.httpStatus < 500;
}
