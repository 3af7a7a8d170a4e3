/*
 * Serves a fixed table of DeFi positions for the funded test wallet and values them in the
 * currency that the caller names. A call first looks up the currency rate, then filters the table
 * by account and chain, and at last flattens the protocols into one position for each entry.
 * Prices and icons come through the shared world object during the call, while balances stay
 * constant.
 */
import type { DeFiPositionsAnswer } from '@nembra/api-platform-client';
import { tokens } from '../../chain/tokens';
import { testWallets } from '../../wallets';
import type { Surroundings } from '../backend';
import { findIconUrl } from '../icons';
import { createPrices } from '../prices';
import { dollarRates } from '../prices/markets';

type Position = DeFiPositionsAnswer['positions'][number];
type Entry = Pick<Position, 'assetId' | 'positionType' | 'name' | 'symbol' | 'balance'>;

/**
 * The id belongs to chain 1, so an entry on another chain has to override assetId after the
 * spread.
 */
const ether = { assetId: 'eip155:1/slip44:60', name: 'Ether', symbol: 'ETH' };
const tokenOf = ({ address, name, symbol }: { address: string; name: string; symbol: string }) => ({
  assetId: `eip155:1/erc20:${address.toLowerCase()}`,
  name,
  symbol,
});

/** The funded wallet's DeFi positions: all four kinds, on two chains. */
const PROTOCOLS: { groupId: string; protocolName: string; chainId: Position['chainId']; entries: Entry[] }[] = [
  {
    groupId: 'tidewater-1',
    protocolName: 'Tidewater',
    chainId: 'eip155:1',
    entries: [
      { ...ether, positionType: 'supply', balance: '0.8' },
      { ...tokenOf(tokens.dollar), positionType: 'borrow', balance: '650' },
      { ...tokenOf(tokens.coin), positionType: 'reward', balance: '12.5' },
    ],
  },
  {
    groupId: 'lighthouse-1',
    protocolName: 'Lighthouse',
    chainId: 'eip155:1',
    entries: [
      { ...ether, positionType: 'stake', balance: '0.32' },
      // This token has no price.
      { ...tokenOf(tokens.ticket), positionType: 'reward', balance: '3' },
    ],
  },
  {
    groupId: 'tidewater-42161',
    protocolName: 'Tidewater',
    chainId: 'eip155:42161',
    entries: [{ ...ether, assetId: 'eip155:42161/slip44:60', positionType: 'supply', balance: '0.05' }],
  },
];

/** The positions of one account, valued in a currency; undefined when the currency is unknown. */
export function listPositions(
  world: Surroundings,
  { accountId, networks, vsCurrency }: { accountId: string; networks?: readonly string[]; vsCurrency: string },
): Position[] | undefined {
  // The rate is the number of currency units for one dollar, as it multiplies dollar prices below.
  const rate = dollarRates[vsCurrency.toLowerCase()];
  if (!rate) return undefined;
  // Only the test address is lowercased here, so the account id must carry its address in lower
  // case to match.
  const isFunded = testWallets.funded.addresses.some((address) => accountId.endsWith(address.toLowerCase()));
  const { dollarsOf } = world.use(createPrices);
  // Other accounts get an empty list, not undefined. Without networks all chains count, while an
  // empty networks list leaves none.
  return PROTOCOLS.filter(({ chainId }) => isFunded && (!networks || networks.includes(chainId))).flatMap(
    ({ entries, ...protocol }) =>
      entries.map((entry) => {
        const dollars = dollarsOf(entry.assetId);
        // An asset without a price keeps its position but has no marketValue, which differs from
        // being worth 0. With a price of 2000 dollars and a rate of 0.9, a balance of 0.8 gives
        // 1440.
        return {
          ...protocol,
          ...entry,
          accountId,
          protocolImage: undefined,
          poolAddress: `${protocol.groupId}/${entry.symbol}`,
          tokenImage: findIconUrl(world, entry.assetId),
          marketValue: dollars === undefined ? undefined : Number(entry.balance) * dollars * rate,
        };
      }),
  );
}
