/*
 * Builds the account records of the accounts controller from older stored data and repairs them.
 * The first function turns the identities of the preferences into records keyed by account id, and
 * must run while those identities are still stored. The second rebuilds the controller from the
 * records it finds, with gaps filled and a table from address to id added. Both change `bg`
 * directly and return nothing.
 */
import { getUUIDFromAddressOfNormalAccount, KeyringTypes } from '@nembra/keyring-controller';
import { EthAccountType, EthScope, isRecord, isSameHex } from '@nembra/primitives';
import { recordAt, recordsOf, type StepContext } from './defineMigration';

/** Moves accounts, with their names and the selection, from the preferences to the accounts controller. */
export function takeAccountsFromPreferences({ bg }: StepContext): void {
  const preferences = recordAt(bg, 'PreferencesController');
  const identities = recordsOf(preferences?.identities);
  if (identities.length === 0) return;
  const controller = isRecord(bg.AccountsController) ? bg.AccountsController : {};
  const internalAccounts = recordAt(controller, 'internalAccounts') ?? {};
  const accounts = recordAt(internalAccounts, 'accounts') ?? {};
  // Reads `accounts` at the time of the call, so it also finds records that the loop below has
  // added: a repeated address gets no second record, and the former selection can be a new
  // account.
  const findId = (address: unknown) =>
    recordsOf(accounts).find(([, account]) => isSameHex(String(account.address), String(address)))?.[0];

  for (const [key, { address = key, name = '', importTime = 0, lastSelected = 0 }] of identities) {
    const known = recordAt(accounts, findId(address) ?? '', 'metadata');
    if (known) known.name ||= name;
    if (known || typeof address !== 'string') continue;
    const id = getUUIDFromAddressOfNormalAccount(address);
    accounts[id] = {
      id,
      address,
      type: EthAccountType.Eoa,
      scopes: [EthScope.Eoa],
      options: {},
      methods: [],
      // The keyring type is corrected at the next unlock.
      metadata: { name, importTime, lastSelected, keyring: { type: KeyringTypes.hd } },
    };
  }
  const selectedAccount = internalAccounts.selectedAccount || findId(preferences?.selectedAddress) || '';
  bg.AccountsController = { ...controller, internalAccounts: { ...internalAccounts, accounts, selectedAccount } };
}

/**
 * Completes account records and the table of addresses. Without the table an unlock would rename the accounts, and an
 * incomplete record would prevent it.
 */
export function completeAccounts({ bg }: StepContext): void {
  if (!Object.hasOwn(bg, 'AccountsController')) return;
  const internalAccounts = recordAt(bg, 'AccountsController', 'internalAccounts');
  const accounts = recordsOf(internalAccounts?.accounts).flatMap(([id, account]) => {
    const { address, metadata, options } = account;
    if (typeof address !== 'string') return [];
    const { name, keyring, ...rest } = isRecord(metadata) ? metadata : {};
    const completed = {
      ...rest,
      name: typeof name === 'string' ? name : '',
      keyring: isRecord(keyring) ? keyring : { type: KeyringTypes.hd },
    };
    // `id` comes after the spread, so the key of the record wins over a differing stored id.
    return [{ ...account, id, address, options: isRecord(options) ? options : {}, metadata: completed }];
  });
  // A selection whose account was dropped for want of an address becomes empty.
  const selected = accounts.find(({ id }) => id === internalAccounts?.selectedAccount);
  // Lower-cases hex addresses, so '0xAB' is listed as '0xab'. Others, such as base58 ones, differ
  // by case and stay as they are.
  const toKey = (address: string) => (address.startsWith('0x') ? address.toLowerCase() : address);
  bg.AccountsController = {
    internalAccounts: {
      accounts: Object.fromEntries(accounts.map((account) => [account.id, account])),
      selectedAccount: selected?.id ?? '',
    },
    accountIdByAddress: Object.fromEntries(accounts.map(({ id, address }) => [toKey(address), id])),
  };
}
