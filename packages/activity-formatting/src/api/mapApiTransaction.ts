import type { AccountTransaction, ValueTransfer } from '@nembra/api-platform-client';
import {
  areAddressesEqual,
  type CaipChainId,
  formatChainIdToHex,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  toAssetId,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { type ApproveMethod, readApproval } from '@nembra/transaction-controller';
import { getKindOfApproval } from '../approvals';
import {
  redeemMethodId,
  stakeMethodId,
  supplyMethodIds,
  unstakeMethodId,
  unwrapMethodIds,
  withdrawMethodIds,
  wrapMethodIds,
} from '../constants';
import { getApiTransactionFees } from '../fees';
import { describeNativeAsset, getTokenMetadataFromKnownToken, isWrappedNativeToken } from '../knownTokens';
import type { ActivityData, ActivityItem, ActivityKind, TokenMetadata } from '../types';
import { readWholeNumber, withoutAbsent } from '../values';
import {
  addUpSent,
  addUpSwap,
  getNftPaymentTransfer,
  getTokenAmountFromTransfer,
  isSameAsset,
  parseValueTransfers,
} from './valueTransfers';

type Meaning = ActivityData & { type: ActivityKind };
type Reading = {
  transaction: AccountTransaction;
  subjectAddress: string;
  /** Whether the network fee is paid for the account. */
  isSponsored?: boolean;
  /** The called contract, if it is a known token. */
  calledToken?: TokenMetadata;
};

// The service reports the method without its arguments. For other methods, the token or the direction would be a guess.
const TOLD_BY_METHOD: readonly ApproveMethod[] = ['approve', 'increaseAllowance'];

/** Converts a transaction of the accounts service into an item, as one account sees it. */
export function mapApiTransaction(reading: Reading): ActivityItem {
  const { transaction, subjectAddress } = reading;
  const { chainId, hash, isError, timestamp } = transaction;
  const relayFee = findRelayFee(reading);
  const valueTransfers = transaction.valueTransfers.filter((transfer) => transfer !== relayFee);
  const rest = { ...reading, transaction: { ...transaction, valueTransfers } };
  const { type, ...data } = readNftTrade(rest) ?? readStake(rest) ?? readTransfers(rest) ?? readCall(rest);
  const hasPaidFee = areAddressesEqual(transaction.from, subjectAddress);
  const tokenFee = getTokenAmountFromTransfer(relayFee, 'out', chainId);
  const fees = hasPaidFee
    ? getApiTransactionFees(transaction, describeNativeAsset(chainId))
    : tokenFee && [{ type: 'gasToken', ...tokenFee }];
  return {
    type,
    chainId,
    status: isError ? 'failed' : isCancellation(transaction) ? 'cancelled' : 'success',
    timestamp,
    hash,
    raw: { type: 'apiEvmTransaction', data: transaction },
    data: withoutAbsent({ ...data, fees }),
  };
}

/** The payment to a relay. It is the last one that the account has signed, and goes to an address of the relay. */
function findRelayFee({ transaction, subjectAddress, isSponsored }: Reading): ValueTransfer | undefined {
  const { from, methodId, valueTransfers } = transaction;
  if (isSponsored || methodId !== redeemMethodId || areAddressesEqual(from, subjectAddress)) return undefined;
  const [first, ...others] = valueTransfers.filter((transfer) => areAddressesEqual(transfer.from, subjectAddress));
  const last = others.at(-1);
  return areAddressesEqual(last?.to, first?.to) ? undefined : last;
}

/** The least gas for switching an account to a smart account or back. */
const GAS_OF_SWITCH = 36_800;

/**
 * Wallets cancel a pending payment by replacing it with an empty one to oneself. A switch to a smart account looks the
 * same, but takes more gas.
 */
const isCancellation = ({ from, gasUsed, methodId, to, value, valueTransfers }: AccountTransaction) =>
  !methodId &&
  Number(gasUsed) < GAS_OF_SWITCH &&
  areAddressesEqual(from, to) &&
  readWholeNumber(value) === 0n &&
  valueTransfers.every(({ amount }) => amount === '0');

/**
 * Whether a stranger's transaction moved nothing for an account. Attackers send zero amounts in its name to lookalike
 * addresses, and hope that the user copies one from the list.
 */
export function isEmptyForeignTransaction({ transaction, subjectAddress }: Reading): boolean {
  if (areAddressesEqual(transaction.from, subjectAddress)) return false;
  const concernsSubject = (address: string) => areAddressesEqual(address, subjectAddress);
  return (
    transaction.isError ||
    !transaction.valueTransfers.some(({ from, to, amount }) => [from, to].some(concernsSubject) && amount !== '0')
  );
}

function readNftTrade({ transaction, subjectAddress }: Reading): Meaning | undefined {
  const { chainId, valueTransfers } = transaction;
  const transfers = parseValueTransfers(valueTransfers, subjectAddress);
  const nft = transfers.receivedNftTransfer ?? transfers.sentNftTransfer;
  if (!nft) return undefined;
  const isIncoming = nft === transfers.receivedNftTransfer;
  const { from, to } = nft;
  const payment = getNftPaymentTransfer({
    ...transfers,
    side: isIncoming ? 'buy' : 'sell',
    nftCounterparty: isIncoming ? from : to,
    transactionFrom: transaction.from,
    subjectAddress,
  });
  const token = getTokenAmountFromTransfer(nft, isIncoming ? 'in' : 'out', chainId);
  const paymentToken = getTokenAmountFromTransfer(payment, isIncoming ? 'out' : 'in', chainId);
  if (from === ZERO_ADDRESS) return { type: 'nftMint', from, to, token, paymentToken };
  if (!paymentToken) return { type: isIncoming ? 'receive' : 'send', from, to, token };
  return { type: isIncoming ? 'nftBuy' : 'nftSell', from, to, token, paymentToken };
}

/** Reads the purpose of the account's own call to a staking pool. */
function readStake({ transaction, subjectAddress }: Reading): Meaning | undefined {
  const { chainId, from, methodId, to, valueTransfers } = transaction;
  const pool = STAKING_CONTRACT_ADDRESS_BY_CHAINID[formatChainIdToHex(chainId)];
  if (!pool || !areAddressesEqual(to, pool) || !areAddressesEqual(from, subjectAddress)) return undefined;
  if (methodId === unstakeMethodId) return { type: 'unstake', from: to, to: from };
  const { sentTransfer, receivedTransfer } = parseValueTransfers(valueTransfers, subjectAddress);
  if (methodId === stakeMethodId) {
    return { type: 'stake', from, to, token: getTokenAmountFromTransfer(sentTransfer, 'out', chainId) };
  }
  const token = getTokenAmountFromTransfer(receivedTransfer, 'in', chainId);
  return token && { type: 'stakingClaim', from: to, to: from, token };
}

function readTransfers({ transaction, subjectAddress }: Reading): Meaning | undefined {
  const { chainId, valueTransfers } = transaction;
  const { sentTransfer, receivedTransfer } = parseValueTransfers(valueTransfers, subjectAddress);
  const sourceToken = getTokenAmountFromTransfer(sentTransfer, 'out', chainId);
  const destinationToken = getTokenAmountFromTransfer(receivedTransfer, 'in', chainId);
  const ownKind = areAddressesEqual(transaction.from, subjectAddress) ? getKindOfMethod(transaction) : undefined;

  if (ownKind === 'wrap' && sourceToken && !destinationToken) {
    // Wrapping a coin logs no transfer of the new token, so add it here.
    const wrapped = getTokenMetadataFromKnownToken(transaction.to, 'in', chainId);
    return { type: ownKind, sourceToken, destinationToken: wrapped && { ...wrapped, amount: sourceToken.amount } };
  }
  // Leave out the pool's receipt token.
  if (ownKind === 'lendingDeposit' && sourceToken) return { type: ownKind, sourceToken };
  if (ownKind === 'lendingWithdrawal' && destinationToken) return { type: ownKind, destinationToken };
  if (ownKind && (sourceToken || destinationToken)) return { type: ownKind, sourceToken, destinationToken };
  if (sentTransfer && receivedTransfer && !isSameAsset(sentTransfer, receivedTransfer)) {
    const { sold, bought } = addUpSwap(valueTransfers, subjectAddress, receivedTransfer);
    const soldTokens = sold.flatMap((transfer) => getTokenAmountFromTransfer(transfer, 'out', chainId) ?? []);
    return {
      type: 'swap',
      ...(soldTokens.length > 1 ? { soldTokens } : { sourceToken: soldTokens[0] ?? sourceToken }),
      destinationToken: getTokenAmountFromTransfer(bought, 'in', chainId),
    };
  }
  if (sentTransfer) {
    const type = paysCalledContract(transaction, sentTransfer, subjectAddress) ? 'contractInteraction' : 'send';
    const sent = isPlainPayment(transaction, sentTransfer) ? [] : addUpSent(valueTransfers, subjectAddress);
    // A batch can send several tokens, also to several accounts.
    if (sent.length > 1) {
      const soldTokens = sent.flatMap((transfer) => getTokenAmountFromTransfer(transfer, 'out', chainId) ?? []);
      const isForOne = sent.every((one) => areAddressesEqual(findRecipient(transaction, one), sentTransfer.to));
      return { type, from: sentTransfer.from, to: isForOne ? sentTransfer.to : undefined, soldTokens };
    }
    return { type, from: sentTransfer.from, to: findRecipient(transaction, sentTransfer), token: sourceToken };
  }
  return (
    receivedTransfer && {
      type: 'receive',
      from: receivedTransfer.from,
      to: receivedTransfer.to,
      token: destinationToken,
    }
  );
}

/** Undefined if several accounts share the amount, as in a batch: it must not seem to have gone to the first one alone. */
function findRecipient(transaction: AccountTransaction, sent: ValueTransfer): string | undefined {
  const { valueTransfers } = transaction;
  // Some tokens send a part of a payment to another address.
  if (isPlainPayment(transaction, sent)) return sent.to;
  const parts = valueTransfers.filter((one) => areAddressesEqual(one.from, sent.from) && isSameAsset(one, sent));
  return parts.every((one) => areAddressesEqual(one.to, sent.to)) ? sent.to : undefined;
}

const isPlainPayment = ({ methodId, to }: AccountTransaction, sent: ValueTransfer) =>
  !methodId || areAddressesEqual(to, sent.contractAddress);

/**
 * Whether coins or tokens went to the contract that the account itself has called, and not to a payment's recipient. A
 * payment in a token calls the token.
 */
const paysCalledContract = ({ from, methodId, to }: AccountTransaction, sent: ValueTransfer, subjectAddress: string) =>
  methodId !== undefined &&
  areAddressesEqual(from, subjectAddress) &&
  areAddressesEqual(to, sent.to) &&
  !areAddressesEqual(to, sent.contractAddress);

function getKindOfMethod({ chainId, methodId, to }: AccountTransaction): ActivityKind | undefined {
  if (!methodId) return undefined;
  if (isWrappedNativeToken(chainId, to) && wrapMethodIds.includes(methodId)) return 'wrap';
  if (isWrappedNativeToken(chainId, to) && unwrapMethodIds.includes(methodId)) return 'unwrap';
  if (supplyMethodIds.includes(methodId)) return 'lendingDeposit';
  return withdrawMethodIds.includes(methodId) ? 'lendingWithdrawal' : undefined;
}

/** Reads a transaction without any transfer. */
function readCall({ transaction, calledToken }: Reading): Meaning {
  const { chainId, from, to, methodId, value } = transaction;
  if (!to) return { type: 'contractDeployment', from };
  const coins = { direction: 'out', ...describeNativeAsset(chainId), amount: value } as const;
  if (!methodId) return { type: 'send', from, to, token: coins };
  const approval = readApproval({ to, data: methodId, value });
  const isTold = approval?.isAlone && TOLD_BY_METHOD.includes(approval.approveMethod);
  const type = isTold && getKindOfApproval(approval.approveMethod);
  if (type) return { type, from, token: describeApprovedToken(to, chainId, calledToken) };
  const kind = getKindOfMethod(transaction) ?? 'contractInteraction';
  return { type: kind, from, to, token: readWholeNumber(value) ? coins : undefined };
}

function describeApprovedToken(address: string, chainId: CaipChainId, { symbol, decimals }: TokenMetadata = {}) {
  return (
    getTokenMetadataFromKnownToken(address, 'out', chainId) ??
    withoutAbsent({ direction: 'out' as const, symbol, decimals, assetId: toAssetId(address, chainId) })
  );
}
