import type { Clock } from './Clock';

type Done = (isFinished: boolean) => void;
type Shared = { value: unknown };

/** A value on its way to another one. */
class Motion {
  constructor(
    readonly target: unknown,
    readonly ms: number,
    readonly done: Done | undefined,
  ) {}
}

/**
 * Simulates the phone's UI thread, on which the libraries animate: an animated value arrives when its time is up, and
 * its callbacks run. Returns replacements for the exports of each library.
 */
export function createAnimations(clock: Clock, createObject: () => object) {
  const running = new WeakMap<Shared, { timer: number; motion: Motion }>();
  const stop = (shared: Shared) => {
    const current = running.get(shared);
    if (!current) return;
    clock.cancel(current.timer);
    running.delete(shared);
    current.motion.done?.(false);
  };

  const createShared = (value: unknown): Shared => {
    const shared = createObject() as Shared;
    const move = (next: unknown) => {
      stop(shared);
      if (!(next instanceof Motion)) {
        value = next;
        return;
      }
      const arrive = () => {
        running.delete(shared);
        value = next.target;
        next.done?.(true);
      };
      running.set(shared, { timer: clock.later(arrive, next.ms), motion: next });
    };
    const get = () => value;
    return Object.defineProperties(shared, {
      value: { enumerable: true, get, set: move },
      get: { value: get },
      set: { value: move },
    });
  };

  const sharedByOriginal = new WeakMap<object, Shared>();
  return {
    reanimated: (original: { useSharedValue(value: unknown): object }) => ({
      useSharedValue(initial: unknown) {
        const kept = original.useSharedValue(0);
        const shared = sharedByOriginal.get(kept) ?? createShared(initial);
        sharedByOriginal.set(kept, shared);
        return shared;
      },
      useAnimatedStyle: () => ({}),
      useAnimatedScrollHandler: () => () => undefined,
      useDerivedValue: (derive: () => unknown) => createShared(derive()),
      withTiming: (target: unknown, { duration = 300 } = {}, done?: Done) => new Motion(target, duration, done),
      withSpring: (target: unknown, _config?: object, done?: Done) => new Motion(target, 500, done),
      withDelay: (ms: number, { target, ms: ownMs, done }: Motion) => new Motion(target, ms + ownMs, done),
      cancelAnimation: stop,
    }),
    worklets: {
      scheduleOnRN: (work: (...args: unknown[]) => void, ...args: unknown[]) => void clock.later(work, 0, ...args),
    },
  };
}
