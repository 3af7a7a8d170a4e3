import { isNormalKeyringType } from '@nembra/accounts-controller';
import { findKeyringOfAccount, type KeyringEntry, KeyringType, KeyringTypes } from '@nembra/keyring-controller';
import { type InternalAccount, isCaipAccountId, isValidHexAddress, parseCaipAccountId } from '@nembra/primitives';
import { preinstalledMoxels } from '~/constants/preinstalledMoxels';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';

const HARDWARE_KEYRINGS: readonly string[] = [
  KeyringTypes.qr,
  KeyringTypes.ledger,
  KeyringTypes.oneKey,
  KeyringTypes.trezor,
  KeyringTypes.lattice,
];

/** The wallet's record of the account with this address. */
export function getInternalAccountByAddress(address: string): InternalAccount | undefined {
  const { accountIdByAddress, internalAccounts } = EngineHolder.context.AccountsController.state;
  const accountId = accountIdByAddress[address] ?? accountIdByAddress[address.toLowerCase()];
  return accountId === undefined ? undefined : internalAccounts.accounts[accountId];
}

/** A label for the account's source, such as "Ledger"; null if the account needs none. */
export function getLabelTextByInternalAccount({ metadata, options }: InternalAccount): string | null {
  if (!isNormalKeyringType(metadata.keyring.type)) {
    const ownLabel = isPreinstalledMoxel(metadata.moxel?.id) ? null : strings('accounts.moxel_account_tag');
    return getRecoveryPhraseLabel(options.entropySource) ?? ownLabel;
  }
  switch (metadata.keyring.type) {
    case KeyringTypes.hd:
      return getRecoveryPhraseLabel(options.entropySource);
    case KeyringTypes.ledger:
      return strings('accounts.ledger');
    case KeyringTypes.qr:
      return strings('accounts.qr_hardware');
    case KeyringTypes.simple:
      return strings('accounts.imported');
    default:
      return null;
  }
}

export type AddressAccountType = 'QR Hardware' | 'Imported' | 'Ledger' | 'Nembra';

/**
 * The kind of keyring that holds an address or CAIP-10 account. Throws for an invalid address or one that is not in the
 * wallet.
 */
export function getAddressAccountType(address: string): AddressAccountType {
  if (!isValidHexAddress(address) && !isCaipAccountId(address)) throw new Error(`Invalid address: ${address}`);
  const keyring = findKeyring(isCaipAccountId(address) ? parseCaipAccountId(address).address : address);
  if (!keyring) throw new Error(`The address: ${address} is not imported`);
  switch (keyring.type) {
    case KeyringTypes.qr:
      return 'QR Hardware';
    case KeyringTypes.simple:
      return 'Imported';
    case KeyringTypes.ledger:
      return 'Ledger';
    default:
      return 'Nembra';
  }
}

/** Tells whether an account comes from one of the wallet's recovery phrases or from a preinstalled Moxel. */
export function isHDOrFirstPartyMoxelAccount({ metadata, options }: InternalAccount): boolean {
  if (metadata.keyring.type === KeyringTypes.hd) return true;
  if (isNormalKeyringType(metadata.keyring.type)) return false;
  return isPreinstalledMoxel(metadata.moxel?.id) || Boolean(options.entropySource);
}

export function isQRHardwareAccount(address: string): boolean {
  return isValidHexAddress(address) && isHardwareAccount(address, [KeyringTypes.qr, KeyringTypes.oneKey]);
}

/**
 * Tells whether a keyring of one of these types signs for the address. The default is all types of hardware wallets.
 */
export function isHardwareAccount(address: string, types: readonly string[] = HARDWARE_KEYRINGS): boolean {
  const keyring = findKeyring(address);
  return keyring !== undefined && types.includes(keyring.type);
}

/** Tells whether the user is asked for each signature, because the key is on a hardware wallet or in a Moxel. */
export const asksForEachSignature = (address: string): boolean =>
  isHardwareAccount(address, [...HARDWARE_KEYRINGS, KeyringType.Moxel, KeyringTypes.moxel]);

function findKeyring(address: string): KeyringEntry | undefined {
  return findKeyringOfAccount(EngineHolder.context.KeyringController.state.keyrings, address);
}

/** Null if the wallet has a single recovery phrase. */
function getRecoveryPhraseLabel(entropySource: unknown): string | null {
  const { keyrings } = EngineHolder.context.KeyringController.state;
  const phrases = keyrings.filter(({ type }) => type === KeyringTypes.hd);
  const index = phrases.findIndex(({ metadata }) => metadata.id === entropySource);
  return phrases.length < 2 || index === -1 ? null : strings('accounts.srp_index', { index: index + 1 });
}

function isPreinstalledMoxel(id: string | undefined): boolean {
  return preinstalledMoxels.some(({ moxelId }) => moxelId === id);
}
