import { keyringTypeToName } from '@nembra/accounts-controller';
import { ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { AccountCreationType, KeyringType, KeyringTypes, type SelectedKeyring } from '@nembra/keyring-controller';
import { getAccountPath, LedgerKeyringV2, type LedgerPageEntry, type LedgerTransport } from '@nembra/ledger-keyring';
import { isSameAddress, toChecksumAddress } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { removeAccountsFromPermissions } from '~/core/Permissions';
import { strings } from '~/locales/i18n';
import { createHardwareWalletError } from '../errors/createHardwareWalletError';
import { isDisconnectError, isEthAppNotOpenError } from '../errors/ledger';
import { getLedgerBridge } from './bridge';
import { LedgerPageOperation } from './constants';

export type LedgerAccount = Omit<LedgerPageEntry, 'balance'> & { balance: '0x0' };

/** Runs a callback with the wallet's Ledger keyring, which is created if there is none. */
export async function withLedgerKeyring<Result>(
  callback: (selected: { keyring: LedgerKeyringV2; metadata: SelectedKeyring['metadata'] }) => Promise<Result>,
): Promise<Result> {
  const { KeyringController } = EngineHolder.context;
  await ensureLedgerKeyringExists();
  return KeyringController.withKeyringV2({ type: KeyringType.Ledger }, async ({ keyring, metadata }) => {
    if (!(keyring instanceof LedgerKeyringV2)) throw new Error('Expected LedgerKeyring');
    return callback({ keyring, metadata });
  });
}

async function ensureLedgerKeyringExists(): Promise<void> {
  // Two simultaneous callers would otherwise each add a keyring.
  await EngineHolder.context.KeyringController.withController(async ({ keyrings, addNewKeyring }) => {
    if (!keyrings.some(({ keyring }) => keyring.type === KeyringTypes.ledger)) await addNewKeyring(KeyringTypes.ledger);
  });
}

/** Connects the keyring to a device over plain Bluetooth. Resolves with the name of the app that is running there. */
export function connectLedgerHardware(
  transport: LedgerTransport,
  deviceId: string,
  abortSignal: AbortSignal,
): Promise<string> {
  return connectLedger({ deviceId, abortSignal, bind: () => getLedgerBridge().updateTransportMethod(transport) });
}

export async function connectLedger({
  deviceId,
  abortSignal,
  bind,
}: {
  deviceId: string;
  abortSignal: AbortSignal;
  bind(): Promise<void>;
}): Promise<string> {
  throwIfLedgerOperationAborted(abortSignal);
  await withLedgerKeyring(async ({ keyring }) => {
    keyring.setDeviceId(deviceId);
    await bind();
  });
  throwIfLedgerOperationAborted(abortSignal);
  // The wallet can lock while the device is slow to answer.
  return (await getLedgerBridge().getAppNameAndVersion()).appName;
}

function throwIfLedgerOperationAborted({ aborted }: AbortSignal): void {
  if (aborted) throw Object.assign(new Error('The Ledger operation was aborted'), { name: 'AbortError' });
}

export const openEthereumAppOnLedger = (): Promise<void> => getLedgerBridge().openEthApp();
export const closeRunningAppOnLedger = (): Promise<void> => getLedgerBridge().closeApps();

/** Returns the id of the keyring's device, if any. */
export function getDeviceId(): Promise<string> {
  return withLedgerKeyring(async ({ keyring }) => keyring.deviceId);
}

/** Removes the device's accounts from the wallet and from every site's permissions. */
export async function forgetLedger(): Promise<void> {
  await withLedgerKeyring(async ({ keyring }) => {
    const accounts = await keyring.getAccounts();
    removeAccountsFromPermissions(accounts.map(({ address }) => toChecksumAddress(address)));
    keyring.forgetDevice();
  });
}

/** `hdPath` is one of `LEDGER_PATHS`. */
export function setLedgerPath(hdPath: string): Promise<void> {
  return withLedgerKeyring(async ({ keyring }) => keyring.setHdPath(hdPath));
}

export function getLedgerPath(): Promise<string> {
  return withLedgerKeyring(async ({ keyring }) => keyring.hdPath);
}

export async function getLedgerAccountsByOperation(operation: number): Promise<LedgerAccount[]> {
  try {
    const entries = await withLedgerKeyring(({ keyring }) => {
      if (operation === LedgerPageOperation.GET_PREVIOUS_PAGE) return keyring.getPreviousPage();
      if (operation === LedgerPageOperation.GET_NEXT_PAGE) return keyring.getNextPage();
      return keyring.getFirstPage();
    });
    return entries.map((entry) => ({ ...entry, balance: '0x0' }));
  } catch (error) {
    throw new Error(explainPageFailure(error), { cause: error });
  }
}

function explainPageFailure(error: unknown): string {
  if (isEthAppNotOpenError(error)) return strings('ledger.eth_app_not_open_message');
  const message = String((error as { message?: unknown } | undefined)?.message ?? '');
  const isGone = isDisconnectError(error) || /disconnect|connection lost/i.test(message);
  return strings(isGone ? 'ledger.ledger_disconnected' : 'ledger.unspecified_error_during_connect');
}

/**
 * Adds the device's account with this index to the wallet, names it and selects it. If the user picked it from a list,
 * `listedAddress` proves that it is still the same device.
 */
export async function unlockLedgerWalletAccount(index: number, listedAddress?: string): Promise<void> {
  const { AccountsController } = EngineHolder.context;
  try {
    const { address, name } = await withLedgerKeyring(async ({ keyring }) => {
      const held = await keyring.getAccounts();
      const [account] = await keyring.createAccounts({
        type: AccountCreationType.Bip44DerivePath,
        entropySource: keyring.entropySource,
        derivationPath: getAccountPath(keyring.hdPath, index),
      });
      if (!account) throw new Error('No account created for device: Ledger');
      // If this throws, the keyring stays as it was.
      if (listedAddress && !isSameAddress(account.address, listedAddress)) {
        throw createHardwareWalletError(ErrorCode.DeviceMismatch, HardwareWalletType.Ledger);
      }
      const isKnown = held.some(({ id }) => id === account.id);
      return { address: account.address, name: isKnown ? undefined : findFreeName(held.length + 1) };
    });
    const account = AccountsController.getAccountByAddress(address);
    if (!account) throw new Error('No account created for device: Ledger');
    if (name && account.metadata.name !== name) AccountsController.setAccountName(account.id, name);
    AccountsController.setSelectedAccount(account.id);
  } catch (error) {
    if (isEthAppNotOpenError(error)) throw new Error(strings('ledger.eth_app_not_open_message'), { cause: error });
    throw error;
  }
}

/**
 * After an account was removed, the next number may already be taken, and a duplicate name would block every new
 * account.
 */
function findFreeName(number: number): string {
  const { accounts } = EngineHolder.context.AccountsController.state.internalAccounts;
  const taken = new Set(Object.values(accounts).map(({ metadata }) => metadata.name));
  let free = number;
  const toName = () => `${keyringTypeToName(KeyringTypes.ledger)} ${free}`;
  while (taken.has(toName())) free += 1;
  return toName();
}
