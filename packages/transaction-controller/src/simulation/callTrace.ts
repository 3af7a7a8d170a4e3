import type { Hex, Json } from '@nembra/primitives';
import { isSameHex } from '@nembra/primitives';
import { decodeErrorResult, parseAbi } from 'viem';
import type { CallTrace, SimulatedLog } from './simulateTransactions';

/** The logs of calls that succeeded: a failed call's logs are reverted with it. */
export function extractLogs(trace: CallTrace | undefined): SimulatedLog[] {
  if (!trace || trace.error) return [];
  return [...(trace.logs ?? []), ...(trace.calls ?? []).flatMap(extractLogs)];
}

// These run another contract's code within the account, and repeat the value of the enclosing call.
const TYPES_WITHOUT_TRANSFER: ReadonlySet<string> = new Set(['DELEGATECALL', 'CALLCODE', 'STATICCALL']);

/** The change of the account's coin balance, negative when it loses coins. The fee is not included. */
export function sumNativeTransfers(trace: CallTrace | undefined, account: Hex): bigint {
  if (!trace || trace.error) return 0n;
  const value = TYPES_WITHOUT_TRANSFER.has(trace.type ?? '') ? 0n : BigInt(trace.value || '0x0');
  const received = isSameHex(trace.to ?? undefined, account) ? value : 0n;
  const sent = isSameHex(trace.from, account) ? value : 0n;
  return (trace.calls ?? []).reduce((sum, call) => sum + sumNativeTransfers(call, account), received - sent);
}

export function extractCallTraceErrors(trace: CallTrace | undefined): string[] {
  if (!trace) return [];
  return [...(trace.error ? [trace.error] : []), ...(trace.calls ?? []).flatMap(extractCallTraceErrors)];
}

/** Why the whole transaction was reverted, or undefined when it was not. */
export function extractRootRevert(trace: CallTrace | undefined): Json | undefined {
  if (!trace?.error) return undefined;
  const data = trace.output ?? undefined;
  const reason = decodeRevertReason(data);
  return { message: trace.error, ...(data && { data }), ...(reason && { reason }) };
}

const REVERT_ABI = parseAbi(['error Error(string reason)']);

function decodeRevertReason(data: Hex | undefined): string | undefined {
  if (!data || data.length < 10) return undefined;
  try {
    return decodeErrorResult({ abi: REVERT_ABI, data }).args[0];
  } catch {
    return undefined;
  }
}
