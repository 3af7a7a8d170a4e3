import type { JsonRpcRequest, PendingResponse } from '@nembra/json-rpc-engine';
import { type Hex, isSafeChainId, isSameHex, type Json, providerErrors, rpcErrors } from '@nembra/primitives';
import { readSendCalls } from './readSendCalls';
import type { CallsStatus, SendCalls, SendCallsResult } from './types';

type GetPermittedAccounts = () => Hex[];

export async function walletSendCalls(
  request: JsonRpcRequest,
  response: PendingResponse,
  hooks: {
    getPermittedAccountsForOrigin: GetPermittedAccounts;
    processSendCalls(sendCalls: SendCalls, request: JsonRpcRequest): Promise<SendCallsResult>;
  },
): Promise<void> {
  response.result = await hooks.processSendCalls(readSendCalls(request.params), request);
}

export async function walletGetCallsStatus(
  { params }: JsonRpcRequest,
  response: PendingResponse,
  { getCallsStatus }: { getCallsStatus(id: string): CallsStatus },
): Promise<void> {
  const [id] = Array.isArray(params) ? params : [];
  if (typeof id !== 'string' || !id) throw rpcErrors.invalidParams('Expected the id of a batch.');
  response.result = getCallsStatus(id);
}

export async function walletGetCapabilities(
  { params }: JsonRpcRequest,
  response: PendingResponse,
  hooks: {
    getPermittedAccountsForOrigin: GetPermittedAccounts;
    getCapabilities(address: Hex, chainIds: Hex[] | undefined): Promise<Record<string, Json>>;
  },
): Promise<void> {
  const [address, chainIds] = Array.isArray(params) ? params : [];
  const account = hooks.getPermittedAccountsForOrigin().find((permitted) => isSameHex(permitted, String(address)));
  if (!account) throw providerErrors.unauthorized();
  if (chainIds !== undefined && !(Array.isArray(chainIds) && chainIds.every(isSafeChainId))) {
    throw rpcErrors.invalidParams('Expected a list of chain ids.');
  }
  response.result = await hooks.getCapabilities(account, chainIds);
}
