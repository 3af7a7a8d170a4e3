import { getUUIDFromAddressOfNormalAccount, KeyringTypes } from '@nembra/keyring-controller';
import { EthAccountType, EthScope, isRecord, isSameHex } from '@nembra/primitives';
import { recordAt, recordsOf, type StepContext } from './defineMigration';

/** The accounts that the preferences knew, with their names and which of them was selected, get records of their own. */
export function takeAccountsFromPreferences({ bg }: StepContext): void {
  const preferences = recordAt(bg, 'PreferencesController');
  const identities = recordsOf(preferences?.identities);
  if (identities.length === 0) return;
  const controller = isRecord(bg.AccountsController) ? bg.AccountsController : {};
  const internalAccounts = recordAt(controller, 'internalAccounts') ?? {};
  const accounts = recordAt(internalAccounts, 'accounts') ?? {};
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
      // The unlocked keys tell what kind each is.
      metadata: { name, importTime, lastSelected, keyring: { type: KeyringTypes.hd } },
    };
  }
  const selectedAccount = internalAccounts.selectedAccount || findId(preferences?.selectedAddress) || '';
  bg.AccountsController = { ...controller, internalAccounts: { ...internalAccounts, accounts, selectedAccount } };
}

/** Accounts are looked up by their addresses: without this table an unlocked wallet would name them anew. */
export function indexAccountsByAddress({ bg }: StepContext): void {
  const controller = recordAt(bg, 'AccountsController');
  const accounts = recordsOf(recordAt(controller, 'internalAccounts')?.accounts);
  if (!controller || isRecord(controller.accountIdByAddress)) return;
  const toKey = (address: string) => (address.startsWith('0x') ? address.toLowerCase() : address);
  controller.accountIdByAddress = Object.fromEntries(
    accounts.map(([id, { address }]): [string, string] => [toKey(String(address)), id]),
  );
}
