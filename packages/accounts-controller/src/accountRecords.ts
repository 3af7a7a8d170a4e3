import {
  getEvmDerivationPathForIndex,
  getUUIDFromAddressOfNormalAccount,
  type KeyringEntry,
  KeyringTypes,
} from '@nembra/keyring-controller';
import {
  EthAccountType,
  EthMethod,
  EthScope,
  type InternalAccount,
  type KeyringAccount,
  KeyringAccountEntropyTypeOption,
  type KeyringAccountOptions,
} from '@nembra/primitives';
import type { AccountsControllerState } from './types';

/** Stands for no account. */
export const EMPTY_ACCOUNT: InternalAccount = Object.freeze({
  id: '',
  address: '',
  type: EthAccountType.Eoa,
  scopes: [EthScope.Eoa],
  options: {},
  methods: [],
  metadata: { name: '', importTime: 0, lastSelected: 0, keyring: { type: '' } },
});

/** The account with the address. EVM addresses are found in any letter case. */
export function findAccountByAddress(
  { accountIdByAddress, internalAccounts }: AccountsControllerState,
  address: string,
): InternalAccount | undefined {
  const accountId = accountIdByAddress[address] ?? accountIdByAddress[address.toLowerCase()];
  return accountId === undefined ? undefined : internalAccounts.accounts[accountId];
}

/** The key of an account in the map of addresses. */
export function toAddressKey(address: string): string {
  return address.startsWith('0x') ? address.toLowerCase() : address;
}

/** The money account signs, but it has screens of its own: no list of accounts shows it. */
export function isListedAccount({ metadata }: InternalAccount): boolean {
  return metadata.keyring.type !== KeyringTypes.money;
}

/**
 * A phrase may come to derive an account whose key was imported before, or that a device holds too. That is one account,
 * and the phrase's; the other keyring keeps it, and it shows there again when the phrase goes.
 */
export function withoutCoveredAccounts(records: InternalAccount[]): InternalAccount[] {
  const derivedIds = new Set(
    records.filter(({ metadata }) => metadata.keyring.type === KeyringTypes.hd).map(({ id }) => id),
  );
  return records.filter(({ id, metadata }) => metadata.keyring.type === KeyringTypes.hd || !derivedIds.has(id));
}

/** The record of an ordinary account, with what the previous record knows of its name and times. */
export function createNormalAccount({
  address,
  keyring,
  previous,
}: {
  address: string;
  keyring: KeyringEntry;
  previous: InternalAccount | undefined;
}): InternalAccount {
  return {
    id: previous?.id ?? getUUIDFromAddressOfNormalAccount(address),
    address,
    options: keyring.type === KeyringTypes.hd ? getHdOptions(keyring, address) : {},
    methods: [
      EthMethod.PersonalSign,
      EthMethod.Sign,
      EthMethod.SignTransaction,
      EthMethod.SignTypedDataV1,
      EthMethod.SignTypedDataV3,
      EthMethod.SignTypedDataV4,
    ],
    scopes: [EthScope.Eoa],
    type: EthAccountType.Eoa,
    metadata: keepChoices(previous, { keyring: { type: keyring.type } }),
  };
}

/** The record of an account as its Moxel describes it, with what the previous record knows of its name and times. */
export function createMoxelAccount({
  account,
  keyringType,
  moxelId,
  previous,
}: {
  account: KeyringAccount;
  keyringType: string;
  moxelId: string;
  previous: InternalAccount | undefined;
}): InternalAccount {
  // A copy: what enters the state is frozen, and the Moxel keyring still works with its own.
  const { id, address, type, scopes, methods, options }: KeyringAccount = JSON.parse(JSON.stringify(account));
  return {
    id,
    address,
    type,
    scopes,
    methods,
    options: withEntropy(options),
    metadata: keepChoices(previous, { keyring: { type: keyringType }, moxel: { id: moxelId } }),
  };
}

function keepChoices(
  previous: InternalAccount | undefined,
  origin: Pick<InternalAccount['metadata'], 'keyring' | 'moxel'>,
): InternalAccount['metadata'] {
  const { name = '', nameLastUpdatedAt, importTime = Date.now(), lastSelected = 0 } = previous?.metadata ?? {};
  return {
    name,
    ...(nameLastUpdatedAt === undefined ? {} : { nameLastUpdatedAt }),
    importTime,
    lastSelected,
    ...origin,
  };
}

function getHdOptions(keyring: KeyringEntry, address: string): KeyringAccountOptions {
  const groupIndex = getEvmGroupIndexFromAddressIndex(keyring, address);
  if (groupIndex === undefined) return {};
  const { id } = keyring.metadata;
  const derivationPath = getEvmDerivationPathForIndex(groupIndex);
  return {
    entropySource: id,
    derivationPath,
    groupIndex,
    entropy: { type: KeyringAccountEntropyTypeOption.Mnemonic, id, derivationPath, groupIndex },
  };
}

// Accounts may have been removed: the place in the list is the place along the phrase only where nothing else is told.
function getEvmGroupIndexFromAddressIndex(
  { accounts, groupIndices }: KeyringEntry,
  address: string,
): number | undefined {
  const index = accounts.findIndex((listed) => listed.toLowerCase() === address.toLowerCase());
  return index === -1 ? undefined : (groupIndices?.[index] ?? index);
}

function withEntropy(options: KeyringAccountOptions): KeyringAccountOptions {
  const { entropySource, index, derivationPath } = options;
  if (typeof entropySource !== 'string' || typeof index !== 'number' || typeof derivationPath !== 'string') {
    return options;
  }
  return {
    ...options,
    entropy: {
      type: KeyringAccountEntropyTypeOption.Mnemonic,
      id: entropySource,
      derivationPath,
      groupIndex: index,
    },
  };
}
