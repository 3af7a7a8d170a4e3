import { Mutex } from '@nembra/controller-host';
import type { DeviceSignature } from '@nembra/keyring-controller';
import { providerErrors } from '@nembra/primitives';
import { executeHardwareWalletOperation } from './executeHardwareWalletOperation';
import { hardwareWalletActions, hardwareWalletSession } from './session';

const turns = new Mutex();

/**
 * Every signature by a hardware device goes through here: the sheet guides the user to the device, and a signature
 * that arrives after a cancel is dropped.
 */
export function signWithDevice<Result>(
  { address, kind, interrupt }: DeviceSignature,
  sign: () => Promise<Result>,
): Promise<Result> {
  // Without a mounted sheet, as in a test without screens, the user cannot be asked.
  if (!hardwareWalletSession.isWatched) return sign();
  const { isCurrent } = hardwareWalletSession.watchEnd();
  return turns.run(async () => {
    // The wallet was locked while this request was queued behind another signature.
    if (!isCurrent()) throw providerErrors.userRejectedRequest();
    let withdraw = () => {};
    const withdrawn = new Promise<never>((_resolve, reject) => {
      withdraw = () => reject(providerErrors.userRejectedRequest());
    });
    withdrawn.catch(() => undefined);
    let signature: { value: Result } | undefined;
    const isSigned = await executeHardwareWalletOperation({
      ...hardwareWalletActions,
      address,
      operationType: kind,
      execute: async () => {
        signature = { value: await Promise.race([sign(), withdrawn, hardwareWalletSession.untilLost()]) };
      },
      // After a lock, the user need not see this error.
      onError: () => !isCurrent(),
      onRejected: () => {
        withdraw();
        interrupt();
      },
    });
    if (!isSigned || !signature) throw providerErrors.userRejectedRequest();
    return signature.value;
  });
}
