/*
 * Answers a request for recommended sites with a fixed list that the scenario picks, and draws the
 * HTML pages behind site addresses. The two halves share only `world`, which supplies the origins
 * in the list and in the addresses of published pages. Pages come from a map in memory: the
 * `publish` command fills it, and `pages` reads it by site and path, so a page has to be published
 * before it is requested.
 */
import { withPageBridge } from '@nembra/page-bridge';
import * as v from 'valibot';
import { html, page } from '../../html';
import { type Answer, type Backend, command, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

/** The name of the product's own web pages. */
const PORTAL = 'portal';
/**
 * Captures the network's name: `/explore/networks/polygon` gives `polygon`. A name with a hyphen,
 * or a further path segment, does not match and is looked up among the published pages.
 */
const HUB = /^\/explore\/networks\/(\w+)$/;

/**
 * Web sites: those that the product recommends, its own pages, and pages that tests publish. Each site has its own
 * origin.
 */
export function createSites(world: Surroundings) {
  // Keyed by site and path joined together, such as `shop/a`. A site name cannot contain a slash
  // and a path starts with one, so two different pairs never share a key.
  const pages = new Map<string, Answer>();
  const recommend = (sites: readonly unknown[]) => endpoints({ 'GET /v1/sites': () => ({ body: { sites } }) });
  const logoOf = (symbol: string) => `${world.worldUrl}/icons/coins/${symbol}.svg`;
  // The first two entries point to origins of this world, the others to reserved example domains.
  // `pieces` has no logo, which covers the case of a missing `logoUrl`.
  const recommended = [
    { id: 'harbor', name: 'Harbor', url: `${world.originOf('dapp')}/`, logoUrl: logoOf('HARBOR') },
    { id: 'pieces', name: 'Pieces, a market of NFTs', url: `${world.originOf('nfts')}/` },
    { id: 'lagoon', name: 'Lagoon Swap', url: 'https://lagoon.example/swap', logoUrl: logoOf('LAGOON') },
    { id: 'beacon', name: 'Beacon Names', url: 'https://names.beacon.example/', logoUrl: logoOf('BEACON') },
    { id: 'quay', name: 'Quay Lending', url: 'https://quay.example/', logoUrl: logoOf('QUAY') },
    { id: 'tide', name: 'Tide Charts', url: 'https://charts.tide.example/', logoUrl: logoOf('TIDE') },
    { id: 'mast', name: 'Mast Votes', url: 'https://mast.example/votes', logoUrl: logoOf('MAST') },
  ];
  return {
    scenarios: {
      normal: recommend(recommended),
      empty: recommend([]),
      wrong: () => ({ body: { sites: 'many' } }),
      /** Recommends entries without a name, and addresses that are no web pages. */
      hostile: recommend([
        ...recommended.slice(0, 1),
        { id: 'script', name: 'Free coins', url: 'javascript:alert(1)' },
        { id: 'connect', name: 'Connect now', url: 'vornel://connect/mwp?p=1' },
        { id: 'nameless', name: '\u200b', url: 'https://nameless.example/' },
        { id: 'plain', name: 'Plain line', url: 'http://plain.example/' },
      ]),
    },
    // The hub is tested first, so it wins over a page published for the same portal address.
    pages({ site, path }) {
      const [, network] = (site === PORTAL && HUB.exec(path)) || [];
      if (network) return page({ title: `${network} hub`, content: html`<p>What there is to do on ${network}.</p>` });
      return pages.get(`${site}${path}`) ?? notFound;
    },
    commands: {
      /** Publishes a page and returns its address. Without the bridge it works like any outside site. */
      publish: command({
        input: v.object({
          site: v.pipe(v.string(), v.regex(/^[a-z0-9-]+$/)),
          path: v.optional(v.pipe(v.string(), v.startsWith('/')), '/'),
          html: v.string(),
          status: v.optional(v.number()),
          hasBridge: v.optional(v.boolean(), true),
        }),
        run({ site, path, html, status, hasBridge }) {
          const headers = { 'content-type': 'text/html; charset=utf-8' };
          // Publishing the same site and path again replaces the earlier page.
          pages.set(`${site}${path}`, { status, headers, body: hasBridge ? withPageBridge(html) : html });
          return world.originOf(`${site}.sites`) + path;
        },
      }),
    },
  } satisfies Backend;
}
