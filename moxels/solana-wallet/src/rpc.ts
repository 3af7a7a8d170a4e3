import { request } from '@nembra/chain-moxel';

/** The node's error for a request that it has refused. */
export class RpcError extends Error {
  override readonly name = 'RpcError';

  constructor(
    message: string,
    readonly code: number,
    readonly data: unknown,
  ) {
    super(message);
  }
}

/** The node could not be reached, or did not answer in time. */
export class NoAnswerError extends Error {
  override readonly name = 'NoAnswerError';
}

type Answer<Result> = { result?: Result; error?: { code: number; message: string; data?: unknown } };
export type Rpc = <Result>(method: string, ...params: unknown[]) => Promise<Result>;

export function createRpc(url: string): Rpc {
  return async <Result>(method: string, ...params: unknown[]) => {
    const asked = request<Answer<Result>>(url, { json: { jsonrpc: '2.0', id: 1, method, params } });
    const answer = await asked.catch((cause) => {
      throw new NoAnswerError('The node did not answer', { cause });
    });
    if (answer.error) throw new RpcError(answer.error.message, answer.error.code, answer.error.data);
    if (answer.result === undefined) throw new Error('The node gave no result');
    return answer.result;
  };
}

export const CONFIRMED = { commitment: 'confirmed' };
export type WithContext<Value> = { context: { slot: number }; value: Value };
/** An account as the node returns it with the encoding "base64". */
export type AccountInfo = { lamports: number; owner: string; data: [base64: string, encoding: string] } | null;
