import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type { Socket } from '../backends/backend';
import { parseBody, toPayload } from '../http';
import type { OpenLine } from './OpenLine';

export type Upgrade = { message: IncomingMessage; connection: Duplex; head: Buffer };

// Pings are answered by hand, because a silent connection must not answer them.
const server = new WebSocketServer({ noServer: true, clientTracking: false, autoPong: false });

/** Gives the stand-in its web socket before the handshake, so that it can refuse and misses no message. */
export async function acceptSocket({ upgrade, line, take, record }: Acceptance): Promise<void> {
  const { message, connection, head } = upgrade;
  const listeners: Parameters<Socket['onMessage']>[0][] = [];
  let open: (peer: WebSocket) => void;
  const opened = new Promise<WebSocket>((resolve) => {
    open = resolve;
  });

  await take({
    send(value) {
      const payload = toPayload(value);
      void line.send(Buffer.from(payload), () => void opened.then((peer) => peer.send(payload)));
    },
    close: (code, reason) =>
      void line.send(Buffer.alloc(0), () => void opened.then((peer) => peer.close(code, reason))),
    onMessage: (listener) => void listeners.push(listener),
    onClose: (listener) => void (connection.closed ? listener() : connection.once('close', listener)),
  });

  server.handleUpgrade(message, connection, head, (peer) => {
    let heard: Promise<void> = Promise.resolve();
    peer.on('error', line.cut);
    peer.on('ping', (bytes) => void line.send(bytes, () => peer.pong(bytes)));
    peer.on('message', (bytes: Buffer, isBinary) => {
      const received = isBinary ? bytes : parseBody(bytes);
      record(received);
      if (!line.survives(bytes) || line.scenarioFor(bytes) === 'silent') return;
      heard = heard
        .then(async () => {
          for (const listener of listeners) await listener(received);
        })
        .catch((error) => {
          console.error(error);
          peer.close(1011, 'The stand-in has failed');
        });
    });
    open(peer);
  });
}

type Acceptance = {
  upgrade: Upgrade;
  line: OpenLine;
  take(socket: Socket): void | Promise<void>;
  record(message: unknown): void;
};
