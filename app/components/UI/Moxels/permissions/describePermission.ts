/*
 * Turns permission names and caveats into the titles, notes and icons that a user reads before
 * approving a Moxel. For a whole set, describePermissions describes each entry, drops repeated
 * titles and moves grave ones to the front. A single permission is first compared with the cases
 * whose text depends on caveats, then with the fixed LINES table, and is otherwise described as
 * unknown and grave. The sites that may connect get an entry of the same shape from
 * describeConnections.
 */
import type { IconName } from '@nembra/design-system';
import { getCaveatValue, MoxelCaveatType, MoxelEndowments, WALLET_MOXEL_PERMISSION_KEY } from '@nembra/moxel-utils';
import { cleanLabel } from '@nembra/primitives';
import { stripMoxelPrefix } from '~/core/Moxels';
import type { TextKey } from '~/locales/i18n';
import { strings } from '~/locales/i18n';
import { describeOrigin } from '~/screens/Confirmations';

/**
 * Just the part of a permission that is read here. Caveats may be missing or null.
 */
export type HeldPermission = { caveats?: readonly { type: string; value: unknown }[] | null };

export type PermissionDescription = {
  title: string;
  description: string;
  iconName: IconName;
  /** The permission puts the user's money at risk. */
  isGrave?: boolean;
};

/**
 * Holds text keys, not texts, so the strings are looked up when a permission is described and not
 * when the module loads.
 */
type Line = [iconName: IconName, title: TextKey, description: TextKey];

/**
 * A permission fits here if its text does not depend on its caveats. Entries from this table are
 * not marked grave, so one that needs the warning has to be handled in describePermission.
 */
const LINES: Readonly<Record<string, Line>> = {
  [MoxelEndowments.NetworkAccess]: ['Global', 'moxels.may.network', 'moxels.may.network_note'],
  [MoxelEndowments.TransactionInsight]: ['Eye', 'moxels.may.transactions', 'moxels.may.transactions_note'],
  [MoxelEndowments.SignatureInsight]: ['Eye', 'moxels.may.signatures', 'moxels.may.signatures_note'],
  [MoxelEndowments.Cronjob]: ['Clock', 'moxels.may.schedule', 'moxels.may.schedule_note'],
  [MoxelEndowments.EthereumProvider]: ['Ethereum', 'moxels.may.ethereum', 'moxels.may.ethereum_note'],
  [MoxelEndowments.Rpc]: ['Connect', 'moxels.may.answer', 'moxels.may.answer_note'],
  [MoxelEndowments.WebAssembly]: ['Code', 'moxels.may.compile', 'moxels.may.compile_note'],
  [MoxelEndowments.LifecycleHooks]: ['Refresh', 'moxels.may.follow', 'moxels.may.follow_note'],
  [MoxelEndowments.HomePage]: ['Home', 'moxels.may.home', 'moxels.may.home_note'],
  [MoxelEndowments.SettingsPage]: ['Setting', 'moxels.may.settings', 'moxels.may.settings_note'],
  [MoxelEndowments.NameLookup]: ['Search', 'moxels.may.names', 'moxels.may.names_note'],
  [MoxelEndowments.Keyring]: ['Wallet', 'moxels.may.accounts', 'moxels.may.accounts_note'],
  [MoxelEndowments.Assets]: ['Coin', 'moxels.may.assets', 'moxels.may.assets_note'],
  [MoxelEndowments.Protocol]: ['Hierarchy', 'moxels.may.chains', 'moxels.may.chains_note'],
  'endowment:caip25': ['User', 'moxels.may.see_accounts', 'moxels.may.see_accounts_note'],
  moxel_dialog: ['Chat', 'moxels.may.dialogs', 'moxels.may.dialogs_note'],
  moxel_notify: ['Notification', 'moxels.may.notify', 'moxels.may.notify_note'],
  moxel_manageState: ['Data', 'moxels.may.data', 'moxels.may.data_note'],
  moxel_getLocale: ['Language', 'moxels.may.language', 'moxels.may.language_note'],
  moxel_manageAccounts: ['UserPlus', 'moxels.may.add_accounts', 'moxels.may.add_accounts_note'],
  moxel_getEntropy: ['Key', 'moxels.may.own_keys', 'moxels.may.own_keys_note'],
};

/** These permissions give access to private keys. */
const KEY_PERMISSIONS = ['moxel_getBip32Entropy', 'moxel_getBip44Entropy'];

