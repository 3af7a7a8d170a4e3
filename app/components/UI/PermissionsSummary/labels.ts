import { strings } from '~/locales/i18n';

type Named = { name: string };

/** Describes the accounts that a site sees or requests. */
export function describeAccounts(accounts: Named[], isConnected: boolean): string {
  const [first] = accounts;
  if (first && accounts.length === 1) {
    return isConnected
      ? `${strings('permissions.connected_to')} ${first.name}`
      : strings('permissions.requesting_for') + first.name;
  }
  return isConnected
    ? `${accounts.length} ${strings('accounts.accounts_connected')}`
    : strings('permissions.requesting_for_accounts', { numberOfAccounts: accounts.length });
}

/** Describes the networks that a site uses or requests. */
export function describeNetworks(networks: Named[], isConnected: boolean): string {
  const [first] = networks;
  if (first && networks.length === 1) {
    return isConnected ? first.name : strings('permissions.requesting_for') + first.name;
  }
  const values = { numberOfNetworks: networks.length };
  return isConnected
    ? strings('permissions.n_networks_connect', values)
    : strings('permissions.requesting_for_networks', values);
}
