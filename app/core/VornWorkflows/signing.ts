import { withTimeLimit } from '@nembra/controller-host';
import { areAddressesEqual } from '@nembra/primitives';
import type { VornTypedField } from '@nembra/vorn-protocol';
import { type Hex, recoverTypedDataAddress, type TypedDataDefinition } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import { isHardwareAccount } from '~/util/address';
import { AppLogger } from '~/util/logger';

export type VornSigningErrorCode = 'SIGNING_TIMEOUT' | 'INVALID_SIGNATURE';

export class VornSigningError extends Error {
  override readonly name = 'VornSigningError';

  constructor(
    readonly code: VornSigningErrorCode,
    message: string,
  ) {
    super(message);
  }
}

type SignableData = {
  types: Record<string, VornTypedField[]>;
  primaryType: string;
  domain: { name: string; version: string; chainId: number; salt: Hex };
  message: Record<string, unknown>;
};

const SIGNING_TIMEOUT_MS = 30_000;

/**
 * Signs without asking the user. Use this only for typed data whose types the app has checked or made, and whose
 * message it has built itself.
 */
export async function signVornTypedData(typedData: SignableData, wallet: string): Promise<Hex> {
  const data = { chainId: typedData.domain.chainId, primaryType: typedData.primaryType };
  AppLogger.log('[VORN] Typed-data signing started', data);
  try {
    // With a hardware wallet there is no time limit, because the user can cancel on its sheet.
    const isOnDevice = isHardwareAccount(wallet);
    const signing = EngineHolder.context.KeyringController.signTypedMessage({ data: typedData, from: wallet }, 'V4');
    const signature = await requireValidVornSignature(
      typedData,
      wallet,
      await (isOnDevice ? signing : withVornSigningTimeout(signing)),
    );
    AppLogger.log('[VORN] Typed-data signing completed', data);
    return signature;
  } catch (failure) {
    const error = failure instanceof Error ? failure : new Error(String(failure));
    AppLogger.error(error, {
      tags: { feature: 'vorn', operation: 'typed-data-signing' },
      context: { name: 'vorn-signing', data },
    });
    throw error;
  }
}

/** Ends the wait only: the request itself continues, and a late signature is ignored. */
export function withVornSigningTimeout(signing: Promise<string>): Promise<string> {
  return withTimeLimit(signing, SIGNING_TIMEOUT_MS, () => {
    throw new VornSigningError('SIGNING_TIMEOUT', 'VORN wallet signing timed out');
  });
}

export async function requireValidVornSignature(
  typedData: SignableData,
  wallet: string,
  signature: string,
): Promise<Hex> {
  const isWhole = /^0x[0-9a-f]{130}$/i.test(signature);
  const signer = isWhole ? await recoverSigner(typedData, signature.toLowerCase() as Hex) : undefined;
  if (!signer) throw new VornSigningError('INVALID_SIGNATURE', 'VORN wallet returned an invalid signature');
  if (!areAddressesEqual(signer, wallet)) {
    throw new VornSigningError('INVALID_SIGNATURE', 'VORN signature does not match the connected wallet');
  }
  return signature as Hex;
}

function recoverSigner(typedData: SignableData, signature: Hex): Promise<Hex | undefined> {
  // If the data have no type for the domain, the library derives it, salt included, as the keyring does.
  return recoverTypedDataAddress({ ...(typedData as unknown as TypedDataDefinition), signature }).catch(
    () => undefined,
  );
}
