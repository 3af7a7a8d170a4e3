/*
 * Defines how caveats are validated and, for three types, how they restrict a method. A
 * `validator` checks the caveat's value, and a `decorator` wraps the method so that each request
 * is compared with that value before the method runs. A request that is not covered throws and
 * never reaches the method. The other caveat types get a validator only.
 */
import { MoxelCaveatType } from '@nembra/moxel-utils';
import type { Caveat, CaveatSpecification, RestrictedMethod } from '@nembra/permission-controller';
import { isObject, providerErrors, rpcErrors } from '@nembra/primitives';
import { checkCaveatValue, findCaveatFault } from './checkCaveatValue';
import { type DerivationPath, isWithinPath } from './derivationPaths';

type Params = Record<string, unknown>;

/** Allows the method only for parameters that the caveat's value covers. */
const allowing =
  <Value>(isCovered: (params: Params, value: Value) => boolean) =>
  (method: RestrictedMethod, { value }: Caveat): RestrictedMethod =>
  (request) => {
    // The cast checks nothing, so `isCovered` relies on a value that has passed the validator.
    // Parameters that are not an object are refused.
    if (isObject(request.params) && isCovered(request.params, value as Value)) return method(request);
    throw providerErrors.unauthorized('The requested key lies outside what the user has allowed.');
  };

/**
 * One granted node that covers the requested path and curve is enough.
 */
export const PermittedDerivationPathsCaveatSpecification = {
  [MoxelCaveatType.PermittedDerivationPaths]: Object.freeze({
    type: MoxelCaveatType.PermittedDerivationPaths,
    validator: (caveat) => checkCaveatValue(caveat),
    decorator: allowing<DerivationPath[]>(
      ({ path, curve }, granted) =>
        Array.isArray(path) && granted.some((node) => isWithinPath(node, { path, curve } as DerivationPath)),
    ),
  } satisfies CaveatSpecification),
};

/**
 * The comparison is strict: a grant for coin type 1 does not cover a request with the string "1".
 */
export const PermittedCoinTypesCaveatSpecification = {
  [MoxelCaveatType.PermittedCoinTypes]: Object.freeze({
    type: MoxelCaveatType.PermittedCoinTypes,
    validator: (caveat) => checkCaveatValue(caveat),
    decorator: allowing<{ coinType: number }[]>((params, granted) =>
      granted.some(({ coinType }) => coinType === params.coinType),
    ),
  } satisfies CaveatSpecification),
};

/**
 * Uses `findCaveatFault` directly, to put its own message before the fault instead of the general
 * one.
 */
export function validateMoxelIdsCaveat({ value }: { value?: unknown }): void {
  const fault = findCaveatFault({ type: MoxelCaveatType.MoxelIds, value });
  if (!fault) return;
  const message = 'Expected caveat to have a value property of a non-empty object of moxel IDs.';
  throw rpcErrors.invalidParams(`${message} ${fault}.`);
}

export const MoxelIdsCaveatSpecification = {
  [MoxelCaveatType.MoxelIds]: Object.freeze({
    type: MoxelCaveatType.MoxelIds,
    validator: validateMoxelIdsCaveat,
    decorator:
      (method, { value }) =>
      (request) => {
        const moxelId = isObject(request.params) ? request.params.moxelId : undefined;
        // The ids are the keys of the caveat's value. `hasOwn` ignores inherited names, so
        // "toString" does not count as a granted id.
        if (typeof moxelId === 'string' && Object.hasOwn(value as object, moxelId)) return method(request);
        throw new Error(`${request.context.origin} does not have permission to invoke ${moxelId} moxel.`);
      },
  } satisfies CaveatSpecification),
};

/** The caveats that are checked whenever a method runs. */
export const caveatSpecifications: Readonly<Record<string, CaveatSpecification>> = {
  ...PermittedDerivationPathsCaveatSpecification,
  ...PermittedCoinTypesCaveatSpecification,
  ...MoxelIdsCaveatSpecification,
};

/** Also includes the caveats that the wallet reads when it calls a Moxel. */
export function getMoxelCaveatSpecifications(): Record<string, CaveatSpecification> {
  const plain = Object.values(MoxelCaveatType).map((type) => [
    type,
    { type, validator: (caveat: Caveat) => checkCaveatValue(caveat) },
  ]);
  // The order matters: the later entries replace the plain ones of the same type. The other way
  // round, the three decorators would be lost.
  return { ...Object.fromEntries(plain), ...caveatSpecifications };
}
