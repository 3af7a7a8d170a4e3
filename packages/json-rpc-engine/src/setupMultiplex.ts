import { isObject } from '@nembra/primitives';
import { ObjectStream, pipeline } from './ObjectStream';

export type Multiplexer = {
  /** Creates the inner stream of this name. Messages for other names are dropped. */
  createStream(name: string): ObjectStream;
};

/**
 * Transports several streams over one, as messages `{ name, data }`. All end with the outer stream; `destroy` ends
 * it.
 */
export function setupMultiplex(stream: ObjectStream, onEnd: (error?: unknown) => void = () => undefined): Multiplexer {
  const inner = new Map<string, { stream: ObjectStream; deliver(data: unknown): void }>();
  const incoming = new ObjectStream({
    write(message) {
      if (isObject(message) && typeof message.name === 'string') inner.get(message.name)?.deliver(message.data);
    },
    destroy() {
      for (const { stream: one } of inner.values()) one.destroy();
    },
  });
  pipeline([stream, incoming], onEnd);

  return {
    createStream(name) {
      const one = new ObjectStream({ write: (data) => stream.write({ name, data }) });
      inner.set(name, { stream: one, deliver: one.push });
      return one;
    },
  };
}
