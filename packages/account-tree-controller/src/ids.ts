import type { AccountGroupId, AccountWalletId } from './types';

// Names and flags are stored under these ids: never change their format.
const ENTROPY_GROUP_ID = /^entropy:[^/]+\/(\d+)$/;

/** The wallet of a recovery phrase. */
export function toMultichainAccountWalletId(entropySource: string): AccountWalletId {
  return `entropy:${entropySource}`;
}

/** The group at an index along a wallet's recovery phrase. */
export function toMultichainAccountGroupId(walletId: AccountWalletId, groupIndex: number): AccountGroupId {
  return `${walletId}/${groupIndex}`;
}

/** The id of a wallet's first group, without an index. */
export function toDefaultAccountGroupId(walletId: AccountWalletId): AccountGroupId {
  return `${walletId}/default`;
}

export function isMultichainAccountGroupId(groupId: string): groupId is AccountGroupId {
  return ENTROPY_GROUP_ID.test(groupId);
}

export function getGroupIndexFromMultichainAccountGroupId(groupId: AccountGroupId): number {
  const groupIndex = ENTROPY_GROUP_ID.exec(groupId)?.[1];
  if (groupIndex === undefined) throw new Error(`Not the id of a multichain account group: ${groupId}`);
  return Number(groupIndex);
}

export function getWalletIdFromAccountGroup(groupId: AccountGroupId): AccountWalletId {
  return groupId.slice(0, groupId.indexOf('/'));
}
