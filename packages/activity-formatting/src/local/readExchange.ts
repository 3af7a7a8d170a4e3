import { isSameHex, toAssetId } from '@nembra/primitives';
import type {
  ActivityDirection,
  ActivityItem,
  ActivityTokenAmount,
  LocalTransactionGroup,
  TokenMetadata,
} from '../types';
import { findReceivedTokens, findSentTokens } from './findReceivedTokens';

/**
 * Recognises a swap: a contract call that sent one token and received another. Returns the same item for any other
 * call, and if a token's name is unknown.
 */
export function readExchange(
  item: ActivityItem,
  { initialTransaction, primaryTransaction }: LocalTransactionGroup,
  getTokenMetadata: (address: string) => TokenMetadata | undefined,
): ActivityItem {
  if (item.type !== 'contractInteraction' || item.status !== 'success') return item;
  const { from } = initialTransaction.txParams;
  const logs = primaryTransaction.txReceipt?.logs;
  const toAmount = (
    direction: ActivityDirection,
    moved: { address: string; amount: bigint } | undefined,
  ): ActivityTokenAmount | undefined => {
    const { decimals, symbol } = (moved && getTokenMetadata(moved.address)) ?? {};
    if (!moved || !symbol) return undefined;
    const assetId = toAssetId(moved.address, item.chainId);
    return { direction, amount: String(moved.amount), decimals, symbol, assetId };
  };
  const [sent] = findSentTokens(logs, from);
  const received = findReceivedTokens(logs, from).find(({ address }) => !isSameHex(address, sent?.address));
  const sourceToken = toAmount('out', sent) ?? (sent ? undefined : item.data.token);
  const destinationToken = toAmount('in', received);
  if (!sourceToken || !destinationToken) return item;
  const { from: sender, fees } = item.data;
  return { ...item, type: 'swap', data: { from: sender, sourceToken, destinationToken, ...(fees && { fees }) } };
}
