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
 * A call of a contract that has taken one token and given another is a swap, as the accounts service calls it once it has
 * heard of it. Gives the very same item for any other call, and where a token is not known by name.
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
