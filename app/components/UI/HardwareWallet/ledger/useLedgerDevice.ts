import { ErrorCode, HardwareWalletError, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { toErrorMessage } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import {
  createHardwareWalletError,
  forgetLedger,
  getConnectedDevicesCount,
  getDeviceId,
  getLedgerAccountsByOperation,
  getLedgerPath,
  getLedgerPathLabel,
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

/** What the screen of a Ledger does with it. */
export function useLedgerDevice() {
  const navigation = useNavigation();
  const { ensureDeviceReady, selectedDevice } = useHardwareWallet();
  const [path, setPath] = useState<string>();
  const [accounts, setAccounts] = useState<readonly LedgerAccount[]>();
  const [error, setError] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);
  const device_model = sanitizeDeviceName(selectedDevice?.name);

  /** One thing at a time, and what fails is told. */
  async function run(work: () => Promise<void>): Promise<void> {
    if (isBusy) return;
    setError(undefined);
    setIsBusy(true);
    try {
      await work();
    } catch (thrown) {
      if (isUserCancellation(thrown)) return;
      AppLogger.error(thrown as Error, 'Error: Connecting a Ledger');
      // What is listed, and was chosen there, belongs to another device.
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

  /** The sheet leads to the device, and tells what is missing. False when the person gave up. */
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
        // What the screen goes on showing is what would be added.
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

/** Errors of the device itself have words for people. All others were written for them. */
function explain(thrown: unknown): string {
  if (HardwareWalletError.isHardwareWalletError(thrown)) {
    return createHardwareWalletError(thrown.code, HardwareWalletType.Ledger).userMessage;
  }
  return toErrorMessage(thrown);
}
