/*
 * Builds the caveats that limit a delegation. Each builder checks its input, encodes it into the
 * terms for one enforcer contract and leaves it to `toCaveat` to find that contract's address on
 * the chain. `createCaveatBuilder` chains these builders by name for one environment and gathers
 * their results. Invalid input throws before a caveat exists, so a limit is never dropped
 * silently.
 */
import { type Hex, isValidHexAddress } from '@nembra/primitives';
import { encodePacked } from 'viem';
import { encodeBatchExecution, encodeSingleExecution } from './executions';
import { createLimitedCallsTerms, createTimestampTerms } from './terms';
import type { Caveat, CaveatEnforcerName, DelegationEnvironment, ExecutionRequest } from './types';

export const exactExecution = 'exactExecution';
export const exactExecutionBatch = 'exactExecutionBatch';
export const specificActionERC20TransferBatch = 'specificActionERC20TransferBatch';
export const limitedCalls = 'limitedCalls';
export const timestamp = 'timestamp';

/** By name. To support a further caveat, add its builder here. */
const BUILDERS = {
  [exactExecution]: exactExecutionBuilder,
  [exactExecutionBatch]: exactExecutionBatchBuilder,
  [specificActionERC20TransferBatch]: specificActionERC20TransferBatchBuilder,
  [limitedCalls]: limitedCallsBuilder,
  [timestamp]: timestampBuilder,
};
type Builders = typeof BUILDERS;
/**
 * The builder's parameters without the leading environment, which `addCaveat` supplies itself. For
 * `limitedCalls` this is `[limit: number]`.
 */
type ArgumentsOf<Name extends keyof Builders> = Builders[Name] extends (
  environment: DelegationEnvironment,
  ...args: infer Arguments
) => Caveat
  ? Arguments
  : never;

export type CaveatBuilder = {
  addCaveat<Name extends keyof Builders>(name: Name, ...args: ArgumentsOf<Name>): CaveatBuilder;
  /** In the order in which they were added. */
  build(): Caveat[];
};

export function createCaveatBuilder(environment: DelegationEnvironment): CaveatBuilder {
  const caveats: Caveat[] = [];
  const builder: CaveatBuilder = {
    addCaveat(name, ...args) {
      // TypeScript can't match a generic name to its own builder's parameters, so the cast loosens
      // them here. Callers are still checked by the signature of `addCaveat`.
      const build = BUILDERS[name] as (environment: DelegationEnvironment, ...args: unknown[]) => Caveat;
      // If the builder throws, nothing is pushed and the caveats added earlier stay as they were.
      caveats.push(build(environment, ...args));
      return builder;
    },
    // Returns a copy, so later calls of `addCaveat` don't change a list that was already handed
    // out.
    build: () => [...caveats],
  };
  return builder;
}

/** Allows only this one call. */
export function exactExecutionBuilder(environment: DelegationEnvironment, to: Hex, value: Hex, data?: Hex): Caveat {
  const execution = readExecution({ to, value, data });
  return toCaveat(environment, 'ExactExecutionEnforcer', encodeSingleExecution(execution));
}

/** Allows only these calls, together and in this order. */
export function exactExecutionBatchBuilder(environment: DelegationEnvironment, executions: ExecutionRequest[]): Caveat {
  // The prefix tells which call was wrong, counted from 0: a bad address in the second gives
  // "Index 1 - Invalid to: must be a valid address".
  const checked = executions.map((execution, index) => readExecution(execution, `Index ${index} - `));
  return toCaveat(environment, 'ExactExecutionBatchEnforcer', encodeBatchExecution(checked));
}

