import { type Hex, isSameHex, JsonRpcError } from '@nembra/primitives';
import { type AtomicBatchSupport, KEYRING_TYPES_SUPPORTING_7702 } from '@nembra/transaction-controller';
import {
  type Capabilities,
  type Capability,
  EIP5792ErrorCode,
  EIP7682ErrorCode,
  type SendCalls,
  type SendCallsHooks,
  SupportedCapabilities,
} from './types';

type IsAuxiliaryFundsSupported = SendCallsHooks['isAuxiliaryFundsSupported'];

export function validateSingleSendCall(
  sendCalls: SendCalls,
  chainId: Hex,
  keyringType: string | undefined,
  isAuxiliaryFundsSupported: IsAuxiliaryFundsSupported,
): void {
  validateChain(sendCalls, chainId);
  validateCapabilities(sendCalls, keyringType, isAuxiliaryFundsSupported);
}

/** Returns whether the calls can run atomically. Throws if they must and cannot. */
export function validateSendCalls({
  sendCalls,
  chainId,
  isUpgradeDismissed,
  support,
  keyringType,
  isAuxiliaryFundsSupported,
}: {
  sendCalls: SendCalls;
  chainId: Hex;
  isUpgradeDismissed: boolean;
  support: AtomicBatchSupport | undefined;
  keyringType: string | undefined;
  isAuxiliaryFundsSupported: IsAuxiliaryFundsSupported;
}): { isAtomic: boolean } {
  validateChain(sendCalls, chainId);
  validateCapabilities(sendCalls, keyringType, isAuxiliaryFundsSupported);
  // A hardware account that was upgraded elsewhere runs no batches in this wallet.
  const isSupported =
    support !== undefined && (support.isSupported ? canUpgrade(keyringType) : !support.delegationAddress);
  if (!isSupported) {
    if (!sendCalls.atomicRequired) return { isAtomic: false };
    throw new JsonRpcError(
      EIP5792ErrorCode.AtomicityNotSupported,
      `Atomic execution is not supported for this account on chain ${chainId}`,
    );
  }
  try {
    validateUpgrade(isUpgradeDismissed, support, keyringType);
    return { isAtomic: true };
  } catch (error) {
    if (sendCalls.atomicRequired) throw error;
    return { isAtomic: false };
  }
}

function validateChain(sendCalls: SendCalls, chainId: Hex): void {
  if (isSameHex(sendCalls.chainId, chainId)) return;
  throw new JsonRpcError(
    EIP5792ErrorCode.UnsupportedChainId,
    `The requested chain ${sendCalls.chainId} is not the active chain ${chainId}`,
  );
}

export function validateCapabilities(
  sendCalls: SendCalls,
  keyringType: string | undefined,
  isAuxiliaryFundsSupported: IsAuxiliaryFundsSupported,
): void {
  const unsupported = listCapabilities(sendCalls).flatMap(listUnsupported);
  if (unsupported.length > 0) {
    throw new JsonRpcError(
      EIP5792ErrorCode.UnsupportedNonOptionalCapability,
      `Unsupported non-optional capabilities: ${unsupported.join(', ')}`,
    );
  }
  for (const auxiliaryFunds of listAuxiliaryFunds(sendCalls)) {
    validateAuxFundsSupportAndRequiredAssets(auxiliaryFunds, sendCalls.chainId, keyringType, isAuxiliaryFundsSupported);
  }
}

const listCapabilities = ({ calls, capabilities }: SendCalls) => [
  capabilities,
  ...calls.map((call) => call.capabilities),
];

export const listAuxiliaryFunds = (sendCalls: SendCalls): Capability[] =>
  listCapabilities(sendCalls).flatMap((set) => set?.[SupportedCapabilities.AuxiliaryFunds] ?? []);

function listUnsupported(capabilities: Capabilities = {}): string[] {
  return Object.entries(capabilities).flatMap(([name, { optional }]) =>
    name === SupportedCapabilities.AuxiliaryFunds || optional ? [] : name,
  );
}

function validateAuxFundsSupportAndRequiredAssets(
  { optional, requiredAssets = [] }: Capability,
  chainId: Hex,
  keyringType: string | undefined,
  isAuxiliaryFundsSupported: IsAuxiliaryFundsSupported,
): void {
  if (optional) return;
  if (!canUpgrade(keyringType)) {
    throw new JsonRpcError(
      EIP5792ErrorCode.UnsupportedNonOptionalCapability,
      `Unsupported non-optional capability: ${SupportedCapabilities.AuxiliaryFunds}`,
    );
  }
  if (!isAuxiliaryFundsSupported(chainId)) {
    throw new JsonRpcError(
      EIP7682ErrorCode.UnsupportedChain,
      `The wallet no longer supports auxiliary funds on the requested chain: ${chainId}`,
    );
  }
  const foreign = requiredAssets.find(({ standard }) => standard !== 'erc20');
  if (foreign) {
    throw new JsonRpcError(
      EIP7682ErrorCode.UnsupportedAsset,
      `The requested asset ${foreign.address} is not available through the wallet’s auxiliary fund system: unsupported token standard ${foreign.standard}`,
    );
  }
}

export function validateUpgrade(
  isUpgradeDismissed: boolean,
  support: AtomicBatchSupport | undefined,
  keyringType: string | undefined,
): void {
  if (support?.delegationAddress) return;
  if (isUpgradeDismissed) {
    throw new JsonRpcError(EIP5792ErrorCode.RejectedUpgrade, 'EIP-7702 upgrade disabled by the user');
  }
  if (!canUpgrade(keyringType)) {
    throw new JsonRpcError(EIP5792ErrorCode.RejectedUpgrade, 'EIP-7702 upgrade not supported on account');
  }
}

export function canUpgrade(keyringType: string | undefined): boolean {
  return keyringType !== undefined && KEYRING_TYPES_SUPPORTING_7702.includes(keyringType);
}
