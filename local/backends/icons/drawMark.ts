import { createHash } from 'node:crypto';
import { crc32, deflateSync } from 'node:zlib';

/** The distance of a point from the figure, negative inside. Coordinates go from -1 to 1, with y downwards. */
type Figure = (x: number, y: number) => number;

const disc =
  (radius: number, atX = 0, atY = 0): Figure =>
  (x, y) =>
    Math.hypot(x - atX, y - atY) - radius;
const bar =
  (halfWidth: number, halfHeight: number, atX = 0, atY = 0): Figure =>
  (x, y) =>
    Math.hypot(Math.max(Math.abs(x - atX) - halfWidth, 0), Math.max(Math.abs(y - atY) - halfHeight, 0)) - 0.09;
const polygon =
  (sides: number, radius: number): Figure =>
  (x, y) =>
    Math.max(...around(sides).map(([across, down]) => x * across + y * down)) - radius;
const all =
  (...figures: Figure[]): Figure =>
  (x, y) =>
    Math.min(...figures.map((figure) => figure(x, y)));
const without =
  (figure: Figure, hole: Figure): Figure =>
  (x, y) =>
    Math.max(figure(x, y), -hole(x, y));
const discs = (count: number, radius: number, distance: number) =>
  all(...around(count).map(([across, down]) => disc(radius, across * distance, down * distance)));

const FIGURES = {
  ring: without(disc(0.52), disc(0.3)),
  target: all(without(disc(0.56), disc(0.41)), disc(0.22)),
  level: all(bar(0.38, 0.01, 0, -0.2), bar(0.38, 0.01, 0, 0.2)),
  steps: all(bar(0.01, 0.08, -0.32, 0.26), bar(0.01, 0.21, 0, 0.13), bar(0.01, 0.36, 0.32, -0.02)),
  spark: without(disc(0.62), all(...[-1, 1].flatMap((x) => [-1, 1].map((y) => disc(0.64, x * 0.66, y * 0.66))))),
  moon: without(disc(0.52), disc(0.42, 0.26, -0.2)),
  ticket: without(bar(0.46, 0.25), all(disc(0.14, -0.55), disc(0.14, 0.55))),
  clover: without(discs(4, 0.25, 0.3), disc(0.12)),
  berries: discs(3, 0.21, 0.31),
  sun: all(disc(0.25), discs(8, 0.085, 0.49)),
  pentagon: without(polygon(5, 0.46), polygon(5, 0.25)),
  frame: without(bar(0.35, 0.35), bar(0.15, 0.15)),
} satisfies Record<string, Figure>;

type Mark = [figure: Figure, color: number];

/** Invented logos; none belongs to a brand. Other symbols get a figure and a colour derived from their letters. */
const MARKS: Record<string, Mark> = {
  ETH: [FIGURES.spark, 0x4a5fc1],
  BNB: [FIGURES.sun, 0xa87400],
  POL: [FIGURES.pentagon, 0x7140d6],
  SEI: [FIGURES.berries, 0x9a1c3c],
  MON: [FIGURES.moon, 0x5c4bb8],
  AVAX: [FIGURES.steps, 0xc93636],
  LUSD: [FIGURES.level, 0x1f8a5b],
  LCOIN: [FIGURES.clover, 0xd9730d],
  LTICKET: [FIGURES.ticket, 0xc2417f],
  USDC: [FIGURES.ring, 0x1f74c4],
  USDT: [FIGURES.frame, 0x12857f],
  VORN: [FIGURES.target, 0x2b3440],
};

const SIDE = 128;

const drawn = new Map<string, Uint8Array>();

/** A white figure on a coloured square, as a PNG. */
export function drawMark(symbol: string): Uint8Array {
  const picture = drawn.get(symbol) ?? toPng(paint(MARKS[symbol] ?? chooseMark(symbol)));
  drawn.set(symbol, picture);
  return picture;
}

function chooseMark(symbol: string): Mark {
  const hash = createHash('sha256').update(symbol).digest();
  const figures = Object.values(FIGURES);
  // Keep all channels dark, so that the white figure stands out.
  return [figures[hash.readUInt8(3) % figures.length]!, (hash.readUIntBE(0, 3) & 0x7f7f7f) + 0x202020];
}

/** Evenly spaced directions around a circle, the first one downwards. */
function around(count: number): [number, number][] {
  return Array.from({ length: count }, (_, index) => {
    const angle = (2 * Math.PI * index) / count;
    return [Math.sin(angle), Math.cos(angle)];
  });
}

/** The raw PNG rows: RGB pixels, each row after a filter byte of zero. */
function paint([figure, color]: Mark): Buffer {
  const rowLength = 1 + SIDE * 3;
  const rows = Buffer.alloc(SIDE * rowLength);
  const toPlace = (pixel: number) => (2 * pixel + 1) / SIDE - 1;
  for (let row = 0; row < SIDE; row++) {
    for (let column = 0; column < SIDE; column++) {
      const covered = Math.min(1, Math.max(0, 0.5 - (figure(toPlace(column), toPlace(row)) * SIDE) / 2));
      const channels = [color >> 16, (color >> 8) & 255, color & 255].map(
        (ground) => ground + (255 - ground) * covered,
      );
      rows.set(channels, row * rowLength + 1 + column * 3);
    }
  }
  return rows;
}

function toPng(rows: Buffer): Buffer {
  const word = (value: number) => Buffer.from(value.toString(16).padStart(8, '0'), 'hex');
  const chunk = (kind: string, data: Buffer) => {
    const named = Buffer.concat([Buffer.from(kind), data]);
    return Buffer.concat([word(data.length), named, word(crc32(named))]);
  };
  const eightBitColour = Buffer.from([8, 2, 0, 0, 0]);
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', Buffer.concat([word(SIDE), word(SIDE), eightBitColour])),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
