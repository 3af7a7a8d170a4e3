import { numbersOf } from './hashOf';

export const AvatarAccountVariant = { Nembricon: 'Nembricon', Jazzicon: 'JazzIcon', Blockies: 'Blockies' } as const;
export type AvatarAccountVariant = (typeof AvatarAccountVariant)[keyof typeof AvatarAccountVariant];

/** Coloured shapes on a grid of 8 by 8. The first one covers the grid. */
export type Identicon = readonly { d: string; color: string }[];

const FIELD = 'M0 0H8V8H0z';

/** The generated picture of an address. The case of its hex digits does not matter. */
export function identiconOf(address: string, variant: AvatarAccountVariant): Identicon {
  const next = numbersOf(/^0x/i.test(address) ? address.toLowerCase() : address);
  const pick = (count: number) => Math.floor(next() * count);
  switch (variant) {
    case AvatarAccountVariant.Blockies:
      return blocks(next, pick);
    case AvatarAccountVariant.Jazzicon:
      return papers(next, pick);
    default:
      return halves(pick);
  }
}

type Pick = (count: number) => number;

const HALVES = ['M0 0H8L0 8z', 'M0 0L8 8H0z', 'M0 0H4V8H0z', 'M0 4H8V8H0z', 'M8 0V8H0z', 'M0 0H8V4H0z'];

/** Two halves in two colours, which are easy to tell apart even at 16 points. */
function halves(pick: Pick): Identicon {
  const hue = pick(24) * 15;
  const other = hue + [0, 0, 150, 180, 210][pick(5)]!;
  return [
    { d: FIELD, color: `hsl(${other % 360}, 72%, 78%)` },
    { d: HALVES[pick(HALVES.length)]!, color: `hsl(${hue}, 66%, ${46 + pick(3) * 5}%)` },
  ];
}

/** Overlapping shapes like scattered pieces of paper. */
function papers(next: () => number, pick: Pick): Identicon {
  const hue = pick(360);
  const color = (turn: number) => `hsl(${(hue + turn) % 360}, 74%, ${42 + pick(26)}%)`;
  const sheets = [40, 165, 220, 300].map((turn) => {
    const angle = next() * Math.PI * 2;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const [x, y] = [4 + (next() - 0.5) * 8, 4 + (next() - 0.5) * 8];
    const corners = [
      [0, -8],
      [9, -8],
      [9, 8],
      [0, 8],
    ].map(([dx = 0, dy = 0]) => `${(x + dx * cos - dy * sin).toFixed(2)} ${(y + dx * sin + dy * cos).toFixed(2)}`);
    return { d: `M${corners.join('L')}z`, color: color(turn) };
  });
  return [{ d: FIELD, color: color(0) }, ...sheets.slice(0, 3)];
}

/** Squares, symmetrical from left to right. */
function blocks(next: () => number, pick: Pick): Identicon {
  const hue = pick(360);
  let first = '';
  let second = '';
  for (let y = 0; y < 8; y++) {
    for (let x = 0; x < 4; x++) {
      const squares = `M${x} ${y}h1v1h-1zM${7 - x} ${y}h1v1h-1z`;
      const kind = next();
      if (kind < 0.43) first += squares;
      else if (kind < 0.58) second += squares;
    }
  }
  return [
    { d: FIELD, color: `hsl(${hue}, 55%, 80%)` },
    { d: first, color: `hsl(${(hue + 120 + pick(90)) % 360}, 62%, 42%)` },
    { d: second, color: `hsl(${(hue + 250 + pick(60)) % 360}, 78%, 58%)` },
  ];
}
