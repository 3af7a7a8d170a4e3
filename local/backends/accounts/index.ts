/*
 * Answers the accounts API from data read off the local chains, with a scenario each for normal,
 * empty and malformed replies. A balance or transaction request has its account ids split into
 * supported accounts and unprocessed networks; each account is then read through the chain index
 * and the results are merged into one body. DeFi positions come from `listPositions` instead and
 * pass through a countdown that `processPositions` sets. That countdown is the only state changed
 * here, and it lives as long as one `createAccounts` call.
 */
import { type AccountBalances, API_PATHS } from '@nembra/api-platform-client';
import * as v from 'valibot';
import { type Address, formatEther, formatUnits } from 'viem';
import { type IndexedTransaction, readChainIndex } from '../../chain/ChainIndex';
import { mainNetworks, networks } from '../../chain/networks';
import { type Answer, type Backend, command, type Surroundings } from '../backend';
import { createCardholders } from '../card/createCardholders';
import { readList, route } from '../route';
import { listPositions } from './positions';

/**
 * `accountId` keeps the caller's spelling so answers can echo it, while `address` is lowercase for
 * comparisons. `readActiveChains` has no account id and puts the bare address there, which works
 * because `readTransactions` ignores that field.
 */
type Account = { accountId: string; chainId: number; address: Address };

const PAGE_SIZE = 50;
/** `v1Metadata` says which accounts have a card. */
const PATHS = { ...API_PATHS.accounts, v1Metadata: '/v1/metadata' };

/** Indexes balances and transfers on the local chains, also on a chain whose node doesn't answer the wallet. */
export function createAccounts(world: Surroundings) {
  // Announces `mainNetworks` only, whereas `readAccounts` accepts any chain in `networks`.
  const v2SupportedNetworks = () => ({ body: { fullSupport: mainNetworks.map(({ chainId }) => chainId) } });
  const cardholders = world.use(createCardholders);
  const noPayments = { data: [], pageInfo: { hasNextPage: false } };
  // Shared by both DeFi routes, so a request to either one uses up a round.
  let processingRounds = 0;
  /** While positions are being processed, only the first one is answered. */
  const answerPositions = (
    positions: ReturnType<typeof listPositions>,
    isProcessing = processingRounds > 0,
  ): Answer => {
    // Returns before the countdown, so a rejected currency doesn't use up a round.
    if (!positions) return { status: 400, body: { error: 'Unknown currency' } };
    // With 2 rounds set, two answers carry `isProcessing: true` and the third has the full list.
    if (isProcessing) processingRounds--;
    return { body: { positions: isProcessing ? positions.slice(0, 1) : positions, isProcessing } };
  };
  const normal = route(PATHS, {
    v2SupportedNetworks,
    v1Metadata: ({ query }) => ({
      body: { is: readList(query.accountIds).filter((id) => cardholders.has(id.split(':')[2] ?? '')) },
    }),
    async v2ActiveNetworks({ query }) {
      // Lowercased because `readTransactions` compares addresses with strict equality.
      const addresses = readList(query.addresses).map((address) => address.toLowerCase() as Address);
      const accounts = await Promise.all(
        addresses.map(async (address) => ({ address, activeChains: await readActiveChains(world, address) })),
      );
      return { body: { accounts } };
    },
    async v5Balances({ query }) {
      const { accounts, unprocessedNetworks } = readAccounts(query.accountIds);
      const balances = await Promise.all(accounts.map((account) => readBalances(world, account)));
      return { body: { balances: balances.flat(), unprocessedNetworks } };
    },
    async v6Balances({ query }) {
      const { accounts, unprocessedNetworks } = readAccounts(query.accountIds);
      const held = await Promise.all(
        accounts.map(async (account) => ({
          accountId: account.accountId,
          balances: (await readBalances(world, account)).map((balance) => ({ ...balance, category: 'token' })),
        })),
      );
      return { body: { accounts: held, unprocessedNetworks } };
    },
    async v4Transactions({ query: { accountIds, cursor, limit } }) {
      const { accounts, unprocessedNetworks } = readAccounts(accountIds);
      const found = await Promise.all(accounts.map((account) => readTransactions(world, account)));
      // The set compares by identity: a transfer between two requested accounts is listed once if
      // both reads return the same object.
      const older = [...new Set(found.flat())]
        .filter((transaction) => !cursor || toCursor(transaction) < cursor)
        .sort((one, other) => (toCursor(one) < toCursor(other) ? 1 : -1));
      // A missing, zero or non-numeric limit falls back to `PAGE_SIZE`. For example, 120
      // transactions without a limit come as pages of 50, 50 and 20, and the last has no
      // `endCursor`.
      const data = older.slice(0, Number(limit) || PAGE_SIZE);
      const hasNextPage = older.length > data.length;
      const pageInfo = { hasNextPage, endCursor: hasNextPage ? toCursor(data.at(-1)!) : undefined };
      return { body: { data, pageInfo, unprocessedNetworks } };
    },
    // `networks` is the query parameter here and hides the imported list.
    deFiPositions({ query: { accountIds, networks, vsCurrency = 'usd' } }) {
      const lists = readList(accountIds).map((accountId) =>
        listPositions(world, { accountId, networks: readList(networks), vsCurrency }),
      );
      // One undefined list rejects the whole request. The lists are flattened first, so during
      // processing the answer holds one position in total, not one per account.
      return answerPositions(lists.includes(undefined) ? undefined : lists.flatMap((list) => list ?? []));
    },
    deFiPositionsOfAccount: ({ values: [accountId = ''] }) =>
      answerPositions(listPositions(world, { accountId, vsCurrency: 'usd' })),
  });
  return {
    scenarios: {
      normal,
      /** Supports no network: the wallet has to read balances from the nodes. */
      empty: route(PATHS, {
        v2SupportedNetworks: () => ({ body: { fullSupport: [] } }),
        v1Metadata: () => ({ body: { is: [] } }),
        v2ActiveNetworks: () => ({ body: { accounts: [] } }),
        // Reports the chain of every requested account as unprocessed, repeating a chain that
        // several accounts share.
        v5Balances: ({ query }) => ({
          body: { balances: [], unprocessedNetworks: readList(query.accountIds).map(toChain) },
        }),
        v6Balances: ({ query }) => ({
          body: { accounts: [], unprocessedNetworks: readList(query.accountIds).map(toChain) },
        }),
        v4Transactions: () => ({ body: noPayments }),
        deFiPositions: () => ({ body: { positions: [] } }),
        deFiPositionsOfAccount: () => ({ body: { positions: [] } }),
      }),
      wrong: route(PATHS, {
        v2SupportedNetworks,
        // From here on the replies have strings where the normal scenario has arrays.
        v1Metadata: () => ({ body: { is: 'all' } }),
        v2ActiveNetworks: () => ({ body: { accounts: 'all' } }),
        // The list is well formed but each balance is text that doesn't parse to a number, so the
        // fault shows only when the value is used.
        v5Balances: ({ query }) => ({
          body: {
            balances: readList(query.accountIds).map((accountId) => ({
              accountId,
              assetId: `${toChain(accountId)}/slip44:60`,
              balance: 'NaN',
            })),
          },
        }),
        v6Balances: ({ query }) => ({
          body: {
            accounts: readList(query.accountIds).map((accountId) => ({
              accountId,
              balances: [{ category: 'token', assetId: `${toChain(accountId)}/slip44:60`, balance: 'NaN' }],
            })),
          },
        }),
        v4Transactions: () => ({ body: { data: 'none' } }),
        deFiPositions: () => ({ body: { positions: 'some' } }),
        deFiPositionsOfAccount: () => ({ body: { positions: 'some' } }),
      }),
    },
    commands: {
      /** The next `rounds` answers about DeFi positions are still being processed. */
      processPositions: command({
        input: v.object({ rounds: v.number() }),
        run({ rounds }) {
          // Replaces the remaining count rather than adding to it; 0 ends processing at once.
          processingRounds = rounds;
        },
      }),
    },
  } satisfies Backend;
}

