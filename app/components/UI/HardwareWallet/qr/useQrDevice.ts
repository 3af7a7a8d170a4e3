import { ToastSeverity, toast } from '@nembra/design-system';
import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { AccountCreationType, KeyringTypes } from '@nembra/keyring-controller';
import { toErrorMessage } from '@nembra/primitives';
import type { QrKeyringV2, QrPageEntry } from '@nembra/qr-keyring';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { Engine } from '~/core/Engine';
import { getConnectedDevicesCount, isUserCancellation, parseErrorByType } from '~/core/HardwareWallets';
import { removeAccountsFromPermissions } from '~/core/Permissions';
import { withQrKeyring } from '~/core/QrKeyring';
import { strings } from '~/locales/i18n';
import { resetToWalletHome } from '~/screens/Accounts';
import { AppLogger } from '~/util/logger';
import { leaveConnecting } from '../leaveConnecting';
import { trackHardwareEvent } from '../trackHardwareEvent';

const DEVICE_TYPE = 'QR Hardware';

/** What the screens of a QR device do with it. */
export function useQrDevice() {
  const navigation = useNavigation();
  const [accounts, setAccounts] = useState<readonly QrPageEntry[]>();
  const [earlierDevice, setEarlierDevice] = useState<string>();
  const [error, setError] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);

  /** One thing at a time, and what fails is told. */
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
    if (!isUserCancellation(thrown)) setError(parseErrorByType(thrown, HardwareWalletType.Qr).userMessage);
  }

  const turnTo = (read: (keyring: QrKeyringV2) => Promise<QrPageEntry[]>) =>
    run(async () => setAccounts(await withQrKeyring(({ keyring }) => read(keyring))));

  const connect = () =>
    run(async () => {
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_CONTINUE_CONNECTION, { device_type: DEVICE_TYPE });
      const { page, earlierName } = await withQrKeyring(async ({ keyring }) => {
        const isInUse = (await keyring.getAccounts()).length > 0;
        // Somebody who took no account of the last device may hold another one now.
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
        const remaining = Engine.context.KeyringController.state.keyrings.flatMap((keyring) =>
          keyring.type === KeyringTypes.qr ? [] : keyring.accounts,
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
    /** Set where the accounts are those of a device that is in the wallet already: no other was looked for. */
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

/** In the order given. The address of the last one. */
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
