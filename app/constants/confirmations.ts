import { ApprovalType } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { type RouteName, RouteNames } from '~/navigation/routes';

export const SIGNATURE_APPROVAL_TYPES: readonly string[] = [ApprovalType.PersonalSign, ApprovalType.EthSignTypedData];

/** The transaction types that have their own screen for the confirmation. */
export const OWN_SCREEN_BY_TRANSACTION_TYPE: { readonly [Type in TransactionType]?: RouteName } = {
  [TransactionType.swap]: RouteNames.BRIDGE.BRIDGE_VIEW,
  [TransactionType.swapAndSend]: RouteNames.BRIDGE.BRIDGE_VIEW,
  [TransactionType.swapApproval]: RouteNames.BRIDGE.BRIDGE_VIEW,
};

/**
 * The transaction types that the confirmation screen shows. These are all others, so that no new type can be forgotten.
 */
export const REDESIGNED_TRANSACTION_TYPES: readonly TransactionType[] = Object.values(TransactionType).filter(
  (type) => !OWN_SCREEN_BY_TRANSACTION_TYPE[type],
);

export const STAKING_TRANSACTION_TYPES: readonly TransactionType[] = [
  TransactionType.stakingDeposit,
  TransactionType.stakingUnstake,
  TransactionType.stakingClaim,
];

/** An allowance of at least this many whole tokens is shown as unlimited. */
export const TOKEN_VALUE_UNLIMITED_THRESHOLD = 10 ** 15;

/** Calls that grant a permission for the called token. */
export const APPROVAL_TYPES = {
  approve: 'approve',
  increaseAllowance: 'increaseAllowance',
  setApprovalForAll: 'setApprovalForAll',
} as const;
export const APPROVALS_LIST: readonly string[] = Object.values(APPROVAL_TYPES);
