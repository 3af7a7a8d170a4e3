import { type Hex, isSameHex } from '@nembra/primitives';
import * as v from 'valibot';
import { encodePacked, keccak256, recoverPublicKey } from 'viem';
import type { TransactionControllerMessenger } from '../messenger';
import { projectLogger } from './log';
import { HexSchema } from './network';

const PerChainSwitch = v.optional(v.record(v.string(), v.boolean()));

/** The remote feature flag "transactions". */
const TransactionFlagsSchema = v.object({
  historyLimit: v.optional(v.number()),
  submitHistoryLimit: v.optional(v.number()),
  batchSizeLimit: v.optional(v.number()),
  gasEstimateBuffer: v.optional(
    v.object({
      default: v.optional(v.number()),
      /** For chains that the user added. */
      custom: v.optional(v.number()),
      /** For an account upgrade that also runs calls. */
      upgradeWithData: v.optional(v.number()),
      byChainId: v.optional(v.record(v.string(), v.number())),
    }),
  ),
  replaceUnderpricedDappGasFees: PerChainSwitch,
  replaceUnderpricedSavedGasFees: PerChainSwitch,
});

/**
 * The remote feature flag "eip7702": the contracts that accounts may delegate to, by chain id. The first one is for
 * upgrades.
 */
const Eip7702FlagsSchema = v.object({
  contracts: v.optional(v.record(v.string(), v.array(v.object({ address: HexSchema, signature: HexSchema })))),
});

const DEFAULT_HISTORY_LIMIT = 40;
const DEFAULT_SUBMIT_HISTORY_LIMIT = 100;
const DEFAULT_BATCH_SIZE_LIMIT = 10;
const DEFAULT_GAS_ESTIMATE_BUFFER = 1.5;

type FlagRequest = { messenger: TransactionControllerMessenger };
type ChainFlagRequest = FlagRequest & { chainId: Hex };
type ContractRequest = ChainFlagRequest & { publicKey: string | undefined };

export function getTransactionHistoryLimit({ messenger }: FlagRequest): number {
  return readTransactionFlags(messenger).historyLimit ?? DEFAULT_HISTORY_LIMIT;
}

export function getSubmitHistoryLimit({ messenger }: FlagRequest): number {
  return readTransactionFlags(messenger).submitHistoryLimit ?? DEFAULT_SUBMIT_HISTORY_LIMIT;
}

export function getBatchSizeLimit({ messenger }: FlagRequest): number {
  return readTransactionFlags(messenger).batchSizeLimit ?? DEFAULT_BATCH_SIZE_LIMIT;
}

/** The factor that an estimate is multiplied by. */
export function getGasEstimateBuffer({
  messenger,
  chainId,
  isCustomRPC,
  isUpgradeWithData,
}: ChainFlagRequest & { isCustomRPC: boolean; isUpgradeWithData: boolean }): number {
  const buffer = readTransactionFlags(messenger).gasEstimateBuffer;
  return (
    (isUpgradeWithData ? buffer?.upgradeWithData : undefined) ??
    buffer?.byChainId?.[chainId] ??
    (isCustomRPC ? buffer?.custom : undefined) ??
    buffer?.default ??
    DEFAULT_GAS_ESTIMATE_BUFFER
  );
}

export function getReplaceUnderpricedDappGasFeesEnabled({ messenger, chainId }: ChainFlagRequest): boolean {
  return readTransactionFlags(messenger).replaceUnderpricedDappGasFees?.[chainId] ?? false;
}

export function getReplaceUnderpricedSavedGasFeesEnabled({ messenger, chainId }: ChainFlagRequest): boolean {
  return readTransactionFlags(messenger).replaceUnderpricedSavedGasFees?.[chainId] ?? false;
}

export function getEIP7702SupportedChains({ messenger }: FlagRequest): Hex[] {
  return getEIP7702ChainsOfFlags({ eip7702: readFlag(messenger, 'eip7702', Eip7702FlagsSchema) });
}

/** The chains with accepted contracts, read from the remote flags themselves. */
export function getEIP7702ChainsOfFlags({ eip7702 }: Record<string, unknown>): Hex[] {
  const { success, output } = v.safeParse(Eip7702FlagsSchema, eip7702);
  return success ? (Object.keys(output.contracts ?? {}) as Hex[]) : [];
}

/**
 * The contracts that an account may delegate to on a chain. Such a contract controls everything in the account, so
 * only those count that are signed with the key built into the app.
 */
export async function getEIP7702ContractAddresses({ messenger, chainId, publicKey }: ContractRequest): Promise<Hex[]> {
  const contracts = readFlag(messenger, 'eip7702', Eip7702FlagsSchema).contracts?.[chainId] ?? [];
  const signed = await Promise.all(
    contracts.map(({ address, signature }) => isSigned({ address, chainId, signature, publicKey })),
  );
  return contracts.filter((_, index) => signed[index]).map(({ address }) => address);
}

/** The contract to delegate to when an account is upgraded. */
export async function getEIP7702UpgradeContractAddress(request: ContractRequest): Promise<Hex | undefined> {
  const [address] = await getEIP7702ContractAddresses(request);
  return address;
}

/** The hash that the signature of an accepted contract covers. */
export function hashDelegationContract({ address, chainId }: { address: Hex; chainId: Hex }): Hex {
  return keccak256(encodePacked(['address', 'uint256'], [address, BigInt(chainId)]));
}

// Recovering a signer is slow on a phone, and the same few contracts are checked repeatedly.
const checkedSignatures = new Map<string, Promise<boolean>>();

type SignedContract = { address: Hex; chainId: Hex; signature: Hex; publicKey: string | undefined };

function isSigned(contract: SignedContract): Promise<boolean> {
  const key = JSON.stringify(contract);
  const isValid = checkedSignatures.get(key) ?? checkSignature(contract);
  checkedSignatures.set(key, isValid);
  return isValid;
}

async function checkSignature({ address, chainId, signature, publicKey }: SignedContract): Promise<boolean> {
  try {
    const signer = await recoverPublicKey({ hash: hashDelegationContract({ address, chainId }), signature });
    return isSameHex(signer, publicKey);
  } catch (error) {
    projectLogger('Failed to check the signature of a delegation contract', address, error);
    return false;
  }
}

function readTransactionFlags(messenger: TransactionControllerMessenger) {
  return readFlag(messenger, 'transactions', TransactionFlagsSchema);
}

// An invalid flag counts as absent, so that a mistake in it stops no payment.
function readFlag<Schema extends v.GenericSchema<unknown, object>>(
  messenger: TransactionControllerMessenger,
  name: string,
  schema: Schema,
): Partial<v.InferOutput<Schema>> {
  const flags = messenger.canCall('RemoteFeatureFlagController:getState')
    ? messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags
    : {};
  const { success, output } = v.safeParse(schema, flags[name]);
  return success ? (output as v.InferOutput<Schema>) : {};
}
