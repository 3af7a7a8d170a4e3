import { DAY_MS, HOUR_MS } from '../prices/markets';
import { type AssetName, assets } from './market';

export type TraderSeed = {
  profileId: string;
  address: string;
  username: string;
  imageUrl?: string;
  twitterUrl?: string;
  /** Whether the service leaves out this trader's statistics. */
  isSilent?: boolean;
  /** Whether this trader's trades have times in seconds. */
  usesSeconds?: boolean;
};

export type SeedTrade = {
  profileId: string;
  asset: AssetName;
  isEntry: boolean;
  /** The age of the trade, and its value in dollars. */
  ageMs: number;
  usd: number;
  /** Whether a perpetual position is short. */
  isShort?: boolean;
  leverage?: number;
  /** The share of the position that this exit closes. */
  share?: number;
};

const NAMES = [
  'marlow',
  'ines.eth',
  'quietwhale',
  'Bram',
  'tidepool',
  'Oksana',
  'longview',
  'patient_hands',
  'Nara',
  'sixpence',
  'driftwood',
  'Ugo',
  'northbound',
  'Zofia',
  'smallcaps',
  'harbourmaster',
  'Ilse',
  'basislayer',
  'Tomas',
  'goodcompany',
];
const COUNT = 50;
const OLD = 'trader-02';

/** A random generator that yields the same numbers for the same name. */
function createDice(name: string): () => number {
  let seed = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 233_280, 17);
  return () => {
    seed = (seed * 9301 + 49_297) % 233_280;
    return seed / 233_280;
  };
}

export const traders: readonly TraderSeed[] = Array.from({ length: COUNT }, (_, index) => {
  const number = String(index + 1).padStart(2, '0');
  const name = NAMES[index % NAMES.length]!;
  return {
    profileId: `trader-${number}`,
    address: `0x${number.repeat(20)}`,
    username: index < NAMES.length ? name : `${name}${number}`,
    ...(index % 7 === 0 && { twitterUrl: `https://x.com/${name.replace('.', '')}` }),
    ...(index === 4 && { username: 'The one whose name goes on and on until no line of any phone could ever hold it' }),
    ...(index === 5 && { isSilent: true }),
    usesSeconds: index % 2 === 1,
  };
});

/** All past trades. All other figures are computed from them. */
export const seedTrades: readonly SeedTrade[] = traders.flatMap(({ profileId }, index) => {
  const dice = createDice(profileId);
  const names = Object.keys(assets) as AssetName[];
  const trades = Array.from({ length: 3 + (index % 4) }, (_, place): SeedTrade[] => {
    const asset = names[(index + place * 3) % names.length]!;
    const ageMs = Math.round((place + 0.2 + dice()) * (place === 0 ? 6 * HOUR_MS : 4 * DAY_MS));
    const usd = Math.round(200 + dice() * 40_000);
    const isPerp = assets[asset].chain === 'hyperliquid';
    const kind = isPerp ? { isShort: dice() > 0.6, leverage: 2 + Math.floor(dice() * 8) } : {};
    const entry = { profileId, asset, isEntry: true, ageMs, usd, ...kind };
    if (place % 2 === 0) return [entry];
    return [entry, { ...entry, isEntry: false, ageMs: Math.round(ageMs * dice()), share: place === 1 ? 1 : 0.4 }];
  }).flat();
  if (profileId !== OLD) return trades;
  // One position with 200 small trades over two years.
  const steps = Array.from({ length: 200 }, (_, step): SeedTrade => {
    const ageMs = Math.round(((200 - step) * 730 * DAY_MS) / 200 + HOUR_MS);
    const isEntry = step % 5 !== 4;
    return { profileId, asset: 'ether', isEntry, ageMs, usd: 100 + step * 5, ...(!isEntry && { share: 0.1 }) };
  });
  return [...steps, ...trades.filter(({ asset }) => asset !== 'ether')];
});
