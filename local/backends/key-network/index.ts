/*
 * Answers the requests of a simulated key network with one store and one node object for each
 * number in `KEY_NODES`. Node routes find their node by the first value in the path and hand the
 * request on; store routes go straight to the store, some with a fixed action name. All nodes are
 * built with the same store and clock. The set `down` is read at each node request, so the command
 * takes effect at once, and store routes ignore it.
 */
import type { StoreAction } from '@nembra/toprf-secure-backup';
import * as v from 'valibot';
import { type Backend, command, type Surroundings } from '../backend';
import { endpoints, type Route } from '../route';
import { KEY_NODES } from '../social-auth';
import { BackupStore } from './BackupStore';
import { KeyNode } from './KeyNode';

/** The key network: three nodes and a store, which share no secrets. */
export function createKeyNetwork(world: Surroundings) {
  const store = new BackupStore(world.now);
  const nodes = new Map(KEY_NODES.map((number) => [number, new KeyNode(number, store, world.now)]));
  let down = new Set<number>();

  const ofNode =
    (answer: (node: KeyNode, request: Parameters<Route>[0]) => ReturnType<Route>): Route =>
    (request) => {
      // Text that is no number becomes NaN and finds no node, so it gets the same 503 as a node
      // that is down.
      const number = Number(request.values[0]);
      const node = nodes.get(number);
      return node && !down.has(number) ? answer(node, request) : { status: 503, body: { error: 'This node is down' } };
    };
  const act =
    (action: StoreAction): Route =>
    (request) =>
      store.act(request, action);
  const routes = {
    'POST /nodes/:node/sessions': ofNode((node, request) => node.openSession(request)),
    'GET /nodes/:node/key': ofNode((node, request) => node.readKey(request)),
    'POST /nodes/:node/shares': ofNode((node, request) => node.keepShare(request)),
    'POST /nodes/:node/evaluate': ofNode((node, request) => node.evaluate(request)),
    'POST /nodes/:node/proofs': ofNode((node, request) => node.takeProof(request)),
    'POST /store/keys': (request: Parameters<Route>[0]) => store.takeFirstKey(request),
    'POST /store/add-item': act('add-item'),
    'POST /store/list-items': act('list-items'),
    'POST /store/list-links': act('list-links'),
    'POST /store/replace-key': act('replace-key'),
  };

  return {
    scenarios: {
      normal: endpoints(routes),
      empty: () => ({ body: { items: [], links: [] } }),
      wrong: () => ({ body: { token: 7, evaluated: '02', auth_pub_key: 'none', items: [{ id: '../' }] } }),
    },
    commands: {
      /** Makes nodes stop answering. A login needs two of the three, a new password all. */
      setNodesDown: command({
        input: v.object({ nodes: v.array(v.picklist(KEY_NODES)) }),
        run: ({ nodes: numbers }) => {
          // Replaces the set instead of adding to it: `[1]` after `[2, 3]` leaves only node 1
          // down, and an empty list brings them all back.
          down = new Set(numbers);
        },
        button: { label: 'Switch key nodes off', example: { nodes: [1] } },
      }),
    },
  } satisfies Backend;
}
