import { ErrorCode, HardwareWalletError, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { toErrorMessage } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import {
  forgetLedger,
  getConnectedDevicesCount,
  getDeviceId,
  getLedgerAccountsByOperation,
  getLedgerPath,
  getLedgerPathLabel,
  getMessageForErrorCode,
  isUserCancellation,
  type LedgerAccount,
  LedgerPageOperation,
  sanitizeDeviceName,
  setLedgerPath,
  unlockLedgerWalletAccount,
  useHardwareWallet,
} from '~/core/HardwareWallets';
import { resetToWalletHome } from '~/screens/Accounts';
import { AppLogger } from '~/util/logger';
import type { DeviceAccount } from '../AccountSelector';
import { leaveConnecting } from '../leaveConnecting';
import { trackHardwareEvent } from '../trackHardwareEvent';

const device_type = 'Ledger';
const { GET_FIRST_PAGE, GET_NEXT_PAGE, GET_PREVIOUS_PAGE } = LedgerPageOperation;

/** State and actions of the screen that connects a Ledger. */
export function useLedgerDevice() {
  const navigation = useNavigation();
  const { ensureDeviceReady, selectedDevice } = useHardwareWallet();
  const [path, setPath] = useState<string>();
  const [accounts, setAccounts] = useState<readonly LedgerAccount[]>();
  const [error, setError] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);
  const device_model = sanitizeDeviceName(selectedDevice?.name);

  /** Runs one action at a time, and shows its error. */
  async function run(work: () => Promise<void>): Promise<void> {
    if (isBusy) return;
    setError(undefined);
    setIsBusy(true);
    try {
      await work();
    } catch (thrown) {
      if (isUserCancellation(thrown)) return;
      AppLogger.error(thrown as Error, 'Error: Connecting a Ledger');
      // The listed accounts, and the user's selection, belong to another device.
      if (HardwareWalletError.isHardwareWalletError(thrown) && thrown.code === ErrorCode.DeviceMismatch) {
        setAccounts(undefined);
      }
      const message = explain(thrown);
      setError(message);
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ERROR, { device_type, device_model, error: message });
    } finally {
      setIsBusy(false);
    }
  }

  /** Opens the sheet that connects the device and explains what is missing. Resolves to false when the user cancels. */
  const makeReady = (deviceId?: string) => ensureDeviceReady(deviceId, { walletType: HardwareWalletType.Ledger });
  const withDevice = (work: () => Promise<void>) =>
    run(async () => {
      if (await makeReady(await getDeviceId())) await work();
    });
  const turnTo = (operation: LedgerPageOperation) =>
    withDevice(async () => setAccounts(await getLedgerAccountsByOperation(operation)));

  const connect = () =>
    run(async () => {
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_CONTINUE_CONNECTION, { device_type });
      if (!(await makeReady())) return;
      setPath(await getLedgerPath());
      setAccounts(await getLedgerAccountsByOperation(GET_FIRST_PAGE));
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ACCOUNT_SELECTOR_OPEN, { device_type });
    });

  const choosePath = (next: string) =>
    withDevice(async () => {
      await setLedgerPath(next);
      const page = await getLedgerAccountsByOperation(GET_FIRST_PAGE).catch(async (thrown) => {
        // Restore the old path: the screen still shows its accounts, and they are the ones that would be added.
        if (path) await setLedgerPath(path);
        throw thrown;
      });
      setPath(next);
      setAccounts(page);
    });

  const unlock = (chosen: readonly DeviceAccount[]) =>
    withDevice(async () => {
      for (const { index, address } of chosen) await unlockLedgerWalletAccount(index, address);
      const count = await getConnectedDevicesCount().catch(() => undefined);
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ADD_ACCOUNT, {
        device_type,
        device_model,
        hd_path: getLedgerPathLabel(path ?? ''),
        ...(count !== undefined && { connected_device_count: String(count) }),
      });
      leaveConnecting(navigation);
    });

  const forget = () =>
    run(async () => {
      const deviceId = await getDeviceId();
      await forgetLedger();
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_FORGOTTEN, { device_type, device_model: deviceId });
      resetToWalletHome(navigation);
    });

  return {
    accounts,
    path,
    error,
    isBusy,
    connect,
    choosePath,
    showNext: () => turnTo(GET_NEXT_PAGE),
    showPrevious: () => turnTo(GET_PREVIOUS_PAGE),
    unlock,
    forget,
  };
}

/** Device errors have their own messages for users. The messages of all other errors are already written for them. */
function explain(thrown: unknown): string {
  if (HardwareWalletError.isHardwareWalletError(thrown)) {
    return getMessageForErrorCode(thrown.code, HardwareWalletType.Ledger);
  }
  return toErrorMessage(thrown);
}