/** Coin names by their BIP-44 coin type. */
const COINS: Readonly<Record<number, string>> = {
  0: 'Bitcoin',
  1: 'test coin',
  2: 'Litecoin',
  3: 'Dogecoin',
  5: 'Dash',
  118: 'Cosmos',
  133: 'Zcash',
  144: 'XRP',
  145: 'Bitcoin Cash',
  148: 'Stellar',
  195: 'Tron',
  354: 'Polkadot',
  397: 'NEAR',
  501: 'Solana',
  607: 'TON',
  784: 'Sui',
  1815: 'Cardano',
};

/** Describes in plain words what a permission allows. */
function describePermission(name: string, permission: HeldPermission): PermissionDescription {
  if (KEY_PERMISSIONS.includes(name)) {
    return {
      title: strings('moxels.may.control', { coins: describeCoins(permission) }),
      description: strings('moxels.may.control_note'),
      iconName: 'Danger',
      isGrave: true,
    };
  }
  if (name === 'moxel_getBip32PublicKey') {
    // isGrave stays unset, because a public key alone cannot sign.
    return {
      title: strings('moxels.may.see_keys', { coins: describeCoins(permission) }),
      description: strings('moxels.may.see_keys_note'),
      iconName: 'Eye',
    };
  }
  if (name === WALLET_MOXEL_PERMISSION_KEY) {
    // The caveat's value is an object with Moxel ids as keys. Without the caveat, the list of
    // names is empty.
    const moxelIds = Object.keys(getCaveatValue<object>(permission, MoxelCaveatType.MoxelIds) ?? {});
    return {
      title: strings('moxels.may.other_moxels'),
      description: strings('moxels.may.other_moxels_note', { names: moxelIds.map(stripMoxelPrefix).join(', ') }),
      iconName: 'Connect',
    };
  }
  // Object.hasOwn keeps out names that objects inherit. A permission called "constructor" would
  // otherwise find a function here instead of ending up as unknown.
  const line = Object.hasOwn(LINES, name) ? LINES[name] : undefined;
  if (line) return { iconName: line[0], title: strings(line[1]), description: strings(line[2]) };
  // An unknown permission is listed too: the user must see everything that they approve.
  return {
    title: strings('moxels.may.unknown', { name: cleanLabel(name) }),
    description: strings('moxels.may.unknown_note'),
    iconName: 'Danger',
    isGrave: true,
  };
}

/** Describes the sites that may call a Moxel after the installation, besides the one that requests it. */
export function describeConnections(origins: readonly string[]): PermissionDescription {
  return {
    title: strings('moxels.may.answer_sites'),
    description: strings('moxels.may.answer_sites_note', { sites: origins.map(describeOrigin).join(', ') }),
    iconName: 'Global',
  };
}

/** Describes all permissions, risky ones first. Equal descriptions appear once. */
export function describePermissions(permissions: Readonly<Record<string, HeldPermission>>) {
  const described = Object.entries(permissions).map(([name, permission]) => ({
    name,
    ...describePermission(name, permission),
  }));
  // The title decides what counts as equal: both key permissions limited to Litecoin become one
  // row, while different coins keep two. The first entry stays. Sorting is stable, so plain A,
  // grave B, plain C becomes B, A, C.
  return described
    .filter(({ title }, index) => described.findIndex((other) => other.title === title) === index)
    .sort((left, right) => Number(right.isGrave ?? false) - Number(left.isGrave ?? false));
}

function describeCoins(permission: HeldPermission): string {
  // Coin type 2 reads as Litecoin, and a type without a name in COINS is shown by its number. With
  // no coin types at all the text says all coins, so a permission without limits is described at
  // its widest.
  const coins = new Set([...readCoinTypes(permission)].map((type) => COINS[type] ?? strings('moxels.coin', { type })));
  return coins.size > 0 ? [...coins].join(', ') : strings('moxels.all_coins');
}

/**
 * Coin types come from two caveats: one lists them directly, the other holds derivation paths with
 * the coin type as third element. In m, 44', 501' that element is 501', and parseInt stops at the
 * quote mark, which gives 501. The Set merges a coin that both name.
 */
function readCoinTypes(permission: HeldPermission): Set<number> {
  const types = getCaveatValue<{ coinType: number }[]>(permission, MoxelCaveatType.PermittedCoinTypes);
  const paths = getCaveatValue<{ path: string[] }[]>(permission, MoxelCaveatType.PermittedDerivationPaths);
  return new Set([
    ...(types ?? []).map(({ coinType }) => coinType),
    ...(paths ?? []).map(({ path }) => Number.parseInt(path[2] ?? '', 10)),
  ]);
}
