/*
 * Serves files from a map of contents by id. `normal` splits an address into an id and steps, and
 * `find` walks these steps through nested folders down to a file. `pages` does the same for
 * browsers, but also resolves names and puts the page bridge into HTML. The `add` command puts new
 * content into the map, where both find it.
 */
import { extname } from 'node:path';
import { withPageBridge } from '@nembra/page-bridge';
import * as v from 'valibot';
import { type Content, cidOf, isFile } from '../../chain/ipfsContent';
import { pageNames } from '../../chain/pageNames';
import { type Answer, type Backend, command, notFound, type Respond } from '../backend';
import { namedPages } from './namedPages';
import { pinned } from './pinned';

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webm': 'video/webm',
};

/**
 * An IPFS gateway: GET /<cid>/<path>, or <cid>.ipfs.localhost with an origin for each id. It also serves IPNS names
 * (/ipns/<name>) and Swarm hashes (/bzz/<hash>).
 */
export function createIpfs() {
  // A copy, so that added content stays with this gateway and doesn't change `pinned`.
  const contents = new Map(Object.entries(pinned));
  const add = (content: Content) => {
    const cid = cidOf(content);
    contents.set(cid, content);
    return cid;
  };
  const normal: Respond = ({ path, site }) => {
    // A site's id is put in front of the path, so site `abc` with `/a/b` reads like `/abc/a/b`.
    // Splitting comes before decoding, which keeps an encoded slash inside its step.
    const [cid = '', ...steps] = `${site ?? ''}${path}`.split('/').filter(Boolean).map(decodeURIComponent);
    return find(contents.get(cid), steps);
  };
  const pages: Respond = async (request) => {
    const [kind, id = '', ...steps] = request.path.split('/').filter(Boolean).map(decodeURIComponent);
    const isNamed = kind === 'ipns' || kind === 'bzz';
    const names = Object.keys(pageNames) as (keyof typeof pageNames)[];
    // An IPNS address holds the name itself, a Swarm address the id listed for that name.
    const name = names.find((other) => id === (kind === 'ipns' ? other : pageNames[other].id));
    const answer = isNamed && !request.site ? find(name && namedPages[name], steps) : await normal(request);
    const isPage = answer.headers?.['content-type']?.startsWith('text/html');
    return isPage ? { ...answer, body: withPageBridge(String(answer.body)) } : answer;
  };
  return {
    scenarios: { normal, empty: () => notFound, wrong: () => ({ body: 'Not what this id stands for' }) },
    pages,
    commands: {
      /** Adds a text, or texts by file name, and returns the id. */
      add: command({
        input: v.object({ content: v.union([v.string(), v.record(v.string(), v.string())]) }),
        run: ({ content }) => add(content),
      }),
    },
  } satisfies Backend;
}

/**
 * Calls itself with one step less for each folder. `name` carries the last step along, because a
 * file's type comes from its extension; content found directly by id has no name and so gets no
 * type.
 */
function find(content: Content | undefined, steps: string[], name = ''): Answer {
  if (content === undefined) return notFound;
  if (isFile(content)) {
    const type = TYPES[extname(name)];
    // Steps left over after a file lead nowhere: `/id/index.html/more` is not found.
    return steps.length > 0 ? notFound : { headers: type ? { 'content-type': type } : {}, body: content };
  }
  // A folder without further steps opens its `index.html`, also when it is a nested one.
  const [step = 'index.html', ...rest] = steps;
  // `hasOwn` keeps inherited names such as `constructor` from counting as files.
  return Object.hasOwn(content, step) ? find(content[step], rest, step) : notFound;
}
