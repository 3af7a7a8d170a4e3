/*
 * Translates permission values from a manifest into caveats, using one table for methods and one
 * for endowments. A method's value becomes a single caveat as it stands. An endowment's value goes
 * through `timed`, which collects the caveats picked by `field`, `rest` or a function of its own
 * and adds the time limit. Apart from a few assertions, the form of the values is not checked
 * here.
 */
import { assert, MoxelCaveatType, MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import type { Caveat } from '@nembra/permission-controller';
import { isObject } from '@nembra/primitives';

/** Converts a permission's value in the manifest to the caveats with which it is granted. */
export type CaveatMapper = (value: unknown) => { caveats: Caveat[] };

/**
 * Must stand above the constants that call it, unlike `timed`, `field` and `rest`, which are
 * hoisted function declarations.
 */
const as =
  (type: MoxelCaveatType): CaveatMapper =>
  (value) => ({ caveats: [{ type, value }] });

export const permittedDerivationPathsCaveatMapper = as(MoxelCaveatType.PermittedDerivationPaths);
export const permittedCoinTypesCaveatMapper = as(MoxelCaveatType.PermittedCoinTypes);
export const moxelIdsCaveatMapper = as(MoxelCaveatType.MoxelIds);

export const caveatMappers: Readonly<Record<string, CaveatMapper>> = Object.freeze({
  moxel_getBip32Entropy: permittedDerivationPathsCaveatMapper,
  moxel_getBip32PublicKey: permittedDerivationPathsCaveatMapper,
  moxel_getBip44Entropy: permittedCoinTypesCaveatMapper,
  [WALLET_MOXEL_PERMISSION_KEY]: moxelIdsCaveatMapper,
});

/**
 * `scopes` is required here, so a value without it throws, whereas `field` would just leave the
 * caveat out.
 */
export function getAssetsCaveatMapper(value: unknown): { caveats: Caveat[] } {
  assert(isObject(value) && value.scopes);
  return { caveats: [{ type: MoxelCaveatType.ChainIds, value: value.scopes }] };
}

/** Every endowment may also set the time limit of requests to its handler. */
export const endowmentCaveatMappers: Readonly<Record<MoxelEndowments, CaveatMapper>> = Object.freeze({
  [MoxelEndowments.NetworkAccess]: timed(),
  [MoxelEndowments.TransactionInsight]: timed(field('allowTransactionOrigin', MoxelCaveatType.TransactionOrigin)),
  [MoxelEndowments.Cronjob]: timed(({ jobs }) =>
    // Jobs are optional, since a Moxel can schedule events itself.
    jobs === undefined ? [] : [{ type: MoxelCaveatType.MoxelCronjob, value: { jobs } }],
  ),
  [MoxelEndowments.EthereumProvider]: timed(),
  [MoxelEndowments.Rpc]: timed(rest(MoxelCaveatType.RpcOrigin)),
  [MoxelEndowments.WebAssembly]: timed(),
  [MoxelEndowments.LifecycleHooks]: timed(),
  [MoxelEndowments.HomePage]: timed(),
  [MoxelEndowments.SettingsPage]: timed(),
  [MoxelEndowments.SignatureInsight]: timed(field('allowSignatureOrigin', MoxelCaveatType.SignatureOrigin)),
  [MoxelEndowments.NameLookup]: timed((value) => [
    ...field('chains', MoxelCaveatType.ChainIds)(value),
    ...field('matchers', MoxelCaveatType.LookupMatchers)(value),
  ]),
  [MoxelEndowments.Keyring]: timed(({ allowedOrigins = [] }) => [
    { type: MoxelCaveatType.KeyringOrigin, value: { allowedOrigins } },
  ]),
  [MoxelEndowments.Assets]: timed((value) => getAssetsCaveatMapper(value).caveats),
  [MoxelEndowments.Protocol]: timed(field('scopes', MoxelCaveatType.ProtocolScopes)),
});

type Fields = Record<string, unknown>;

/**
 * For name lookup, a value with `chains` and a `maxRequestTime` of 5000 gives a `ChainIds` caveat
 * followed by a `MaxRequestTime` caveat of 5000. Without an argument, only the time limit is read.
 */
function timed(getCaveats: (value: Fields) => Caveat[] = () => []): CaveatMapper {
  return (value) => {
    assert(isObject(value));
    return { caveats: [...getCaveats(value), ...field('maxRequestTime', MoxelCaveatType.MaxRequestTime)(value)] };
  };
}

function field(name: string, type: MoxelCaveatType): (value: Fields) => Caveat[] {
  // Only `undefined` counts as absent. A value of `false` or 0 still gives a caveat that carries
  // it.
  return (value) => (value[name] === undefined ? [] : [{ type, value: value[name] }]);
}

/**
 * Takes the whole value except the time limit, which `timed` turns into its own caveat. The caveat
 * is made even if nothing else is left, with {} as its value.
 */
function rest(type: MoxelCaveatType): (value: Fields) => Caveat[] {
  return ({ maxRequestTime: _, ...value }) => [{ type, value }];
}