/** Allows the given call, followed by a transfer of tokens. */
export function specificActionERC20TransferBatchBuilder(
  environment: DelegationEnvironment,
  tokenAddress: Hex,
  recipient: Hex,
  amount: Hex,
  firstTarget: Hex,
  firstValue: Hex,
  firstCalldata: Hex = '0x',
): Caveat {
  checkAddress(tokenAddress, 'tokenAddress');
  checkAddress(recipient, 'recipient');
  const units = readQuantity(amount, 'amount');
  checkAddress(firstTarget, 'firstTarget');
  const firstWei = readQuantity(firstValue, 'firstValue');
  if (!isBytes(firstCalldata)) throw new Error('Invalid firstCalldata: must be an hexadecimal string');
  // The packed form has no lengths or offsets. The first five fields take 20 + 20 + 32 + 20 + 32 =
  // 124 bytes, and the call data is whatever follows, so it has to stay last.
  const terms = encodePacked(
    ['address', 'address', 'uint256', 'address', 'uint256', 'bytes'],
    [lower(tokenAddress), lower(recipient), units, lower(firstTarget), firstWei, firstCalldata],
  );
  return toCaveat(environment, 'SpecificActionERC20TransferBatchEnforcer', terms);
}

/** Limits the number of redemptions. */
export function limitedCallsBuilder(environment: DelegationEnvironment, limit: number): Caveat {
  // `Number.isInteger` also turns away NaN, Infinity and fractions such as 1.5.
  if (!Number.isInteger(limit) || limit <= 0) throw new Error('Invalid limit: must be a positive integer');
  return toCaveat(environment, 'LimitedCallsEnforcer', createLimitedCallsTerms({ limit }));
}

/** Allows redemptions between two times, in seconds; 0 means no limit. */
export function timestampBuilder(
  environment: DelegationEnvironment,
  afterThreshold: number,
  beforeThreshold: number,
): Caveat {
  return toCaveat(environment, 'TimestampEnforcer', createTimestampTerms({ afterThreshold, beforeThreshold }));
}

function toCaveat({ caveatEnforcers }: DelegationEnvironment, name: CaveatEnforcerName, terms: Hex): Caveat {
  const enforcer = caveatEnforcers[name];
  // Without one of its limits, a delegation would allow too much.
  if (!enforcer) throw new Error(`${name} is not on this chain`);
  // `args` is not among the signed fields of a caveat, so it can be filled in later without
  // invalidating the signature.
  return { enforcer, terms, args: '0x' };
}

/**
 * Checks a request and converts it to the form that the encoders take. Missing call data becomes
 * `0x`, an empty call.
 */
function readExecution({ to, value, data = '0x' }: ExecutionRequest, prefix = '') {
  checkAddress(to, 'to', prefix);
  const wei = readQuantity(value, 'value', prefix);
  if (!isBytes(data)) throw new Error(`${prefix}Invalid data: must be a valid hex string`);
  return { target: lower(to), value: wei, callData: data };
}

function checkAddress(address: Hex, field: string, prefix = ''): void {
  if (!isValidHexAddress(address)) throw new Error(`${prefix}Invalid ${field}: must be a valid address`);
}

/** Read as a bigint: a floating-point number would lose the last digits. */
function readQuantity(quantity: Hex, field: string, prefix = ''): bigint {
  // The sign is matched separately so that a negative quantity gets its own message. `0x0f` gives
  // 15n; `-0x5`, a decimal `5` and a bare `0x` all throw.
  const [, sign, digits] = /^(-?)(0x[\da-f]+)$/i.exec(quantity) ?? [];
  if (!digits) throw new Error(`${prefix}Invalid ${field}: must be an integer`);
  if (sign) throw new Error(`${prefix}Invalid ${field}: must be a positive integer or zero`);
  return BigInt(digits);
}

/**
 * Whole bytes only: `0x` and `0xabcd` pass, `0xabc` doesn't.
 */
const isBytes = (data: string) => /^0x([\da-f]{2})*$/i.test(data);
/**
 * viem rejects a mixed-case address whose checksum is wrong, but accepts it in lower case.
 */
const lower = (address: Hex) => address.toLowerCase() as Hex;
