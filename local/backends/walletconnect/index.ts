/*
 * Relays messages between sockets by topic and stores them until they expire. Publishing sends a
 * message at once to the other subscribed clients, while a client that subscribes later gets the
 * stored ones it has not acknowledged. A client's answer to a delivery marks the message as read
 * for its id, across all its sockets. Handlers run synchronously, and their result or error
 * becomes the JSON-RPC answer.
 */
import * as v from 'valibot';
import { type Backend, command, type Socket, type Surroundings } from '../backend';
import { readClientId } from './readClientId';

const Topic = v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/));
/**
 * From one second to 30 days, which is 2,592,000 seconds.
 */
const Seconds = v.pipe(v.number(), v.minValue(1), v.maxValue(30 * 24 * 3600));
const details = { ttl: v.optional(Seconds, 300), tag: v.optional(v.number()) };
const Publish = v.object({ topic: Topic, message: v.string(), ...details });
const Propose = v.object({ pairingTopic: Topic, sessionProposal: v.string(), ...details });
const Approve = v.object({
  pairingTopic: Topic,
  sessionTopic: Topic,
  sessionProposalResponse: v.string(),
  sessionSettlementRequest: v.string(),
  ...details,
});
const Topics = v.object({ topics: v.array(Topic) });
const Subscribe = v.object({ topic: Topic });

type Letter = {
  topic: string;
  message: string;
  tag?: number;
  from: string;
  publishedAt: number;
  expiresAt: number;
  /** The clients that have acknowledged the message. */
  readBy: Set<string>;
};
type Client = { id: string; socket: Socket; topics: Set<string>; unconfirmed: Map<number, Letter> };
type Frame = { id?: unknown; method?: string; params?: unknown; result?: unknown };

/**
 * The WalletConnect relay between wallets and dapps. It keeps encrypted messages for absent clients until they
 * expire, and identifies clients by the key that signs their token.
 */
export function createWalletConnectRelay(world: Surroundings) {
  const clients = new Set<Client>();
  let letters: Letter[] = [];
  // Numbers the deliveries of all clients. A repeated message gets a new number, so each delivery
  // can be acknowledged separately.
  let count = 0;

  const deliver = (client: Client, letter: Letter) => {
    count += 1;
    // Stored under the number that is sent as the frame's id, because the acknowledgement carries
    // nothing else to find the message by.
    client.unconfirmed.set(count, letter);
    const { topic, message, tag, publishedAt } = letter;
    // The subscription id is the topic itself, matching what irn_subscribe returns.
    const params = { id: letter.topic, data: { topic, message, tag, publishedAt } };
    client.socket.send({ id: count, jsonrpc: '2.0', method: 'irn_subscription', params });
  };

  const listWaiting = (client: Client, topics: string[]) => {
    // Expired messages are removed only here, when someone subscribes or fetches.
    letters = letters.filter(({ expiresAt }) => expiresAt > world.now());
    return letters.filter(
      ({ topic, from, readBy }) => topics.includes(topic) && from !== client.id && !readBy.has(client.id),
    );
  };

  const subscribe = (client: Client, topics: string[]) => {
    // Only new topics bring stored messages, so subscribing again does not repeat them. They go
    // out before the answer to the request, which is sent when the handler returns.
    const added = topics.filter((topic) => !client.topics.has(topic));
    for (const topic of added) client.topics.add(topic);
    for (const letter of listWaiting(client, added)) deliver(client, letter);
    return topics;
  };

  const publish = (client: Client, { topic, message, tag, ttl }: v.InferOutput<typeof Publish>) => {
    const publishedAt = world.now();
    const letter = { topic, message, tag, from: client.id, publishedAt, expiresAt: publishedAt + ttl * 1000 };
    // The stored object owns the readBy set. Deliveries must use it and not letter, or
    // acknowledgements would have no set to go to.
    letters.push({ ...letter, readBy: new Set() });
    for (const other of clients) {
      if (other.id !== client.id && other.topics.has(topic)) deliver(other, letters.at(-1) as Letter);
    }
    return true;
  };

  const methods: Record<string, (client: Client, params: unknown) => unknown> = {
    irn_subscribe: (client, params) => subscribe(client, [v.parse(Subscribe, params).topic])[0],
    irn_batchSubscribe: (client, params) => subscribe(client, v.parse(Topics, params).topics),
    irn_unsubscribe: (client, params) => {
      // Stored messages stay, so subscribing again delivers those not yet acknowledged.
      client.topics.delete(v.parse(Subscribe, params).topic);
      return true;
    },
    irn_publish: (client, params) => publish(client, v.parse(Publish, params)),
    irn_batchFetchMessages(client, params) {
      const messages = listWaiting(client, v.parse(Topics, params).topics);
      // Strips the relay's own bookkeeping. Fetching does not mark messages as read, so they are
      // returned again until acknowledged or expired.
      return { messages: messages.map(({ from, readBy, expiresAt, ...message }) => message), hasMore: false };
    },
    wc_proposeSession(client, params) {
      const { pairingTopic: topic, sessionProposal: message, ...rest } = v.parse(Propose, params);
      // Subscribes the proposer first, so that the response published on this topic reaches it.
      subscribe(client, [topic]);
      return publish(client, { topic, message, ...rest });
    },
    wc_approveSession(client, params) {
      const { pairingTopic, sessionTopic, sessionProposalResponse, sessionSettlementRequest, ...rest } = v.parse(
        Approve,
        params,
      );
      // The settlement goes out on a topic the other side may not have joined yet; it is then
      // stored and delivered on subscribing.
      subscribe(client, [sessionTopic]);
      publish(client, { topic: pairingTopic, message: sessionProposalResponse, ...rest });
      return publish(client, { topic: sessionTopic, message: sessionSettlementRequest, ...rest });
    },
  };

  return {
    scenarios: { normal: () => ({ status: 426, body: { error: 'This relay speaks over sockets' } }) },
    onSocket(socket, { query }) {
      // Throws for an invalid token before the client is added, so only identified clients take
      // part.
      const client: Client = { id: readClientId(query.auth), socket, topics: new Set(), unconfirmed: new Map() };
      clients.add(client);
      socket.onClose(() => void clients.delete(client));
      socket.onMessage((frame) => {
        // Object() lets null or a bare value be destructured without an error. Such a frame has no
        // method and no known id, so it is ignored.
        const { id, method, params } = Object(frame) as Frame;
        if (method === undefined) {
          client.unconfirmed.get(Number(id))?.readBy.add(client.id);
          client.unconfirmed.delete(Number(id));
          return;
        }
        const answer = { id, jsonrpc: '2.0' };
        try {
          // hasOwn keeps inherited names such as "toString" from being taken for methods.
          const serve = Object.hasOwn(methods, method) ? methods[method] : undefined;
          if (!serve) return socket.send({ ...answer, error: { code: -32601, message: 'Unknown method' } });
          socket.send({ ...answer, result: serve(client, params) });
        } catch {
          socket.send({ ...answer, error: { code: -32602, message: 'Invalid parameters' } });
        }
      });
    },
    commands: {
      /** Delivers all messages again, as a relay can after a fault. */
      repeat: command({
        input: v.object({}),
        run() {
          for (const client of clients) {
            for (const letter of letters) {
              // Does not look at readBy, so acknowledged messages are sent again too.
              if (client.topics.has(letter.topic) && letter.from !== client.id) deliver(client, letter);
            }
          }
        },
        button: { label: 'Deliver everything again', example: {} },
      }),
    },
    notes: () => ({ 'WalletConnect: a dapp in a terminal': 'npm run dapp' }),
  } satisfies Backend;
}
