import { KeyringRpcMethod } from '@nembra/keyring-records';
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import { trustedMoxelDapps } from '~/platform/build-settings';

const {
  ListAccounts,
  GetAccount,
  FilterAccountChains,
  DeleteAccount,
  ListRequests,
  GetRequest,
  SubmitRequest,
  RejectRequest,
  GetAccountBalances,
  CreateAccount,
  CreateAccounts,
  ListAccountAssets,
  ListAccountTransactions,
  ResolveAccountAddress,
  SetSelectedAccounts,
  UpdateAccount,
  ExportAccount,
  ApproveRequest,
} = KeyringRpcMethod;

const OF_THE_WALLET = [
  ListAccounts,
  GetAccount,
  FilterAccountChains,
  DeleteAccount,
  ListRequests,
  GetRequest,
  SubmitRequest,
  RejectRequest,
  CreateAccount,
  CreateAccounts,
  GetAccountBalances,
  ListAccountAssets,
  ListAccountTransactions,
  ResolveAccountAddress,
  SetSelectedAccounts,
];
const OF_TRUSTED_DAPPS = [ListAccounts, GetAccount, GetAccountBalances, SubmitRequest];
const OF_OTHERS = [
  ListAccounts,
  GetAccount,
  CreateAccount,
  FilterAccountChains,
  UpdateAccount,
  DeleteAccount,
  ExportAccount,
  ListRequests,
  GetRequest,
  ApproveRequest,
  RejectRequest,
];

/** Returns the methods that an origin may call on a Moxel that manages accounts. */
export function keyringMoxelPermissionsBuilder(origin: string): () => readonly string[] {
  return () => {
    if (origin === ORIGIN_NEMBRA) return OF_THE_WALLET;
    if (trustedMoxelDapps.includes(origin)) return OF_TRUSTED_DAPPS;
    return isProtocolAllowed(origin) ? OF_OTHERS : [];
  };
}

export function isProtocolAllowed(origin: string): boolean {
  try {
    return new URL(origin).protocol === 'https:';
  } catch {
    return false;
  }
}