/**
 * Cuts off the address: `eip155:1:0xab` becomes `eip155:1`.
 */
const toChain = (accountId: string) => accountId.slice(0, accountId.lastIndexOf(':'));

function readAccounts(accountIds: string | undefined): { accounts: Account[]; unprocessedNetworks: string[] } {
  const accounts: Account[] = [];
  const unprocessedNetworks = new Set<string>();
  for (const accountId of readList(accountIds)) {
    // An id that doesn't match leaves `reference` undefined, so `chainId` is NaN, equals no
    // network and the id ends up among the unprocessed.
    const [, reference, address] = /^eip155:(\d+):(0x[\da-f]{40})$/.exec(accountId.toLowerCase()) ?? [];
    const chainId = Number(reference);
    if (networks.some((network) => network.chainId === chainId)) {
      accounts.push({ accountId, chainId, address: address as Address });
    } else {
      unprocessedNetworks.add(toChain(accountId));
    }
  }
  return { accounts, unprocessedNetworks: [...unprocessedNetworks] };
}

async function readBalances(world: Surroundings, { accountId, chainId, address }: Account) {
  const { wei, tokens } = await (await readChainIndex(world, { chainId, account: address })).readHoldings(address);
  // The assertion relies on `readAccounts` having admitted only chains found in `networks`.
  const { coinType } = networks.find((network) => network.chainId === chainId)!;
  const balances: AccountBalances['balances'] = [
    { accountId, assetId: `eip155:${chainId}/slip44:${coinType}`, balance: formatEther(wei) },
    ...tokens.map((token) => ({
      accountId,
      assetId: `eip155:${chainId}/erc20:${token.address}` as const,
      balance: formatUnits(token.amount, token.decimals),
    })),
  ];
  // viem formats a zero amount as exactly '0', so empty holdings drop out, the native coin
  // included.
  return balances.filter((entry) => entry?.balance !== '0');
}

async function readTransactions(world: Surroundings, { chainId, address }: Account): Promise<IndexedTransaction[]> {
  const { transactions } = await readChainIndex(world, { chainId, account: address });
  const concernsAccount = ({ from, to }: { from: string; to?: string }) => from === address || to === address;
  // Checking value transfers also finds transactions that others sent to a contract but that moved
  // value to or from this account.
  return transactions.filter((sent) => concernsAccount(sent) || sent.valueTransfers.some(concernsAccount));
}

async function readActiveChains(world: Surroundings, address: Address): Promise<number[]> {
  const chains = await Promise.all(
    mainNetworks.map(async ({ chainId }) => {
      const transactions = await readTransactions(world, { accountId: address, chainId, address });
      // Wrapping the id in an array lets `flat` drop chains without transactions and keep the
      // order of `mainNetworks`.
      return transactions.length > 0 ? [chainId] : [];
    }),
  );
  return chains.flat();
}

/** A cursor that sorts by time and stays valid when newer transactions arrive. */
function toCursor({ timestamp, chainId, blockNumber, position }: IndexedTransaction): string {
  // Zero padding makes text order match numeric order; unpadded, '10' would sort before '9'. Time
  // comes first, and the other parts break ties. A part longer than 16 digits would break the
  // order.
  return [timestamp, chainId, blockNumber, position].map((part) => String(part).padStart(16, '0')).join('-');
}
