import { type Keyring, KeyringTypes } from '@nembra/keyring-controller';
import { areAddressesEqual, type InternalAccount } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { getWalletTypeOfKeyring } from '~/core/HardwareWallets';
import { flushPersistence } from '~/store/persistence';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';

/** Takes an account's key out of the vault. After a failure it can be tried again. */
export async function removeAccount({ address, metadata }: InternalAccount): Promise<void> {
  const { KeyringController } = EngineHolder.context;
  // When only the disk has refused, the key is out of memory already, and the writing is all that is left.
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

/** A device of which no account is left is a stranger again: the next one may be another. */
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

/** Takes a further recovery phrase and its accounts out of the vault. Fails for the first one, and where anything stays. */
export async function removeRecoveryPhrase(keyringId: string): Promise<void> {
  const { AccountsController, KeyringController, MultichainAccountService } = EngineHolder.context;
  const findPlace = () =>
    KeyringController.state.keyrings
      .filter(({ type }) => type === KeyringTypes.hd)
      .findIndex(({ metadata }) => metadata.id === keyringId);
  // A removal that was cut off can have left accounts on other chains without their phrase.
  const isAnythingLeft = () =>
    findPlace() > 0 ||
    AccountsController.listMultichainAccounts().some(({ options }) => options.entropy?.id === keyringId);
  if (findPlace() === 0) throw new Error('The first recovery phrase cannot be removed');
  // A locked wallet lists no keyrings, which would pass for a removal.
  if (!KeyringController.isUnlocked()) throw new Error('The wallet is locked');
  if (isAnythingLeft()) await MultichainAccountService.removeMultichainAccountWallet(keyringId);
  if (isAnythingLeft() || !KeyringController.isUnlocked()) {
    // The service keeps its failures to itself, and has forgotten the wallet all the same.
    await MultichainAccountService.init();
    throw new Error('The recovery phrase or one of its accounts is still in the vault');
  }
  await flushPersistence('KeyringController');
}
