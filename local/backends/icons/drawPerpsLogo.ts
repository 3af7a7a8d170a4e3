import { createHash } from 'node:crypto';

/** SVG paths of white figures in a 64 x 64 square. */
const FIGURES = [
  '<circle cx="32" cy="32" r="13" fill="none" stroke="#fff" stroke-width="6"/>',
  '<path d="M32 14l12 19-12 7-12-7zM32 44l12-8-12 16-12-16z" fill="#fff"/>',
  '<path d="M18 42h8V30h-8zM28 42h8V22h-8zM38 42h8V16h-8z" fill="#fff"/>',
  '<path d="M17 24h30v6H17zM17 34h30v6H17z" fill="#fff"/>',
  '<path d="M32 15l15 27H17z" fill="none" stroke="#fff" stroke-width="5" stroke-linejoin="round"/>',
  '<path d="M20 20h24v24H20z" fill="none" stroke="#fff" stroke-width="6"/>',
  '<circle cx="26" cy="32" r="9" fill="#fff"/><circle cx="42" cy="32" r="5" fill="#fff"/>',
];

const PLACES = /^\/(perps|coins)\/(?:hip3:)?([\w]+[_:])?(\w+)\.svg$/;
/** Symbols without a logo at the product's service or at the exchange. */
const MISSING = { perps: new Set(['NEAR', 'SUI', 'DOT', 'GBP', 'DOGS', 'OIL']), coins: new Set(['DOGS', 'OIL']) };

/** The SVG at a path, if there is one. */
export function findPerpsLogo(path: string): string | undefined {
  const [, place, , symbol] = PLACES.exec(path) ?? [];
  if (!place || !symbol || MISSING[place as keyof typeof MISSING].has(symbol)) return undefined;
  return drawPerpsLogo(symbol);
}

/** Draws an invented logo for a market's asset, as an SVG. */
function drawPerpsLogo(symbol: string): string {
  const hash = createHash('sha256').update(symbol).digest();
  // Keep all channels dark, so that the white figure stands out.
  const color = ((hash.readUIntBE(0, 3) & 0x7f7f7f) + 0x202020).toString(16).padStart(6, '0');
  const figure = FIGURES[hash.readUInt8(3) % FIGURES.length];
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><circle cx="32" cy="32" r="32" fill="#${color}"/>${figure}</svg>`;
}
