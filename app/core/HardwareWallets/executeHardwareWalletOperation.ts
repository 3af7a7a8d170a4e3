import { isUserCancellation } from './errors/createHardwareWalletError';
import { getDeviceIdForAddress } from './getDeviceIdForAddress';
import type { HardwareWalletOperations } from './types';

export type HardwareWalletOperationRequest = Pick<
  HardwareWalletOperations,
  'ensureDeviceReady' | 'showAwaitingConfirmation' | 'hideAwaitingConfirmation' | 'showHardwareWalletError'
> & {
  /** The signing account. */
  address: string;
  operationType: string;
  setPendingOperationAddress?: HardwareWalletOperations['setPendingOperationAddress'];
  showConfirmation?: boolean;
  /** Resolves to true if the error needs no message. */
  onError?: (error: unknown) => boolean | Promise<boolean>;
  execute(): Promise<unknown>;
  /**
   * Runs once if the operation fails or is cancelled. A cancel on the sheet does not stop `execute`, so this must make
   * sure that a late signature is never used.
   */
  onRejected?: () => unknown;
};

/**
 * Makes the account's device ready, runs `execute`, and shows any failure. Resolves with true if `execute` completed.
 */
export async function executeHardwareWalletOperation({
  address,
  operationType,
  ensureDeviceReady,
  setPendingOperationAddress,
  showAwaitingConfirmation,
  hideAwaitingConfirmation,
  showConfirmation = true,
  showHardwareWalletError,
  onError,
  execute,
  onRejected,
}: HardwareWalletOperationRequest): Promise<boolean> {
  let isRejected = false;
  let isAwaitingShown = false;
  const rejectOnce = async () => {
    if (isRejected) return;
    isRejected = true;
    await onRejected?.();
  };

  try {
    setPendingOperationAddress?.(address);
    if (!(await ensureDeviceReady(await getDeviceIdForAddress(address)))) {
      await rejectOnce();
      return false;
    }
    if (showConfirmation) {
      isAwaitingShown = true;
      showAwaitingConfirmation(operationType, () => void rejectOnce().catch(() => undefined));
    }
    await execute();
    if (isAwaitingShown) hideAwaitingConfirmation();
    return true;
  } catch (error) {
    if (isAwaitingShown) hideAwaitingConfirmation();
    const isHandled = await onError?.(error);
    if (!isRejected && !isHandled && !isUserCancellation(error)) showHardwareWalletError(error);
    await rejectOnce();
    return false;
  } finally {
    setPendingOperationAddress?.(null);
  }
}
