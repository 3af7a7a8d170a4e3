import { type CaipChainId, isSameHex, toAssetId, toEvmCaipChainId } from '@nembra/primitives';
import {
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
import { describeNativeAsset, getKnownTokenMetadata, isKusd, isWrappedNativeToken } from '../knownTokens';
import type {
  ActivityData,
  ActivityDirection,
  ActivityItem,
  ActivityKind,
  ActivityTokenAmount,
  LocalTransactionGroup,
} from '../types';
import { readWholeNumber, withoutAbsent } from '../values';
import { enrichLocalActivity, findStakingTokenTransfer } from './enrichLocalActivity';
import { findReceivedTokens } from './findReceivedTokens';
import { readLentToken } from './readLentToken';
import { getLocalTransactionStatus } from './status';
import { getContractToken, getNativeTokenAmount, readTransferInformation } from './tokens';

const KIND_BY_TYPE: Partial<Record<TransactionType, ActivityKind>> = {
  [TransactionType.simpleSend]: 'send',
  [TransactionType.tokenMethodTransfer]: 'send',
  [TransactionType.tokenMethodTransferFrom]: 'send',
  [TransactionType.tokenMethodSafeTransferFrom]: 'send',
  [TransactionType.deployContract]: 'contractDeployment',
  [TransactionType.stakingDeposit]: 'stake',
  [TransactionType.stakingUnstake]: 'unstake',
  [TransactionType.stakingClaim]: 'stakingClaim',
  [TransactionType.lendingDeposit]: 'lendingDeposit',
  [TransactionType.kusdConversion]: 'convert',
  [TransactionType.kusdClaim]: 'claimKusdBonus',
  [TransactionType.lendingWithdraw]: 'lendingWithdrawal',
};

/** The item of a transaction that the wallet has sent. */
export function mapLocalTransaction(localGroup: LocalTransactionGroup): ActivityItem {
  const group = prepareLocalTransactionGroup(localGroup);
  const { initialTransaction, primaryTransaction } = group;
  const { from, to } = initialTransaction.txParams;
  const type = getKind(initialTransaction);
  const item: ActivityItem = withoutAbsent({
    type,
    chainId: toEvmCaipChainId(initialTransaction.chainId),
    status: getLocalTransactionStatus(group),
    timestamp: initialTransaction.time,
    hash: primaryTransaction.hash,
    raw: { type: 'localTransaction', data: group },
    data: withoutAbsent({ from, to, ...getTokens(type, group), fees: group.fees }),
  });
  return enrichLocalActivity(item, group);
}

export function prepareLocalTransactionGroup(group: LocalTransactionGroup): LocalTransactionGroup {
  if (group.fees) return group;
  const coin = describeNativeAsset(toEvmCaipChainId(group.initialTransaction.chainId), group.nativeAssetSymbol);
  const fees = getLocalActivityFees(group, coin);
  return fees ? { ...group, fees } : group;
}

/** The address of the token that a record is most likely about, for whoever knows tokens by their addresses. */
export function getCalledTokenAddress(transaction: TransactionMeta): string | undefined {
  const { data, to } = transaction.txParams;
  if (!data || data === '0x') return undefined;
  return (
    readTransferInformation(transaction)?.contractAddress ??
    readSpendingCap(transaction.txParams)?.tokenAddress ??
    readLentToken(transaction)?.address ??
    findStakingTokenTransfer(transaction)?.address ??
    to
  );
}

function getKind({ type, chainId, nembraPay, txParams }: TransactionMeta): ActivityKind {
  const { data = '0x', to } = txParams;
  const byType = type && KIND_BY_TYPE[type];
  if (byType) return byType;
  // A deposit that was paid for has a type of its area, and is a payment all the same.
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
  const { to: address, value = '0x0', data = '' } = group.initialTransaction.txParams;
  const coinsSent = readWholeNumber(value) ? getNativeTokenAmount(group, 'out', value) : undefined;
  switch (kind) {
    case 'send':
      return { token: getNativeTokenAmount(group, 'out', value) };
    case 'wrap':
      return {
        sourceToken: coinsSent,
        destinationToken: getContractToken(group, { address, direction: 'in', amount: value }),
      };
    case 'unwrap': {
      const amount = readWholeNumber(`0x${data.slice(10, 74)}`)?.toString();
      return {
        sourceToken: getContractToken(group, { address, direction: 'out', amount }),
        destinationToken: getNativeTokenAmount(group, 'in', amount),
      };
    }
    case 'stakingClaim': {
      const claimed = readClaimedAmount(group.primaryTransaction);
      return { token: claimed ? getNativeTokenAmount(group, 'in', claimed) : undefined };
    }
    case 'convert': {
      const { chainId, nembraPay } = group.initialTransaction;
      const amount = readWholeNumber(`0x${data.slice(74, 138)}`)?.toString();
      const paidWith = nembraPay?.tokenAddress;
      return {
        sourceToken: paidWith && describeToken(toEvmCaipChainId(nembraPay?.chainId ?? chainId), paidWith, 'out'),
        destinationToken: getContractToken(group, { address, direction: 'in', amount }),
      };
    }
    case 'claimKusdBonus':
      return { token: readKusdPayout(group.primaryTransaction) };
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

const describeToken = (chainId: CaipChainId, address: string, direction: ActivityDirection, amount?: string) =>
  withoutAbsent({
    direction,
    amount,
    assetId: toAssetId(address, chainId),
    ...getKnownTokenMetadata(chainId, address),
  });

function readKusdPayout({ chainId, txParams, txReceipt }: TransactionMeta): ActivityTokenAmount | undefined {
  const chain = toEvmCaipChainId(chainId);
  const payouts = findReceivedTokens(txReceipt?.logs, txParams.from).filter(({ address }) =>
    isKusd(getKnownTokenMetadata(chain, address)),
  );
  const [first] = payouts;
  if (!first) return undefined;
  const amount = payouts.reduce((sum, payout) => sum + payout.amount, 0n);
  return describeToken(chain, first.address, 'in', String(amount));
}

/** What the pool says that it has paid, in wei. */
function readClaimedAmount({ txParams, txReceipt }: TransactionMeta): string | undefined {
  const paid = txReceipt?.logs
    ?.filter(({ address, topics }) => isSameHex(address, txParams.to) && topics[0] === stakingClaimLogTopicHash)
    .map(({ data }) => readWholeNumber(`0x${data.slice(66, 130)}`) ?? 0n);
  return paid?.length ? `${paid.reduce((sum, amount) => sum + BigInt(amount.toString()), 0n)}` : undefined;
}
