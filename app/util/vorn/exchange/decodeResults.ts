/*
 * Turns raw results of contract calls into checked values, and checks addresses and amounts for
 * the rest of the exchange code. The decoders share one wrapper, which reports an unreadable
 * answer as `RPC_UNAVAILABLE`. The two assert functions throw `INVALID_REQUEST` when called
 * directly on a caller's input.
 */
import { type Hex, isHex, isValidHexAddress, MAX_UINT256 } from '@nembra/primitives';
import { type Abi, decodeFunctionResult } from 'viem';
import { VornExchangeError } from './errors';

/** Decodes the first value of a contract call's result as a uint256. */
export function decodeUint(contractInterface: Abi, name: string, result: unknown): bigint {
  return decode(name, () => {
    const value = BigInt(readFirst(contractInterface, name, result) as bigint);
    if (value < 0n || value > MAX_UINT256) throw new Error('uint256 out of range');
    return value;
  });
}

export function decodeAddress(contractInterface: Abi, name: string, result: unknown): Hex {
  return decode(name, () => assertAddress(String(readFirst(contractInterface, name, result)), name));
}

/** Decodes the result of `tradingPaused`, the only call that returns a bool. */
export function decodeBool(contractInterface: Abi, result: unknown): boolean {
  return decode('tradingPaused', () => Boolean(readFirst(contractInterface, 'tradingPaused', result)));
}

export function assertAddress(value: string | undefined, label: string): Hex {
  if (!isValidHexAddress(value))
    throw new VornExchangeError('INVALID_REQUEST', `Invalid VORN exchange ${label} address`);
  // Lower case, because the encoder rejects a wrong checksum.
  return value.toLowerCase() as Hex;
}

/**
 * Zero is allowed. The bounds matter because a contract's uint256 argument can hold nothing
 * outside them.
 */
export function assertUint256(value: bigint, label: string): bigint {
  if (value < 0n || value > MAX_UINT256) {
    throw new VornExchangeError('INVALID_REQUEST', `Invalid VORN exchange ${label} amount`);
  }
  return value;
}

function decode<Value>(name: string, read: () => Value): Value {
  try {
    return read();
  } catch (error) {
    // `INVALID_REQUEST` is not passed on: inside a decoder, a bad address came from the node's
    // answer and not from the caller, so it becomes `RPC_UNAVAILABLE`.
    if (error instanceof VornExchangeError && error.code !== 'INVALID_REQUEST') throw error;
    throw new VornExchangeError('RPC_UNAVAILABLE', `Invalid VORN ${name} response`);
  }
}

function readFirst(abi: Abi, functionName: string, result: unknown): unknown {
  const data = requireRpcHex(result, functionName);
  const values = decodeFunctionResult({ abi, functionName, data });
  // viem returns a single output as the bare value and several outputs as an array, so both forms
  // are handled.
  return Array.isArray(values) ? values[0] : values;
}

function requireRpcHex(result: unknown, name: string): Hex {
  if (!isHex(result)) throw new VornExchangeError('RPC_UNAVAILABLE', `Invalid VORN ${name} response`);
  return result;
}
