import { isSameHex, toEvmCaipChainId } from '@nembra/primitives';
import {
  isPayment,
  type PaymentType,
  parseStandardTokenTransactionData,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { readSpendingCap } from '../approvals';
import {
  stakingClaimLogTopicHash,
  supplyMethodIds,
  unwrapMethodIds,
  withdrawMethodIds,
  wrapMethodIds,
} from '../constants';
import { getLocalActivityFees } from '../fees';
import { describeNativeAsset, isWrappedNativeToken } from '../knownTokens';
import type {
  ActivityData,
  ActivityDirection,
  ActivityItem,
  ActivityKind,
  ActivityTokenAmount,
  LocalTransactionGroup,
} from '../types';
import { readWholeNumber, stringifyParsedTokenAmount, withoutAbsent } from '../values';
import { enrichLocalActivity, findStakingTokenTransfer } from './enrichLocalActivity';
import { findReceivedTokens } from './findReceivedTokens';
import { readLentToken } from './readLentToken';
import { getLocalTransactionStatus } from './status';
import { getContractToken, getNativeTokenAmount, readTransferInformation } from './tokens';

const KIND_BY_TYPE: Partial<Record<Exclude<TransactionType, PaymentType>, ActivityKind>> = {
  [TransactionType.deployContract]: 'contractDeployment',
  [TransactionType.stakingDeposit]: 'stake',
  [TransactionType.stakingUnstake]: 'unstake',
  [TransactionType.stakingClaim]: 'stakingClaim',
  [TransactionType.lendingDeposit]: 'lendingDeposit',
  [TransactionType.lendingWithdraw]: 'lendingWithdrawal',
  [TransactionType.predictDeposit]: 'predictionsAddFunds',
  [TransactionType.predictDepositAndOrder]: 'predictionsAddFunds',
  [TransactionType.predictWithdraw]: 'predictionsWithdrawFunds',
  [TransactionType.predictClaim]: 'predictionClaimWinnings',
  [TransactionType.perpsDeposit]: 'perpsAddFunds',
  [TransactionType.perpsDepositAndOrder]: 'perpsAddFunds',
  [TransactionType.perpsWithdraw]: 'perpsWithdrawFunds',
  [TransactionType.moneyAccountDeposit]: 'moneyAddFunds',
  [TransactionType.moneyAccountWithdraw]: 'moneyWithdrawFunds',
  [TransactionType.kusdConversion]: 'convert',
  [TransactionType.kusdClaim]: 'claimKusdBonus',
  [TransactionType.auxiliaryFunds]: 'receive',
};

/** The direction of transfers between the account and its own balances elsewhere. */
const FUNDS_DIRECTION: Partial<Record<ActivityKind, ActivityDirection>> = {
  predictionsAddFunds: 'out',
  perpsAddFunds: 'out',
  moneyAddFunds: 'out',
  predictionsWithdrawFunds: 'in',
  perpsWithdrawFunds: 'in',
  moneyWithdrawFunds: 'in',
  convert: 'in',
  receive: 'in',
};

const isFundsKind = (kind: ActivityKind | undefined) => kind !== undefined && kind in FUNDS_DIRECTION;

/** Converts a transaction of the wallet into an item. */
export function mapLocalTransaction(localGroup: LocalTransactionGroup): ActivityItem {
  const group = prepareLocalTransactionGroup(localGroup);
  const { initialTransaction, primaryTransaction } = group;
  const { from, to } = initialTransaction.txParams;
  const type = getKind(initialTransaction);
  const tokens = getTokens(type, group);
  const isPaidByPool = (type === 'unstake' || type === 'stakingClaim') && tokens.token?.direction !== 'out';
  const item: ActivityItem = withoutAbsent({
    type,
    chainId: toEvmCaipChainId(initialTransaction.chainId),
    status: getLocalTransactionStatus(group),
    timestamp: initialTransaction.time,
    hash: primaryTransaction.hash,
    raw: { type: 'localTransaction', data: group },
    data: withoutAbsent({
      from,
      // The transaction calls the token, which brings the money to the account itself.
      to: type === 'receive' ? from : to,
      ...(isPaidByPool && { from: to, to: from }),
      ...tokens,
      fees: group.fees,
    }),
  });
  return enrichLocalActivity(item, group);
}

export function prepareLocalTransactionGroup(group: LocalTransactionGroup): LocalTransactionGroup {
  if (group.fees) return group;
  const coin = describeNativeAsset(toEvmCaipChainId(group.initialTransaction.chainId), group.nativeAssetSymbol);
  const fees = getLocalActivityFees(group, coin);
  return fees ? { ...group, fees } : group;
}

/** The recipient of a withdrawal from the money account. */
export function getWithdrawalRecipient(transaction: TransactionMeta): string | undefined {
  return getKind(transaction) === 'moneyWithdrawFunds' ? findFunds(transaction)?.to : undefined;
}

/** The address of the token that a record is most likely about. */
export function getCalledTokenAddress(transaction: TransactionMeta): string | undefined {
  const { data, to } = transaction.txParams;
  if (!data || data === '0x') return undefined;
  return (
    readTransferInformation(transaction)?.contractAddress ??
    readSpendingCap(transaction.txParams)?.tokenAddress ??
    readLentToken(transaction)?.address ??
    readBonus(transaction)?.address ??
    findStakingTokenTransfer(transaction)?.address ??
    (isFundsKind(getKind(transaction)) ? findFunds(transaction)?.address : undefined) ??
    to
  );
}

const getKindOfType = (type: TransactionType | undefined): ActivityKind | undefined =>
  isPayment(type) ? 'send' : type && KIND_BY_TYPE[type];

function getKind(transaction: TransactionMeta): ActivityKind {
  const { type, chainId, nembraPay, nestedTransactions = [], txParams } = transaction;
  const { data = '0x', to } = txParams;
  const known = getKindOfType(type) ?? readTransferInformation(transaction)?.step;
  if (known) return known;
  // In a batch, the call that moves money decides on the kind.
  const ofFunds = nestedTransactions.map((call) => getKindOfType(call.type)).find(isFundsKind);
  if (ofFunds) return ofFunds;
  // A token transfer that Nembra Pay funds can have the type of a feature, but is still a payment.
  if (nembraPay && parseStandardTokenTransactionData(data)?.name === 'transfer') return 'send';
  if (data === '0x' && type !== TransactionType.revokeDelegation) return 'send';
  const methodId = data.slice(0, 10).toLowerCase();
  if (isWrappedNativeToken(toEvmCaipChainId(chainId), to)) {
    if (wrapMethodIds.includes(methodId)) return 'wrap';
    if (unwrapMethodIds.includes(methodId)) return 'unwrap';
  }
  if (supplyMethodIds.includes(methodId)) return 'lendingDeposit';
  if (withdrawMethodIds.includes(methodId)) return 'lendingWithdrawal';
  return readSpendingCap(txParams)?.kind ?? 'contractInteraction';
}

function getTokens(kind: ActivityKind, group: LocalTransactionGroup): ActivityData {
  const { to: called, value = '0x0', data = '' } = group.initialTransaction.txParams;
  const coinsSent = readWholeNumber(value) ? getNativeTokenAmount(group, 'out', value) : undefined;
  const direction = FUNDS_DIRECTION[kind];
  if (direction) return { token: readFunds(group, direction) ?? coinsSent };
  switch (kind) {
    case 'send':
      return { token: getNativeTokenAmount(group, 'out', value) };
    case 'wrap':
      return {
        sourceToken: coinsSent,
        destinationToken: getContractToken(group, { address: called, direction: 'in', amount: value }),
      };
    case 'unwrap': {
      const amount = readWholeNumber(`0x${data.slice(10, 74)}`)?.toString();
      return {
        sourceToken: getContractToken(group, { address: called, direction: 'out', amount }),
        destinationToken: getNativeTokenAmount(group, 'in', amount),
      };
    }
    case 'unstake': {
      const { contractAddress: address, amount } = readTransferInformation(group.initialTransaction) ?? {};
      const returned = getContractToken(group, { address, direction: 'in' });
      // The coins wait in the pool's queue. The call contains only shares, so use the amount that the wallet has
      // recorded.
      const awaited = amount ? getNativeTokenAmount(group, 'in', amount) : undefined;
      return { token: returned ?? (awaited ? { ...awaited, isAwaited: true } : coinsSent) };
    }
    case 'stakingClaim': {
      const claimed = readClaimedAmount(group.primaryTransaction);
      return { token: claimed ? getNativeTokenAmount(group, 'in', claimed) : undefined };
    }
    case 'claimKusdBonus': {
      const bonus = readBonus(group.primaryTransaction);
      return { token: bonus && getContractToken(group, { ...bonus, direction: 'in' }) };
    }
    case 'lendingWithdrawal': {
      const lent = readLentToken(group.primaryTransaction);
      return { destinationToken: lent && getContractToken(group, { ...lent, direction: 'in' }) };
    }
    case 'lendingDeposit': {
      const transfer = readLentToken(group.primaryTransaction) ?? findStakingTokenTransfer(group.primaryTransaction);
      return { sourceToken: transfer ? getContractToken(group, { ...transfer, direction: 'out' }) : coinsSent };
    }
    default:
      return { token: coinsSent };
  }
}

function readFunds(group: LocalTransactionGroup, direction: ActivityDirection): ActivityTokenAmount | undefined {
  const { initialTransaction } = group;
  // The call of an older trading wallet doesn't contain the amount, so use the recorded one.
  const funds = findFunds(initialTransaction) ?? {
    address: readTransferInformation(initialTransaction)?.contractAddress,
  };
  return getContractToken(group, { ...funds, direction });
}

/** Finds the payment among the calls. The others only prepare it. */
function findFunds({ nestedTransactions = [], txParams }: TransactionMeta) {
  for (const { data, to: address, type } of [{ ...txParams, type: undefined }, ...nestedTransactions]) {
    const [, token, units] = (type === TransactionType.moneyAccountDeposit && VAULT_DEPOSIT.exec(data ?? '')) || [];
    if (token) return { address: `0x${token.toLowerCase()}`, amount: String(BigInt(`0x${units}`)) };
    const call = parseStandardTokenTransactionData(data);
    const amount = call?.name === 'transfer' ? stringifyParsedTokenAmount(call.args._value) : undefined;
    if (amount) return { address, amount, to: String(call?.args._to) };
  }
  return undefined;
}

/** `deposit(token, amount, least shares)`. */
const VAULT_DEPOSIT = /^0x0efe6a8b0{24}([\da-f]{40})([\da-f]{64})/i;

/** Reads the amount of a claimed bonus from the receipt. It can consist of several payments. */
function readBonus({ type, txParams, txReceipt }: TransactionMeta): { address: string; amount: string } | undefined {
  if (type !== TransactionType.kusdClaim) return undefined;
  const payouts = findReceivedTokens(txReceipt?.logs, txParams.from);
  const address = payouts[0]?.address;
  const ofToken = payouts.filter((payout) => isSameHex(payout.address, address));
  return address ? { address, amount: String(ofToken.reduce((sum, { amount }) => sum + amount, 0n)) } : undefined;
}

/** Reads the amount that a staking pool paid out, in wei. */
function readClaimedAmount({ txParams, txReceipt }: TransactionMeta): string | undefined {
  const paid = txReceipt?.logs
    ?.filter(({ address, topics }) => isSameHex(address, txParams.to) && topics[0] === stakingClaimLogTopicHash)
    .map(({ data }) => readWholeNumber(`0x${data.slice(66, 130)}`) ?? 0n);
  return paid?.length ? `${paid.reduce((sum, amount) => sum + BigInt(amount.toString()), 0n)}` : undefined;
}
