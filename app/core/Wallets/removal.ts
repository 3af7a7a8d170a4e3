import { type Keyring, KeyringTypes } from '@nembra/keyring-controller';
import { areAddressesEqual, type InternalAccount } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { getWalletTypeOfKeyring } from '~/core/HardwareWallets';
import { flushPersistence } from '~/store/persistence';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';

/** Removes an account's key from the vault. Can be called again after a failure. */
export async function removeAccount({ address, metadata }: InternalAccount): Promise<void> {
  const { KeyringController } = EngineHolder.context;
  // If only the disk has refused before, the key is already removed from memory and only has to be written.
  const isHeld = (await KeyringController.getAccounts()).some((held) => areAddressesEqual(held, address));
  if (isHeld || !KeyringController.isUnlocked()) await KeyringController.removeAccount(address);
  if (getWalletTypeOfKeyring(metadata.keyring.type)) await forgetEmptiedDevice(metadata.keyring.type);
  await flushPersistence('KeyringController');
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.ACCOUNT_REMOVED)
      .addProperties({ accountType: metadata.keyring.type })
      .build(),
  );
}

const DEVICE_TYPES: Readonly<Record<string, string>> = {
  [KeyringTypes.ledger]: 'Ledger',
  [KeyringTypes.qr]: 'QR Hardware',
};

type DeviceKeyring = Keyring & { deviceId?: string; getName?(): string | undefined; forgetDevice?(): unknown };

/** Forgets a device without any accounts, because the next one may be a different device. */
async function forgetEmptiedDevice(keyringType: string): Promise<void> {
  const { KeyringController } = EngineHolder.context;
  const isEmptied = KeyringController.state.keyrings.some(
    ({ type, accounts }) => type === keyringType && accounts.length === 0,
  );
  if (!isEmptied) return;
  const model = await KeyringController.withKeyring({ type: keyringType }, async ({ keyring }) => {
    const device: DeviceKeyring = keyring;
    const name = device.deviceId ?? device.getName?.();
    await device.forgetDevice?.();
    return name;
  });
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.HARDWARE_WALLET_FORGOTTEN)
      .addProperties({ device_type: DEVICE_TYPES[keyringType] ?? keyringType, device_model: model ?? '' })
      .build(),
  );
}

/**
 * Removes a further recovery phrase and its accounts from the vault. Throws for the first phrase, and if anything
 * remains.
 */
export async function removeRecoveryPhrase(keyringId: string): Promise<void> {
  const { AccountsController, KeyringController, MultichainAccountService } = EngineHolder.context;
  const findPlace = () =>
    KeyringController.state.keyrings
      .filter(({ type }) => type === KeyringTypes.hd)
      .findIndex(({ metadata }) => metadata.id === keyringId);
  // An interrupted removal may have left accounts on other chains without their phrase.
  const isAnythingLeft = () =>
    findPlace() > 0 ||
    AccountsController.listMultichainAccounts().some(({ options }) => options.entropy?.id === keyringId);
  if (findPlace() === 0) throw new Error('The first recovery phrase cannot be removed');
  // A locked wallet lists no keyrings, which would look like a finished removal.
  if (!KeyringController.isUnlocked()) throw new Error('The wallet is locked');
  if (isAnythingLeft()) await MultichainAccountService.removeMultichainAccountWallet(keyringId);
  if (isAnythingLeft() || !KeyringController.isUnlocked()) {
    // The service hides its failures and has already dropped the wallet from its list, so the list is rebuilt.
    await MultichainAccountService.init();
    throw new Error('The recovery phrase or one of its accounts is still in the vault');
  }
  await flushPersistence('KeyringController');
}
