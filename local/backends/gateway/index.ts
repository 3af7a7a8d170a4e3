import * as v from 'valibot';
import type { Address } from 'viem';
import { readChainIndex } from '../../chain/ChainIndex';
import { networks } from '../../chain/networks';
import { requireProfile } from '../authentication';
import { type Backend, type BackendRequest, command, notFound, type Socket, type Surroundings } from '../backend';
import { createPrices } from '../prices';

const ChannelSchema = v.pipe(v.string(), v.maxLength(300));
const FrameSchema = v.variant('type', [
  v.object({ type: v.literal('authenticate'), token: v.string() }),
  v.object({
    type: v.picklist(['subscribe', 'unsubscribe']),
    channels: v.pipe(v.array(ChannelSchema), v.maxLength(100)),
  }),
  v.object({ type: v.literal('ping') }),
]);

type Line = { socket: Socket; channels: Set<string>; subscriptions: string[] };

const ACTIVITY = 'account-activity.v1.eip155:0:';
const MARKET = 'market-data.v1|';
const CANDLE_PAUSE_MS = 500;

/**
 * The product's web socket: pushes balance and transaction updates of subscribed accounts with each block, and
 * candles of subscribed markets.
 */
export function createGateway(world: Surroundings) {
  const prices = world.use(createPrices);
  const lines = new Set<Line>();
  const earlier = new Map<string, unknown>();

  const listeners = (channel: string) => [...lines].filter(({ channels }) => channels.has(channel));
  const send = (channel: string, data: unknown) => {
    for (const { socket } of listeners(channel)) socket.send({ type: 'notification', channel, data });
  };

  function push(address: string, data: { updates: object[] }) {
    const channel = `${ACTIVITY}${address}`;
    const scenario = world.scenarioOf('gateway');
    if (scenario === 'nonsense') for (const junk of makeNonsense(channel, data)) send(channel, junk);
    else send(channel, data);
    if (scenario !== 'unruly') return;
    // Sends every message twice, then the one before it once more.
    send(channel, data);
    send(channel, earlier.get(channel) ?? data);
    earlier.set(channel, data);
  }

  world.followBlocks(async ({ chainId, block }) => {
    const followed = new Set(
      [...lines].flatMap(({ channels }) =>
        [...channels].flatMap((channel) => (channel.startsWith(ACTIVITY) ? channel.slice(ACTIVITY.length) : [])),
      ),
    );
    if (followed.size === 0 || block.transactions.length === 0) return;
    const coinType = networks.find((network) => network.chainId === chainId)?.coinType ?? 60;
    for (const address of followed as Set<Address>) {
      const index = await readChainIndex(world, { chainId, account: address });
      const own = index.transactions.filter(
        ({ blockNumber, from, to, valueTransfers }) =>
          blockNumber === Number(block.number) &&
          [from, to, ...valueTransfers.flatMap((transfer) => [transfer.from, transfer.to])].includes(address),
      );
      if (own.length === 0) continue;
      const moved = new Set(own.flatMap(({ valueTransfers }) => valueTransfers.map((move) => move.contractAddress)));
      const { wei, tokens } = await index.readHoldings(address);
      const chain = `eip155:${chainId}`;
      const describe = (type: string, unit: string, decimals: number, amount: bigint) => ({
        asset: { fungible: true, type: `${chain}/${type}`, unit, decimals },
        postBalance: { amount: String(amount) },
      });
      push(address, {
        address,
        chain,
        block: Number(block.number),
        hash: own.at(-1)?.hash,
        updates: [
          describe(`slip44:${coinType}`, 'ETH', 18, wei),
          ...tokens
            .filter((token) => moved.has(token.address))
            .map((token) => describe(`erc20:${token.address}`, token.symbol, token.decimals, token.amount)),
        ],
      } as { updates: object[] });
    }
  });

  world.every(CANDLE_PAUSE_MS, () => {
    const channels = new Set([...lines].flatMap(({ channels }) => [...channels]));
    for (const channel of channels) {
      if (!channel.startsWith(MARKET)) continue;
      const [, assetId = '', interval = '', currency = ''] = channel.split('|');
      const candle = prices.presentCandle(assetId, interval, currency);
      if (candle) send(channel, candle);
    }
  });

  return {
    scenarios: { normal: () => notFound, unruly: () => notFound, nonsense: () => notFound },
    onSocket(socket: Socket, request: BackendRequest) {
      const line: Line = { socket, channels: new Set(), subscriptions: [] };
      socket.onClose(() => lines.delete(line));
      socket.onMessage(async (message) => {
        const { success, output: frame } = v.safeParse(FrameSchema, message);
        if (!success || request.path !== '/v1') return socket.close(1008, 'Not a frame of this gateway');
        if (frame.type === 'authenticate') {
          try {
            await requireProfile({ ...request, headers: { authorization: `Bearer ${frame.token}` } });
          } catch {
            return socket.close(4401, 'Sign in first');
          }
          lines.add(line);
          return socket.send({ type: 'authenticated' });
        }
        if (!lines.has(line)) return socket.close(4401, 'Sign in first');
        if (frame.type === 'ping') return socket.send({ type: 'pong' });
        for (const channel of frame.channels) {
          if (frame.type === 'subscribe') {
            line.subscriptions.push(channel);
            line.channels.add(channel);
          } else {
            line.subscriptions = line.subscriptions.filter((other) => other !== channel);
            line.channels.delete(channel);
          }
        }
      });
    },
    commands: {
      /** The subscribed channels of each open connection, repeated ones included. */
      readLines: command({ input: v.object({}), run: () => [...lines].map(({ subscriptions }) => subscriptions) }),
      /** Sends any message on the channel of an account, as a faulty gateway might. */
      pushActivity: command({
        input: v.object({ address: v.string(), data: v.unknown() }),
        run: ({ address, data }) => send(`${ACTIVITY}${address.toLowerCase()}`, data),
      }),
    },
  } satisfies Backend;
}

/** Makes malformed updates. None of them may change a balance in the wallet. */
function makeNonsense(channel: string, data: { updates: object[] }): unknown[] {
  const stranger = `0x${'5'.repeat(40)}`;
  const [first] = data.updates as { asset: object }[];
  const withAmount = (amount: unknown) => ({ ...data, updates: [{ ...first, postBalance: { amount } }] });
  return [
    'nonsense',
    null,
    { address: channel },
    { ...data, address: stranger },
    { ...data, block: 'last' },
    ...['-5', 'NaN', '1.5', null, `1${'0'.repeat(90)}`].map(withAmount),
    { ...data, updates: [{ ...first, asset: { ...first?.asset, type: 'eip155:5000/slip44:60' } }] },
    { ...data, updates: 'all of them' },
  ];
}
