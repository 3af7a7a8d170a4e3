/*
 * Passes messages between sockets by channel and keeps them in memory: a published message is
 * stored and sent to the channel's current readers, a later subscriber is sent what is still
 * stored, and an acknowledgement removes it. Watchers hear whether a channel has a reader. Each
 * call of createRelay has its own state, so the two exported relays share no messages. The
 * commands work from a separate log of accepted messages, which acknowledgements don't shorten.
 */
import { isRelayChannel } from '@nembra/mobile-wallet-protocol';
import * as v from 'valibot';
import { type Backend, command, notFound, type Socket, type Surroundings } from '../backend';

const KEEPING_MS = 86_400_000;
const MOST_KEPT = 200;
/**
 * Compared with the string's length, so it counts UTF-16 units and not bytes.
 */
const LONGEST_MESSAGE = 1_500_000;

const ChannelSchema = v.custom<string>(isRelayChannel);
const IdSchema = v.pipe(v.string(), v.maxLength(64));
const RequestSchema = v.variant('type', [
  v.object({ type: v.picklist(['subscribe', 'unsubscribe', 'watch', 'unwatch']), channel: ChannelSchema }),
  v.object({ type: v.literal('publish'), channel: ChannelSchema, id: IdSchema, data: v.string() }),
  v.object({ type: v.literal('received'), channel: ChannelSchema, id: IdSchema }),
  v.object({ type: v.literal('ping') }),
]);

type Letter = { id: string; data: string; keptUntil: number };

// The wallet treats these as two separate relays.
export const createSdkRelay = (world: Surroundings) => createRelay(world);
export const createConnectRelay = (world: Surroundings) => createRelay(world);

/** Stores the encrypted messages of each mailbox until the reader has acknowledged them. */
function createRelay(world: Surroundings) {
  const letters = new Map<string, Letter[]>();
  const readers = new Map<string, Set<Socket>>();
  const watchers = new Map<string, Set<Socket>>();
  // Ids stay here after their letter was acknowledged or has expired, so a late repeat is still
  // ignored.
  const taken = new Set<string>();
  const seen: { channel: string; data: string }[] = [];
  // Creates the set on first use and returns the stored one, so callers can add to it or delete
  // from it directly.
  const of = (book: Map<string, Set<Socket>>, channel: string) =>
    book.get(channel) ?? book.set(channel, new Set()).get(channel)!;

  const tellPresence = (channel: string) => {
    const isPresent = of(readers, channel).size > 0;
    for (const watcher of of(watchers, channel)) watcher.send({ type: 'presence', channel, isPresent });
  };
  // Expired letters are dropped only here, when their channel is next used. The filtered array is
  // stored before it is returned, so what take pushes into it is kept.
  const open = (channel: string) => {
    const kept = (letters.get(channel) ?? []).filter(({ keptUntil }) => keptUntil > world.now());
    letters.set(channel, kept);
    return kept;
  };

  function take(channel: string, { id, data }: { id: string; data: string }): void {
    // After a lost connection, clients send a message again: keep it once.
    if (taken.has(id)) return;
    taken.add(id);
    seen.push({ channel, data });
    const kept = open(channel);
    kept.push({ id, data, keptUntil: world.now() + KEEPING_MS });
    // Each call adds one letter, so removing one is enough: the 201st pushes out the oldest, even
    // if nobody has read it.
    if (kept.length > MOST_KEPT) kept.shift();
    for (const reader of of(readers, channel)) reader.send({ type: 'message', channel, id, data });
  }

  return {
    scenarios: { normal: () => notFound },
    onSocket(socket: Socket) {
      socket.onMessage((message) => {
        const { success, output } = v.safeParse(RequestSchema, message);
        if (!success) return socket.close(1008, 'Not a frame of this relay');
        // A ping has no channel, so it must be answered before the channel is read below.
        if (output.type === 'ping') return socket.send({ type: 'pong' });
        const { channel } = output;
        if (output.type === 'publish') {
          if (output.data.length > LONGEST_MESSAGE) {
            return socket.send({ type: 'refused', id: output.id, reason: 'too long' });
          }
          take(channel, output);
          // Also sent when take ignored a repeated id, so a client that sends again after a lost
          // connection still gets its confirmation.
          return socket.send({ type: 'published', id: output.id });
        }
        if (output.type === 'received') {
          letters.set(
            channel,
            open(channel).filter(({ id }) => id !== output.id),
          );
        } else if (output.type === 'subscribe') {
          of(readers, channel).add(socket);
          // Letters stay stored after being sent, so a reader that subscribes again without
          // acknowledging them gets them again under the same ids.
          for (const { id, data } of open(channel)) socket.send({ type: 'message', channel, id, data });
          tellPresence(channel);
        } else if (output.type === 'unsubscribe') {
          of(readers, channel).delete(socket);
          tellPresence(channel);
        } else if (output.type === 'watch') {
          of(watchers, channel).add(socket);
          // A new watcher learns the current state at once; later changes reach it through
          // tellPresence.
          socket.send({ type: 'presence', channel, isPresent: of(readers, channel).size > 0 });
        } else of(watchers, channel).delete(socket);
      });
      socket.onClose(() => {
        // The socket leaves the watchers first, so the presence updates that follow are not sent
        // to the socket that closed. In the next line, delete returns true only where it was a
        // reader, so other channels cause no update.
        for (const sockets of watchers.values()) sockets.delete(socket);
        for (const [channel, sockets] of readers) if (sockets.delete(socket)) tellPresence(channel);
      });
    },
    commands: {
      /** All messages that the relay has received. */
      readAll: command({ input: v.object({}), run: () => seen }),
      /** Delivers every message again, as a dishonest or restored relay would. */
      repeatAll: command({
        input: v.object({}),
        run: () => {
          for (const { channel, data } of seen) {
            // The new id keeps a reader from recognising the repeat by its id. These copies are
            // not stored, so they reach only the readers subscribed now.
            const again = { type: 'message', channel, id: crypto.randomUUID(), data };
            for (const reader of of(readers, channel)) reader.send(again);
          }
        },
      }),
    },
  } satisfies Backend;
}
