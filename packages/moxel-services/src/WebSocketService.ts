/*
 * Opens web sockets for Moxels and hands what arrives on them to the owning Moxel as a handler
 * request. One map holds the connections of the different Moxels under random ids, so the public
 * calls also take a Moxel id, and a connection of another Moxel counts as absent. A connection
 * enters the map before its socket opens. It leaves when the socket closes, when opening fails,
 * when its Moxel closes it, or when the Moxel is installed, updated, uninstalled or terminated.
 */
import { withTimeLimit } from '@nembra/controller-host';
import { HandlerType, logError, type WebSocketConnection, type WebSocketServiceMethods } from '@nembra/moxel-utils';
import { type Json, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import type { WebSocketServiceMessenger } from './types';

type Connection = WebSocketConnection & { moxelId: string; socket: WebSocket };

const OPEN_LIMIT_MS = 30_000;
const MOST_CONNECTIONS = 20;
/**
 * By default, a phone sends the cookies of the user's web pages and the site's own origin with every socket. With this
 * origin, the site can see that the connection does not come from the user's pages.
 */
const FROM_NOWHERE = { headers: { origin: 'null' } };

/** Keeps the Moxels' web sockets, and passes each Moxel the messages of its own connections. */
export class WebSocketService implements WebSocketServiceMethods {
  readonly name = 'WebSocketService';
  readonly #messenger: WebSocketServiceMessenger;
  readonly #connections = new Map<string, Connection>();

  constructor({ messenger }: { messenger: WebSocketServiceMessenger }) {
    this.#messenger = messenger;
    messenger.registerMethodActionHandlers(this, ['open', 'close', 'sendMessage', 'getAll']);
    const closeAll = ({ id }: { id: string }) => this.#closeAll(id);
    messenger.subscribe('MoxelController:moxelInstalled', closeAll);
    messenger.subscribe('MoxelController:moxelUpdated', closeAll);
    messenger.subscribe('MoxelController:moxelUninstalled', closeAll);
    // Otherwise every message would start the terminated Moxel again.
    messenger.subscribe('MoxelController:moxelTerminated', closeAll);
  }

  async open(moxelId: string, url: string, protocols: string[] = []): Promise<string> {
    // Sockets that are still opening count too, because the connection is stored before the first
    // await. With 20 stored, the next call throws before a socket is made.
    if (this.getAll(moxelId).length >= MOST_CONNECTIONS) {
      throw rpcErrors.limitExceeded('The Moxel has too many connections.');
    }
    const id = crypto.randomUUID();
    const socket: WebSocket = Reflect.construct(WebSocket, [url, protocols, FROM_NOWHERE]);
    // Lets onmessage read the bytes at once; a Blob could only be read asynchronously.
    socket.binaryType = 'arraybuffer';
    const connection: Connection = { id, url, protocols, isOpen: false, moxelId, socket };
    this.#connections.set(id, connection);
    const opened = new Promise<void>((resolve, reject) => {
      socket.onopen = () => {
        connection.isOpen = true;
        resolve();
      };
      // Before the socket has opened, the caller of open gets the error and the Moxel gets no
      // close event. After that the promise is already settled, so the reject does nothing and the
      // event is the only news.
      socket.onclose = ({ code, reason, wasClean }) => {
        this.#connections.delete(id);
        if (connection.isOpen) this.#tell(moxelId, { type: 'close', id, code, reason, wasClean: Boolean(wasClean) });
        reject(rpcErrors.resourceUnavailable('The connection could not be opened.'));
      };
    });
    socket.onmessage = ({ data }) => {
      // The event must be JSON, so bytes become plain numbers: a buffer with the bytes 1 and 255
      // is sent as [1, 255].
      const message = typeof data === 'string' ? data : [...new Uint8Array(data as ArrayBuffer)];
      this.#tell(moxelId, { type: 'message', id, message });
    };
    try {
      await withTimeLimit(opened, OPEN_LIMIT_MS, () => {
        throw rpcErrors.resourceUnavailable('The connection did not open in time.');
      });
    } catch (error) {
      // Needed after a timeout, when the socket may still be connecting. If onclose has already
      // run, the entry is gone and deleting it again does nothing.
      this.#end(connection);
      throw error;
    }
    return id;
  }

  close(moxelId: string, id: string): void {
    this.#end(this.#get(moxelId, id));
  }

  async sendMessage(moxelId: string, id: string, message: string | number[]): Promise<void> {
    const { socket, isOpen } = this.#get(moxelId, id);
    // A standard socket throws its own error when it is used while still connecting; this check
    // gives the Moxel an RPC error instead.
    if (!isOpen) throw rpcErrors.resourceUnavailable('The connection is not open.');
    socket.send(typeof message === 'string' ? message : Uint8Array.from(message));
  }

  getAll(moxelId: string): WebSocketConnection[] {
    return [...this.#connections.values()]
      .filter((connection) => connection.moxelId === moxelId)
      .map(({ id, url, protocols, isOpen }) => ({ id, url, protocols, isOpen }));
  }

  destroy(): void {
    for (const connection of [...this.#connections.values()]) this.#end(connection);
  }

  #get(moxelId: string, id: string): Connection {
    const connection = this.#connections.get(id);
    // An unknown id and an id of another Moxel give the same error, so a Moxel cannot find out
    // which ids others hold.
    if (connection?.moxelId !== moxelId) throw rpcErrors.invalidParams(`There is no connection "${id}".`);
    return connection;
  }

  #closeAll(moxelId: string): void {
    // getAll returns a new array and nothing here awaits, so each id is still in the map when its
    // turn comes.
    for (const { id } of this.getAll(moxelId)) this.#end(this.#connections.get(id)!);
  }

  /** The Moxel has closed the connection or was stopped, so it gets no more events for it. */
  #end({ id, socket }: Connection): void {
    this.#connections.delete(id);
    socket.onmessage = null;
    socket.onclose = null;
    socket.close();
  }

  /**
   * Does not wait for the Moxel. A failed delivery is logged and leaves the socket open.
   */
  #tell(moxelId: string, event: Record<string, Json>): void {
    const handler = HandlerType.OnWebSocketEvent;
    const request = { method: handler, params: event };
    this.#messenger
      .call('MoxelController:handleRequest', { moxelId, origin: ORIGIN_NEMBRA, handler, request })
      .catch((error) => logError(`Moxel "${moxelId}" has failed to hear its connection.`, error));
  }
}
