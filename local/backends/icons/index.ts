import { findSymbol } from '../../chain/findSymbol';
import { type Backend, notFound, type Respond, type Surroundings } from '../backend';
import { drawMark } from './drawMark';
import { findPerpsLogo } from './drawPerpsLogo';

const ASSETS = '/api/v2/tokenIcons/assets/';
const ETHER = '/app/images/eth-logo-new.png';

/**
 * Logos of coins and of the local chains' first tokens: GET <ASSETS><asset id with slashes>.png. Logos of perps
 * markets are SVGs: GET /perps/<symbol>.svg and, like the exchange's own, /coins/<symbol>.svg.
 */
export function createIcons() {
  const answer =
    (draw: (symbol: string) => Uint8Array): Respond =>
    ({ path }) => {
      const logo = findPerpsLogo(path);
      if (logo) return { headers: { 'content-type': 'image/svg+xml' }, body: logo };
      const symbol = path === ETHER ? 'ETH' : findSymbol(toAssetId(path));
      return symbol ? { headers: { 'content-type': 'image/png' }, body: draw(symbol) } : notFound;
    };
  return {
    scenarios: { normal: answer(drawMark), empty: () => notFound, wrong: answer((symbol) => Buffer.from(symbol)) },
  } satisfies Backend;
}

export function findIconUrl({ worldUrl }: Surroundings, assetId: string): string | undefined {
  return findSymbol(assetId) && `${worldUrl}/icons${ASSETS}${assetId.replaceAll(':', '/')}.png`;
}

function toAssetId(path: string): string {
  const [, namespace, reference, kind, asset] = new RegExp(`^${ASSETS}(.+?)/(.+?)/(.+?)/(.+)\\.png$`).exec(path) ?? [];
  return `${namespace}:${reference}/${kind}:${asset}`;
}
