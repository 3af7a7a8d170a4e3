import { isObject } from '@nembra/primitives';
import { ObjectStream, pipeline } from './ObjectStream';

export type Multiplexer = {
  /** The named stream inside. Messages for a name that nobody has asked for are dropped. */
  createStream(name: string): ObjectStream;
};

/** Carries several streams over one, as messages `{ name, data }`. All end with the one, which ends with `destroy`. */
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
