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

/** Returned where there is no account. */
export const EMPTY_ACCOUNT: InternalAccount = Object.freeze({
  id: '',
  address: '',
  type: EthAccountType.Eoa,
  scopes: [EthScope.Eoa],
  options: {},
  methods: [],
  metadata: { name: '', importTime: 0, lastSelected: 0, keyring: { type: '' } },
});

/** Finds an account by its address. EVM addresses match in any letter case. */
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
 * Leaves out accounts that a phrase also derives. The same account can come from an imported key or a device; it is
 * listed once, under the phrase, and under the other keyring again when the phrase is removed.
 */
export function withoutCoveredAccounts(records: InternalAccount[]): InternalAccount[] {
  const derivedIds = new Set(
    records.filter(({ metadata }) => metadata.keyring.type === KeyringTypes.hd).map(({ id }) => id),
  );
  return records.filter(({ id, metadata }) => metadata.keyring.type === KeyringTypes.hd || !derivedIds.has(id));
}

/** Creates the record of an account without a Moxel, with the name and times of its previous record. */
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

/** Creates the record of a Moxel's account, with the name and times of its previous record. */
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
  // Copy the account: objects in the state are frozen, and the Moxel keyring still changes its own.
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

// Use the list index only if the keyring reports no index along the phrase: accounts before it can have been removed.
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
