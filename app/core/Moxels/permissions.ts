/*
 * Lists which permissions can change what a Moxel finds in its sandbox, and which ones are
 * refused. The first table maps each name to itself, so a name can be looked up as a key or listed
 * as a value; the other two map a name to the message for its refusal.
 */
import { MoxelEndowments } from '@nembra/moxel-utils';
import { buildSettings } from '~/platform/build-settings';

/** The permissions that may add globals to a Moxel's sandbox. */
export const EndowmentPermissions = Object.freeze({
  [MoxelEndowments.NetworkAccess]: MoxelEndowments.NetworkAccess,
  [MoxelEndowments.TransactionInsight]: MoxelEndowments.TransactionInsight,
  [MoxelEndowments.Cronjob]: MoxelEndowments.Cronjob,
  [MoxelEndowments.EthereumProvider]: MoxelEndowments.EthereumProvider,
  [MoxelEndowments.Rpc]: MoxelEndowments.Rpc,
  [MoxelEndowments.WebAssembly]: MoxelEndowments.WebAssembly,
  [MoxelEndowments.LifecycleHooks]: MoxelEndowments.LifecycleHooks,
  [MoxelEndowments.HomePage]: MoxelEndowments.HomePage,
  [MoxelEndowments.SignatureInsight]: MoxelEndowments.SignatureInsight,
  [MoxelEndowments.NameLookup]: MoxelEndowments.NameLookup,
  [MoxelEndowments.Keyring]: MoxelEndowments.Keyring,
});

/** The permissions that no Moxel may request, each with its error message. */
export const ExcludedMoxelPermissions: Readonly<Record<string, string>> = Object.freeze({
  eth_accounts: `eth_accounts is disabled. For more information please see ${buildSettings.walletWebsiteUrl}/moxels.`,
});
/**
 * Empty, so no endowment is ruled out here. A lookup by endowment name gives undefined, although
 * the type says string.
 */
export const ExcludedMoxelEndowments: Readonly<Record<string, string>> = Object.freeze({});
