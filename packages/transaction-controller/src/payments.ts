import { TransactionType } from './types';

/**
 * Lists which transaction types are payments to a recipient, and what they move. The record has every type, so the
 * compiler asks for a new one: a payment gets its hardware steps, Confirm view, notifications and Activity item from
 * it.
 */
const MOVED_BY_PAYMENT = {
  [TransactionType.simpleSend]: 'coins',
  [TransactionType.tokenMethodTransfer]: 'tokens',
  [TransactionType.tokenMethodTransferFrom]: 'tokens',
  [TransactionType.tokenMethodSafeTransferFrom]: 'tokens',
  [TransactionType.contractInteraction]: undefined,
  [TransactionType.deployContract]: undefined,
  [TransactionType.incoming]: undefined,
  [TransactionType.cancel]: undefined,
  [TransactionType.retry]: undefined,
  [TransactionType.tokenMethodApprove]: undefined,
  [TransactionType.tokenMethodIncreaseAllowance]: undefined,
  [TransactionType.tokenMethodSetApprovalForAll]: undefined,
  [TransactionType.batch]: undefined,
  [TransactionType.gasPayment]: undefined,
  [TransactionType.revokeDelegation]: undefined,
  [TransactionType.swap]: undefined,
  [TransactionType.swapApproval]: undefined,
  [TransactionType.swapAndSend]: undefined,
  [TransactionType.bridge]: undefined,
  [TransactionType.bridgeApproval]: undefined,
  [TransactionType.stakingDeposit]: undefined,
  [TransactionType.stakingUnstake]: undefined,
  [TransactionType.stakingClaim]: undefined,
  [TransactionType.lendingDeposit]: undefined,
  [TransactionType.lendingWithdraw]: undefined,
  [TransactionType.perpsDeposit]: undefined,
  [TransactionType.perpsDepositAndOrder]: undefined,
  [TransactionType.perpsWithdraw]: undefined,
  [TransactionType.perpsAcrossDeposit]: undefined,
  [TransactionType.perpsRelayDeposit]: undefined,
  [TransactionType.predictDeposit]: undefined,
  [TransactionType.predictDepositAndOrder]: undefined,
  [TransactionType.predictWithdraw]: undefined,
  [TransactionType.predictClaim]: undefined,
  [TransactionType.predictAcrossDeposit]: undefined,
  [TransactionType.predictAcrossWithdraw]: undefined,
  [TransactionType.predictRelayDeposit]: undefined,
  [TransactionType.moneyAccountDeposit]: undefined,
  [TransactionType.moneyAccountWithdraw]: undefined,
  [TransactionType.kusdConversion]: undefined,
  [TransactionType.kusdClaim]: undefined,
  [TransactionType.kusdRelayDeposit]: undefined,
  [TransactionType.auxiliaryFunds]: undefined,
} as const satisfies Record<TransactionType, 'coins' | 'tokens' | undefined>;

export type PaymentType = {
  [Type in TransactionType]: (typeof MOVED_BY_PAYMENT)[Type] extends undefined ? never : Type;
}[TransactionType];

export const isPayment = (type: TransactionType | undefined): type is PaymentType =>
  type !== undefined && MOVED_BY_PAYMENT[type] !== undefined;

/** Whether the recipient and the amount are in the call data for a token's contract. */
export const isTokenTransfer = (type: TransactionType | undefined): boolean =>
  type !== undefined && MOVED_BY_PAYMENT[type] === 'tokens';
