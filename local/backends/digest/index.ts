/*
 * Serves market news and reports on single assets. Stories store an age and reports are generated
 * from a name, and both get their times from the world's clock when requested. Each scenario
 * passes one reader for the trends and one for the insights to the same pair of routes. An
 * insights reader that gives nothing leads to a not-found answer.
 */
import { tokens } from '../../chain/tokens';
import { type Backend, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

const MINUTE_MS = 60_000;
/**
 * 60 × 60,000 = 3,600,000 milliseconds.
 */
const HOUR_MS = 60 * MINUTE_MS;
/**
 * CAIP-19 asset ids: the chain stands before the slash, the coin's SLIP-44 number after it.
 */
const BITCOIN = 'bip122:000000000019d6689c085ae165831e93/slip44:0';
const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501';

/**
 * The lower-case name becomes part of the host, so it should hold no spaces.
 */
const source = (name: string, page: string) => ({ name, url: `https://${name.toLowerCase()}.example/${page}` });
const ether = { symbol: 'ETH', name: 'Ethereum', caip19: ['eip155:1/slip44:60'], hlPerpsMarket: ['ETH'] };
const bitcoin = { symbol: 'BTC', name: 'Bitcoin', caip19: [BITCOIN], hlPerpsMarket: ['BTC'] };
const solana = { symbol: 'SOL', name: 'Solana', caip19: [SOLANA], hlPerpsMarket: ['SOL'] };

/**
 * Ages instead of dates keep the stories recent whatever the clock says. Some leave out `impact`
 * or `category`, and the last has no sources, so a reader meets those gaps too.
 */
const news = [
  {
    id: 'ether-staked',
    title: 'More ether is staked than ever',
    description: 'Deposits have outrun withdrawals for nine days in a row. Less of it is for sale on exchanges.',
    ageMs: 2 * HOUR_MS,
    category: 'macro',
    impact: 'positive',
    relatedAssets: [ether],
    sources: [source('Ledgerpost', 'ether-staked'), source('Chainweek', 'deposits')],
  },
  {
    id: 'miners-sell',
    title: 'Miners sell more bitcoin than they make',
    description: 'Higher power prices press on them. Earlier waves of this kind lasted for two to three weeks.',
    ageMs: 5 * HOUR_MS,
    category: 'onchain',
    impact: 'negative',
    relatedAssets: [bitcoin],
    sources: [source('Chainweek', 'miners')],
  },
  {
    id: 'rates-unchanged',
    title: 'The central bank leaves its rates where they are',
    description: 'Markets had expected it, and hardly moved. The next meeting is in six weeks.',
    ageMs: 9 * HOUR_MS,
    category: 'macro',
    relatedAssets: [bitcoin, ether, solana],
    sources: [source('Ledgerpost', 'rates')],
  },
  {
    id: 'local-coin-listed',
    title: 'Local Coin gets its first independent audit',
    description: 'The auditors found two small mistakes, which are mended. It trades on one network only.',
    ageMs: 26 * HOUR_MS,
    impact: 'neutral',
    relatedAssets: [{ symbol: 'LCOIN', name: 'Local Coin', caip19: [`eip155:1/erc20:${tokens.coin.address}`] }],
    sources: [],
  },
];

/**
 * Asset id to the name used in a report. The token's address is stored in lower case because the
 * second lookup in `insights` lowers its input.
 */
const known: Record<string, string> = {
  'eip155:1/slip44:60': 'Ether',
  [BITCOIN]: 'Bitcoin',
  [SOLANA]: 'Solana',
  [`eip155:1/erc20:${tokens.coin.address.toLowerCase()}`]: 'Local Coin',
  'perps:hyperliquid/market:ETH': 'Ether',
  'perps:hyperliquid/market:BTC': 'Bitcoin',
  'perps:hyperliquid/market:SOL': 'Solana',
};

/** Generated market news and reports on a few assets. */
export function createDigest(world: Surroundings) {
  // Turns an age into a timestamp in milliseconds.
  const ago = (ms: number) => world.now() - ms;
  // The second trend has no impact and the second post no date, so optional fields occur both
  // present and absent.
  const report = (name: string) => ({
    generatedAt: ago(40 * MINUTE_MS),
    headline: `${name} holds its gains of this week`,
    summary: `${name} trades near its highest price of the month. Buyers came back after a quiet weekend, while few long-term holders sell.`,
    trends: [
      { title: 'More buyers than sellers', description: 'Orders to buy outweigh those to sell.', impact: 'positive' },
      { title: 'High fees at busy hours', description: 'Using the network costs twice its usual fee around noon.' },
    ],
    posts: [
      {
        url: 'https://posts.example/harborwatch/1',
        contentSummary: `${name} has left the range of the last two weeks, on twice the usual volume.`,
        author: '@harborwatch',
        date: ago(3 * HOUR_MS),
      },
      {
        url: 'https://posts.example/nils/7',
        contentSummary: 'Quiet on the chain, busy on the exchanges.',
        author: 'nils',
      },
    ],
  });
  const answer = (read: { trends: () => unknown; insights: (asset: string) => unknown }) =>
    endpoints({
      'GET /v1/trends': () => ({ body: read.trends() }),
      'GET /v1/insights': ({ query }) => {
        // A request without an asset asks for the empty name, which is not in `known` and so finds
        // nothing in the normal scenario.
        const body = read.insights(query.asset ?? '');
        return body ? { body } : notFound;
      },
    });
  const insights = (asset: string) => {
    // The exact id is tried first because the Solana and perps ids contain capitals that lowering
    // would destroy. The second try serves token ids written with a checksummed address. An
    // unknown asset gives undefined.
    const name = known[asset] ?? known[asset.toLowerCase()];
    return name && report(name);
  };
  return {
    scenarios: {
      normal: answer({
        // `ageMs` is taken out and replaced by a date: a story aged two hours is published at now
        // minus 7,200,000.
        trends: () => ({ trends: news.map(({ ageMs, ...item }) => ({ ...item, publishedAt: ago(ageMs) })) }),
        insights,
      }),
      empty: answer({ trends: () => ({ trends: [] }), insights: () => undefined }),
      wrong: answer({ trends: () => ({ trends: 'many' }), insights: () => ({ generatedAt: 'today' }) }),
      /** Links that must not open, and texts with misleading characters. */
      hostile: answer({
        // Reuses the first story but overrides its title and sources. The character U+202E makes
        // the text after it display from right to left.
        trends: () => ({
          trends: [
            {
              ...news[0],
              publishedAt: ago(HOUR_MS),
              title: 'Read\u202e this',
              sources: [
                { name: 'Bad', url: 'javascript:alert(1)' },
                { name: 'Own', url: 'vornel://send' },
              ],
            },
          ],
        }),
        // An unknown asset still gets a report, about "It", so this scenario never answers not
        // found. The spread comes first so that `posts` replaces the usual ones.
        insights: (asset) => ({
          ...report(known[asset] ?? 'It'),
          posts: [{ url: 'vornel://connect/mwp?p=1', contentSummary: 'Connect', author: 'x' }],
        }),
      }),
    },
  } satisfies Backend;
}
