import type { ValueTransfer } from '@nembra/api-platform-client';
import { areAddressesEqual, type CaipChainId, toAssetId } from '@nembra/primitives';
import { describeNativeAsset, getKnownTokenMetadata } from '../knownTokens';
import type { ActivityDirection, ActivityTokenAmount } from '../types';
import { readWholeNumber, withoutAbsent } from '../values';

export type ParsedTransfers = Partial<
  Record<`${'sent' | 'received'}${'' | 'Native' | 'Nft'}Transfer`, ValueTransfer | undefined>
>;

export const isNative = ({ transferType }: ValueTransfer) =>
  ['normal', 'internal'].includes(transferType.toLowerCase());
const isNft = ({ transferType }: ValueTransfer) => ['erc721', 'erc1155'].includes(transferType.toLowerCase());
const isFungible = (transfer: ValueTransfer | undefined): transfer is ValueTransfer => !!transfer && !isNft(transfer);

/** Finds the first sent and received transfer of each kind. */
export function parseValueTransfers(transfers: readonly ValueTransfer[] | undefined, subject: string): ParsedTransfers {
  const sent = transfers?.filter(({ from }) => areAddressesEqual(from, subject)) ?? [];
  const received = transfers?.filter(({ to }) => areAddressesEqual(to, subject)) ?? [];
  // Add up all sent transfers of the token: some tokens send part of a payment to another address.
  const sentTransfer = sent[0] && addUp(sent[0], sent);
  return {
    sentTransfer,
    // Prefer another asset than the sold one, because a swap can first return a remainder of that.
    receivedTransfer: received.find((transfer) => !isSameAsset(transfer, sentTransfer)) ?? received[0],
    sentNativeTransfer: sent.find(isNative),
    receivedNativeTransfer: received.find(isNative),
    sentNftTransfer: sent.find(isNft),
    receivedNftTransfer: received.find(isNft),
  };
}

/**
 * Adds up a swap. Several tokens can be sold in one transaction, and its fee can be taken from what was bought. An NFT
 * has no amount to add.
 */
export function addUpSwap(transfers: readonly ValueTransfer[], subject: string, received: ValueTransfer) {
  const sent = addUpSent(transfers, subject);
  const bought = transfers.filter(({ to }) => areAddressesEqual(to, subject));
  const rest = toUnits(addUp(received, bought)) - toUnits(sent.find((transfer) => isSameAsset(transfer, received)));
  return {
    sold: sent.filter((transfer) => !isSameAsset(transfer, received)),
    bought: rest > 0n ? { ...received, amount: String(rest) } : received,
  };
}

/** What an account has sent, one transfer for each token. */
export function addUpSent(transfers: readonly ValueTransfer[], subject: string): ValueTransfer[] {
  // A call without coins can be reported as a transfer of none.
  const sent = transfers.filter(
    (transfer) => areAddressesEqual(transfer.from, subject) && !isNft(transfer) && toUnits(transfer) > 0n,
  );
  const isFirst = (transfer: ValueTransfer, index: number) =>
    sent.findIndex((other) => isSameAsset(other, transfer)) === index;
  return sent.filter(isFirst).map((transfer) => addUp(transfer, sent));
}

const toUnits = (transfer?: ValueTransfer): bigint => BigInt(readWholeNumber(transfer?.amount)?.toString() ?? 0);

function addUp(first: ValueTransfer, transfers: readonly ValueTransfer[]): ValueTransfer {
  const others = transfers.filter((transfer) => transfer !== first && isSameAsset(transfer, first));
  if (isNft(first) || others.length === 0) return first;
  return { ...first, amount: String([first, ...others].reduce((sum, transfer) => sum + toUnits(transfer), 0n)) };
}

export function isSameAsset(left: ValueTransfer, right: ValueTransfer | undefined): boolean {
  if (!right) return false;
  return isNative(left) ? isNative(right) : areAddressesEqual(left.contractAddress, right.contractAddress);
}

export function getNftPaymentTransfer({
  side,
  sentTransfer,
  receivedTransfer,
  sentNativeTransfer,
  nftCounterparty,
  transactionFrom,
  subjectAddress,
}: ParsedTransfers & {
  side: 'buy' | 'sell';
  nftCounterparty: string;
  transactionFrom: string;
  subjectAddress: string;
}): ValueTransfer | undefined {
  if (side === 'buy') {
    return [sentNativeTransfer, sentTransfer]
      .filter(isFungible)
      .find((transfer) => isNative(transfer) || areAddressesEqual(transfer.to, nftCounterparty));
  }
  if (!isFungible(receivedTransfer)) return undefined;
  const payers = areAddressesEqual(transactionFrom, subjectAddress)
    ? [nftCounterparty]
    : [nftCounterparty, transactionFrom];
  return payers.some((payer) => areAddressesEqual(payer, receivedTransfer.from)) ? receivedTransfer : undefined;
}

export function getTokenAmountFromTransfer(
  transfer: ValueTransfer | undefined,
  direction: ActivityDirection,
  chainId: CaipChainId,
): ActivityTokenAmount | undefined {
  if (!transfer) return undefined;
  const { amount, contractAddress, decimal, name, symbol } = transfer;
  if (isNft(transfer)) return withoutAbsent({ direction, symbol: name || symbol });
  const known = isNative(transfer) ? describeNativeAsset(chainId) : getKnownTokenMetadata(chainId, contractAddress);
  const token = withoutAbsent({
    direction,
    amount,
    decimals: decimal ?? known?.decimals,
    symbol: symbol ?? known?.symbol,
    assetId: known?.assetId ?? (contractAddress && toAssetId(contractAddress, chainId)),
  });
  return token.symbol || token.amount ? token : undefined;
}
