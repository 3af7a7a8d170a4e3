/*
 * Turns indexed transactions into wallet notifications in two steps. `listActivities` picks the
 * transfers that touch an address and words them for display; `describeActivity` later expands one
 * of them into the raw notification with network, fee and price data. Both rely on the local list
 * of networks for names and coin symbols.
 */
import type { ValueTransfer } from '@nembra/api-platform-client';
import type { RawWalletActivityNotification, WalletActivityKind } from '@nembra/notification-services-controller';
import { fromTokenMinimalUnitString } from '@nembra/primitives';
import type { IndexedTransaction } from '../../chain/ChainIndex';
import { networks } from '../../chain/networks';

export type Activity = {
  transaction: IndexedTransaction;
  transfer: ValueTransfer;
  kind: WalletActivityKind;
  /**
   * Index of the transfer within its transaction; it becomes part of the notification's id.
   */
  position: number;
  title: string;
  message: string;
};

/**
 * Transfer types without an entry here produce no activity.
 */
const STANDARDS: Record<string, 'eth' | 'erc20' | 'erc721' | 'erc1155'> = {
  normal: 'eth',
  internal: 'eth',
  erc20: 'erc20',
  erc721: 'erc721',
  erc1155: 'erc1155',
};

/** Lists every transfer of coins, tokens and NFTs from or to the address. */
export function listActivities(transactions: readonly IndexedTransaction[], address: string): Activity[] {
  return transactions.flatMap((transaction) =>
    transaction.valueTransfers.flatMap((transfer, position) => {
      const standard = STANDARDS[transfer.transferType];
      // The sender's side is tested first, so a transfer to oneself is listed once, as sent. The
      // address must be written in the same case as in the index.
      const isSent = transfer.from === address;
      if (!standard || (!isSent && transfer.to !== address)) return [];
      const what = describeTransfer(transfer, transaction);
      return {
        transaction,
        transfer,
        position,
        kind: `${standard}_${isSent ? 'sent' : 'received'}` as const,
        title: isSent ? 'Sent' : 'Received',
        message: isSent ? `You sent ${what}` : `You received ${what}`,
      };
    }),
  );
}

const networkOf = (chainId: number) => networks.find((network) => network.chainId === chainId);
/**
 * Takes the number out of an id such as `eip155:137`, which gives 137.
 */
const chainNumberOf = ({ chainId }: IndexedTransaction) => Number(chainId.split(':')[1]);

function describeTransfer(
  { amount, decimal, symbol, tokenId }: ValueTransfer,
  transaction: IndexedTransaction,
): string {
  // Compares with undefined, so token id "0" still counts as an NFT.
  if (tokenId !== undefined) return `${symbol ?? 'an NFT'} #${tokenId}`;
  const coin = networkOf(chainNumberOf(transaction))?.symbol ?? 'ETH';
  // An amount of "1500000" with 6 decimals reads as 1.5; without decimals the smallest units are
  // shown as they are.
  return `${fromTokenMinimalUnitString(amount ?? '0', decimal ?? 0)} ${symbol ?? coin}`;
}

/** Converts a transfer into a notification, with the data of its chain. */
export function describeActivity({
  activity: { transaction, transfer, kind, position },
  chainId,
  address,
  dollarsOf,
}: {
  activity: Activity;
  chainId: number;
  address: string;
  /**
   * Gives the price for an asset id such as `eip155:1/slip44:60`, or undefined when there is none.
   */
  dollarsOf(assetId: string): number | undefined;
}): RawWalletActivityNotification {
  const network = networkOf(chainId);
  const chain = `eip155:${chainId}`;
  // 60 is Ether's registered coin type, used for networks that aren't listed. An unknown price
  // becomes "0", so the dollar value of a coin transfer is then "0.00".
  const coinPrice = String(dollarsOf(`${chain}/slip44:${network?.coinType ?? 60}`) ?? 0);
  const { from, to, amount = '0', contractAddress = '', name, symbol, decimal = 0, tokenId } = transfer;
  const collection = { name: name ?? 'Unnamed', symbol, address: contractAddress };
  const coins = fromTokenMinimalUnitString(amount, 18);
  // All three shapes are built for each transfer, though only one is used; the others may hold
  // fillers, such as a token id of "undefined" for a coin.
  const facts = {
    eth: { amount: { eth: coins, usd: (Number(coins) * Number(coinPrice)).toFixed(2) } },
    erc20: {
      token: {
        name: name ?? symbol ?? 'Token',
        symbol: symbol ?? 'Token',
        address: contractAddress,
        amount,
        decimals: String(decimal),
        usd: dollarsOf(`${chain}/erc20:${contractAddress}`)?.toString(),
      },
    },
    nft: { nft: { name: `${collection.name} #${tokenId}`, token_id: String(tokenId), collection } },
  };
  // The part before the underscore picks the shape: `erc721_sent` gives `erc721`, which like
  // `erc1155` falls through to the NFT data.
  const standard = kind.split('_')[0];
  // The id is the same each time a transfer is described. Position tells apart transfers of one
  // transaction, and kind tells the sender's notice from the receiver's. The timestamp is in
  // milliseconds, hence the division for the block's seconds.
  return {
    type: kind,
    notification_type: 'wallet_activity',
    notification_subtype: kind,
    id: `${chainId} ${transaction.hash} ${position} ${kind}`,
    unread: true,
    created_at: new Date(transaction.timestamp).toISOString(),
    payload: {
      chain_id: chainId,
      block_number: transaction.blockNumber,
      block_timestamp: String(transaction.timestamp / 1000),
      tx_hash: transaction.hash,
      address,
      network: {
        name: network?.title ?? `Chain ${chainId}`,
        native_symbol: network?.symbol ?? 'ETH',
        block_explorer: { url: 'https://explorer.vornel.example', name: 'Explorer' },
      },
      data: {
        kind,
        network_fee: { gas_price: transaction.effectiveGasPrice, native_token_price_in_usd: coinPrice },
        from,
        to,
        ...(standard === 'eth' ? facts.eth : standard === 'erc20' ? facts.erc20 : facts.nft),
      },
    },
  } as RawWalletActivityNotification;
}
