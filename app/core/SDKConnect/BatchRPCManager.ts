import { errorCodes, isObject, rpcErrors } from '@nembra/primitives';
import { overwriteRPCWith, type RpcRequest } from './overwriteRPCWith';

type Answer = { id?: unknown; result?: unknown; error?: unknown; [member: string]: unknown };
type Batch = { id: unknown; method: string; steps: RpcRequest[]; results: unknown[]; expiresAt?: number };

/** Methods by which an app sends several requests at once, such as a connection and its first signature. */
const BATCH = 'nembra_batch';
const CONNECT_SIGN = 'nembra_connectSign';
const CONNECT_WITH = 'nembra_connectWith';

const MOST_STEPS = 10;
const PAYMENTS: readonly string[] = ['eth_sendTransaction', 'wallet_sendCalls'];

const PAID_IN_PART = {
  code: errorCodes.rpc.internal,
  message: 'A payment of this batch was sent. What came after it was not done.',
};

/** Splits such a request into steps, which run one after the other. */
export class BatchRPCManager {
  readonly #name: string;
  readonly #getChainId: () => string;
  readonly #batches = new Map<string, Batch>();

  constructor(name: string, getChainId: () => string) {
    this.#name = name;
    this.#getChainId = getChainId;
  }

  /**
   * Returns the request to pass on: the first step, or the request itself if it is none of these. Throws for a
   * malformed one.
   */
  start(request: RpcRequest, { expiresAt }: { expiresAt?: number } = {}): RpcRequest {
    const steps = readSteps(request);
    if (!steps) return request;
    const key = `${this.#name}:${crypto.randomUUID()}`;
    this.#batches.set(key, { id: request.id, method: request.method, steps, results: [], expiresAt });
    return this.#next(key);
  }

  /** Returns what follows an answer: the next request, or the answer for the app. */
  take(answer: Answer): { next: RpcRequest; partOf: unknown; expiresAt?: number } | { answer: Answer } {
    const key = String(answer.id).replace(/#\d+$/, '');
    const batch = this.#batches.get(key);
    if (!batch) return { answer };
    const { id, method, steps, results, expiresAt } = batch;
    if (answer.error) {
      this.#batches.delete(key);
      const hasPaid = steps.slice(0, results.length).some((step) => PAYMENTS.includes(step.method));
      // If the app thought that everything was refused, it would ask for the payment again.
      const error = hasPaid ? { ...PAID_IN_PART, data: { results, error: answer.error } } : answer.error;
      return { answer: { ...answer, id, error } };
    }
    results.push(answer.result);
    if (results.length < steps.length) return { next: this.#next(key), partOf: id, expiresAt };
    this.#batches.delete(key);
    return { answer: { ...answer, id, result: method === BATCH ? results : answer.result } };
  }

  #next(key: string): RpcRequest {
    const { method, steps, results } = this.#batches.get(key)!;
    const step = steps[results.length]!;
    const [accounts] = results;
    const accountAddress = method !== BATCH && Array.isArray(accounts) ? accounts[0] : undefined;
    const rpc = { ...step, jsonrpc: '2.0', id: `${key}#${results.length}` };
    return accountAddress ? overwriteRPCWith({ rpc, accountAddress, selectedChainId: this.#getChainId() }) : rpc;
  }
}

function readSteps({ method, params }: RpcRequest): RpcRequest[] | undefined {
  const list = Array.isArray(params) ? params : [];
  if (method === CONNECT_SIGN) {
    return [
      { method: 'eth_requestAccounts', params: [] },
      { method: 'personal_sign', params: [list[0]] },
    ];
  }
  if (method !== BATCH && method !== CONNECT_WITH) return undefined;
  const steps = method === BATCH ? list : list.slice(0, 1);
  const areRequests = steps.every(
    (step) => isObject(step) && typeof step.method === 'string' && !readSteps(step as RpcRequest),
  );
  if (steps.length === 0 || steps.length > MOST_STEPS || !areRequests) throw rpcErrors.invalidParams();
  return method === BATCH ? steps : [{ method: 'eth_requestAccounts', params: [] }, ...steps];
}
