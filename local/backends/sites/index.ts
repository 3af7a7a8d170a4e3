import { withPageBridge } from '@nembra/page-bridge';
import * as v from 'valibot';
import { type Answer, type Backend, command, notFound, type Surroundings } from '../backend';

/** Pages that a test writes for itself, friendly or hostile, each site on an origin of its own. */
export function createSites(world: Surroundings) {
  const pages = new Map<string, Answer>();
  return {
    scenarios: { normal: () => ({ body: [...pages.keys()] }) },
    pages: ({ site, path }) => pages.get(`${site}${path}`) ?? notFound,
    commands: {
      /** Gives the page's address. Without the bridge it is like any site of the outside world. */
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
          pages.set(`${site}${path}`, { status, headers, body: hasBridge ? withPageBridge(html) : html });
          return world.originOf(`${site}.sites`) + path;
        },
      }),
    },
  } satisfies Backend;
}
