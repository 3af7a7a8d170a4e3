import { Mutex } from '@nembra/controller-host';
import type { DeviceSignature } from '@nembra/keyring-controller';
import { providerErrors } from '@nembra/primitives';
import { executeHardwareWalletOperation } from './executeHardwareWalletOperation';
import { hardwareWalletActions, hardwareWalletSession } from './session';

const turns = new Mutex();

/**
 * Every signature of every device is made here, whoever asks for it: the sheet leads to the device, and what the device
 * still answers after a cancel reaches nobody.
 */
export function signWithDevice<Result>(
  { address, kind, interrupt }: DeviceSignature,
  sign: () => Promise<Result>,
): Promise<Result> {
  // Nobody could be asked for anything, as in a test without screens.
  if (!hardwareWalletSession.isWatched) return sign();
  const { isCurrent } = hardwareWalletSession.watchEnd();
  return turns.run(async () => {
    // The wallet was locked while another signature was awaited.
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
      // The wallet has been locked: nobody wants to hear of it any more.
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
