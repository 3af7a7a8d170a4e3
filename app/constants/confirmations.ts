import { ApprovalType } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { type RouteName, RouteNames } from '~/navigation/routes';

export const SIGNATURE_APPROVAL_TYPES: readonly string[] = [ApprovalType.PersonalSign, ApprovalType.EthSignTypedData];

/** The transactions that are confirmed elsewhere than on the confirmation screen, and where. */
export const OWN_SCREEN_BY_TRANSACTION_TYPE: { readonly [Type in TransactionType]?: RouteName } = {
  [TransactionType.swap]: RouteNames.BRIDGE.BRIDGE_VIEW,
  [TransactionType.swapAndSend]: RouteNames.BRIDGE.BRIDGE_VIEW,
  [TransactionType.swapApproval]: RouteNames.BRIDGE.BRIDGE_VIEW,
};

/** The transactions that the confirmation screen shows: all others, so that no new type can wait unseen. */
export const REDESIGNED_TRANSACTION_TYPES: readonly TransactionType[] = Object.values(TransactionType).filter(
  (type) => !OWN_SCREEN_BY_TRANSACTION_TYPE[type],
);

export const STAKING_TRANSACTION_TYPES: readonly TransactionType[] = [
  TransactionType.stakingDeposit,
  TransactionType.stakingUnstake,
  TransactionType.stakingClaim,
];

/** From so many whole tokens on, an allowance is called unlimited. */
export const TOKEN_VALUE_UNLIMITED_THRESHOLD = 10 ** 15;

/** The calls that give somebody a permission on the token that they call. */
export const APPROVAL_TYPES = {
  approve: 'approve',
  increaseAllowance: 'increaseAllowance',
  setApprovalForAll: 'setApprovalForAll',
} as const;
export const APPROVALS_LIST: readonly string[] = Object.values(APPROVAL_TYPES);
