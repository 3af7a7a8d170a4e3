import type {
  AccountGroupId,
  AccountGroupMetadata,
  AccountGroupObject,
  AccountTreeControllerState,
  AccountWalletObject,
} from './types';

// Ignore longer numbers: adding one to a very large number can give the same number again.
const NUMBERED_NAME = /\baccount\s+(\d{1,9})$/i;

/** Whether no other group in the same wallet has the name. */
export function isAccountGroupNameUnique(
  { accountTree }: Pick<AccountTreeControllerState, 'accountTree'>,
  groupId: AccountGroupId,
  name: string,
): boolean {
  const wallet = Object.values(accountTree.wallets).find(({ groups }) => groups[groupId]);
  if (!wallet) throw new Error('Account group not found in tree');
  return isAccountGroupNameUniqueFromWallet(wallet, groupId, name);
}

/** Whether no other group of the wallet has the name. Surrounding blanks are ignored. */
export function isAccountGroupNameUniqueFromWallet(
  wallet: Pick<AccountWalletObject, 'groups'>,
  groupId: AccountGroupId,
  name: string,
): boolean {
  return !getNamesOfOthers(wallet, groupId).has(name.trim());
}

/** Adds the first number in brackets that makes the name unique among the wallet's groups, if it isn't already. */
export function makeNameUnique(
  wallet: Pick<AccountWalletObject, 'groups'>,
  groupId: AccountGroupId,
  name: string,
): string {
  const taken = getNamesOfOthers(wallet, groupId);
  if (!taken.has(name.trim())) return name;
  let number = 2;
  while (taken.has(`${name.trim()} (${number})`)) number += 1;
  return `${name.trim()} (${number})`;
}

/**
 * The next default name "<prefix> <number>", above every number in the user's own names. An account of a phrase gets the
 * number of its place along the phrase, or a phone that finds a later account first would exchange the names.
 */
export function getDefaultAccountGroupName({
  wallet,
  group,
  groupsMetadata,
  prefix,
  naturalIndex = Object.keys(wallet.groups).length,
}: {
  wallet: AccountWalletObject;
  group: AccountGroupObject;
  groupsMetadata: Record<AccountGroupId, AccountGroupMetadata>;
  prefix: string;
  naturalIndex?: number;
}): string {
  const place = getPlace(group);
  const earlier = getOthers(wallet, group.id).filter((other) => getPlace(other) <= place);
  const storedNumbers = earlier.map(({ id }) => {
    const storedName = groupsMetadata[id]?.name?.value ?? '';
    return Number(NUMBERED_NAME.exec(storedName)?.[1] ?? 0);
  });
  const taken = getNamesOfOthers(wallet, group.id);
  const least = group.metadata.entropy ? place + 1 : naturalIndex;
  let number = Math.max(least, ...storedNumbers.map((storedNumber) => storedNumber + 1));
  while (taken.has(`${prefix} ${number}`)) number += 1;
  return `${prefix} ${number}`;
}

/** The group's index along its recovery phrase; 0 for a group without one. */
export function getPlace({ metadata }: Pick<AccountGroupObject, 'metadata'>): number {
  return metadata.entropy?.groupIndex ?? 0;
}

function getOthers({ groups }: Pick<AccountWalletObject, 'groups'>, groupId: AccountGroupId): AccountGroupObject[] {
  return Object.values(groups).filter(({ id }) => id !== groupId);
}

function getNamesOfOthers(wallet: Pick<AccountWalletObject, 'groups'>, groupId: AccountGroupId): Set<string> {
  return new Set(getOthers(wallet, groupId).map(({ metadata }) => metadata.name.trim()));
}
