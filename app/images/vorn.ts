// Do not encode the SVG: the browser's image component encodes it itself, and the phone's reads it unencoded.
const toUri = (drawing: string) =>
  `data:image/svg+xml;utf8,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48">${drawing}</svg>`;

/** The logos of the VORN programme's tokens, by symbol. */
export const vornTokenLogos: ReadonlyMap<string, string> = new Map(
  Object.entries({
    VORN: toUri(
      '<rect width="48" height="48" fill="#3b5bf0"/><path d="M12 15v5M18 15v11M24 15v18M30 15v11M36 15v5" fill="none" stroke="#fff" stroke-width="2.8" stroke-linecap="round"/>',
    ),
    ZELK: toUri(
      '<rect width="48" height="48" fill="#c4553a"/><path d="M16 16h16L16 32h16M20 24h8" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"/>',
    ),
  }),
);

/** The logos of payment tokens, for screens that have no token address for the icon service. */
export const vornPaymentLogos: ReadonlyMap<string, string> = new Map([
  ...vornTokenLogos,
  ...Object.entries({
    WLD: toUri(
      '<rect width="48" height="48" fill="#4a5568"/><path d="M13.5 17l5 14L24 17l5.5 14 5-14" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"/>',
    ),
    USDT: toUri(
      '<rect width="48" height="48" fill="#0e8f74"/><path d="M30 18c-1-2-3.3-3-6-3-3.5 0-6 1.6-6 4.3 0 6 12.5 3.2 12.5 9.2 0 2.8-2.7 4.5-6.5 4.5-3.2 0-5.6-1.3-6.5-3.5M24 11.5v25" fill="none" stroke="#fff" stroke-width="2.8" stroke-linecap="round"/>',
    ),
  }),
]);
