import { ToastSeverity, toast } from '@nembra/design-system';
import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { AccountCreationType, KeyringTypes } from '@nembra/keyring-controller';
import { toErrorMessage } from '@nembra/primitives';
import type { QrKeyringV2, QrPageEntry } from '@nembra/qr-keyring';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { Engine } from '~/core/Engine';
import {
  getConnectedDevicesCount,
  getMessageForErrorCode,
  isUserCancellation,
  parseErrorByType,
} from '~/core/HardwareWallets';
import { removeAccountsFromPermissions } from '~/core/Permissions';
import { withQrKeyring } from '~/core/QrKeyring';
import { strings } from '~/locales/i18n';
import { resetToWalletHome } from '~/screens/Accounts';
import { AppLogger } from '~/util/logger';
import { leaveConnecting } from '../leaveConnecting';
import { trackHardwareEvent } from '../trackHardwareEvent';

const DEVICE_TYPE = 'QR Hardware';

/** State and actions of the screen that connects a QR device. */
export function useQrDevice() {
  const navigation = useNavigation();
  const [accounts, setAccounts] = useState<readonly QrPageEntry[]>();
  const [earlierDevice, setEarlierDevice] = useState<string>();
  const [error, setError] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);

  /** Runs one action at a time, and shows its error. */
  async function run(work: () => Promise<void>, onFailure = showError): Promise<void> {
    if (isBusy) return;
    setError(undefined);
    setIsBusy(true);
    try {
      await work();
    } catch (thrown) {
      onFailure(thrown);
    } finally {
      setIsBusy(false);
    }
  }

  function showError(thrown: unknown): void {
    if (isUserCancellation(thrown)) return;
    setError(getMessageForErrorCode(parseErrorByType(thrown).code, HardwareWalletType.Qr));
  }

  const turnTo = (read: (keyring: QrKeyringV2) => Promise<QrPageEntry[]>) =>
    run(async () => setAccounts(await withQrKeyring(({ keyring }) => read(keyring))));

  const connect = () =>
    run(async () => {
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_CONTINUE_CONNECTION, { device_type: DEVICE_TYPE });
      const { page, earlierName } = await withQrKeyring(async ({ keyring }) => {
        const isInUse = (await keyring.getAccounts()).length > 0;
        // No account of the last device was added, so the user may now connect another one.
        if (!isInUse) keyring.forgetDevice();
        return { page: await keyring.getFirstPage(), earlierName: isInUse ? keyring.getName() : undefined };
      });
      setEarlierDevice(earlierName);
      setAccounts(page);
      const device_model = await withQrKeyring(async ({ keyring }) => keyring.getName());
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ACCOUNT_SELECTOR_OPEN, {
        device_type: DEVICE_TYPE,
        device_model,
      });
    });

  const unlock = (indexes: readonly number[]) =>
    run(
      async () => {
        const address = await withQrKeyring(({ keyring }) => createAccounts(keyring, indexes));
        if (address) Engine.setSelectedAddress(address);
        await reportAdded().catch((thrown) => AppLogger.error(thrown, 'The added accounts could not be reported'));
      },
      (thrown) => {
        AppLogger.error(thrown as Error, 'Error: Connecting QR hardware wallet');
        const title = strings(`qr_hardware.accounts.${indexes.length > 1 ? 'not_all_added' : 'not_added'}`);
        toast({ title, severity: ToastSeverity.Danger });
      },
    ).then(() => leaveConnecting(navigation));

  const forget = () =>
    run(
      async () => {
        trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_FORGOTTEN, {
          device_type: DEVICE_TYPE,
          device_model: DEVICE_TYPE,
        });
        // An account of another kind of chain would also select its network, and the money account is in no list.
        const remaining = Engine.context.AccountsController.listAccounts().flatMap(({ address, metadata }) =>
          metadata.keyring.type === KeyringTypes.qr ? [] : address,
        );
        await withQrKeyring(async ({ keyring }) => {
          try {
            removeAccountsFromPermissions((await keyring.getAccounts()).map(({ address }) => address));
          } catch (thrown) {
            AppLogger.error(thrown as Error, 'Error: Removing QR hardware wallet permissions before forget');
          }
          keyring.forgetDevice();
        });
        selectLast(remaining);
        resetToWalletHome(navigation);
      },
      (thrown) => {
        AppLogger.error(thrown as Error, 'Error: Forgetting QR hardware wallet');
        setError(toErrorMessage(thrown));
      },
    );

  return {
    accounts,
    /**
     * Name of the device that is already in the wallet. The listed accounts are its accounts, and no other device was
     * scanned.
     */
    earlierDevice,
    error,
    isBusy,
    connect,
    showNext: () => turnTo((keyring) => keyring.getNextPage()),
    showPrevious: () => turnTo((keyring) => keyring.getPreviousPage()),
    unlock,
    forget,
  };
}

/** Creates the accounts in the given order, and returns the address of the last one. */
async function createAccounts(keyring: QrKeyringV2, indexes: readonly number[]): Promise<string | undefined> {
  const { entropySource } = keyring;
  let address: string | undefined;
  for (const index of indexes) {
    const [account] = await keyring.createAccounts(
      keyring.getMode() === 'account'
        ? { type: AccountCreationType.Custom, entropySource, addressIndex: index }
        : { type: AccountCreationType.Bip44DeriveIndex, entropySource, groupIndex: index },
    );
    address = account?.address;
  }
  return address;
}

async function reportAdded(): Promise<void> {
  const device_model = await withQrKeyring(async ({ keyring }) => keyring.getName());
  trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ADD_ACCOUNT, {
    device_type: DEVICE_TYPE,
    device_model,
    hd_path: null,
    connected_device_count: String(await getConnectedDevicesCount()),
  });
}

function selectLast(addresses: readonly string[]): void {
  const last = addresses.at(-1);
  try {
    if (last) Engine.setSelectedAddress(last);
  } catch (thrown) {
    AppLogger.error(thrown as Error, 'Error: Selecting remaining account after forgetting QR device');
  }
}
