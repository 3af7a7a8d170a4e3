import { vi } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { analytics } from '~/util/analytics';

/**
 * Records the log and the analytics events. `find` then lists the places that contain a secret in plain text: a file,
 * the fast storage, the store, the log or an event.
 *
 *     const leaks = watchForSecrets();
 *     await runTheFlow();
 *     expect(await leaks.find({ phrase, password, privateKey })).toEqual([]);
 */
export function watchForSecrets() {
  const heard: { place: string; text: string }[] = [];
  for (const level of ['log', 'info', 'warn', 'error', 'debug'] as const) {
    vi.spyOn(console, level).mockImplementation((...values: unknown[]) => {
      heard.push({ place: 'the log', text: toText(values) });
    });
  }
  const { trackEvent, identify } = analytics;
  vi.spyOn(analytics, 'trackEvent').mockImplementation((event) => {
    heard.push({ place: 'an analytics event', text: toText(event) });
    trackEvent(event);
  });
  vi.spyOn(analytics, 'identify').mockImplementation((traits) => {
    heard.push({ place: 'the analytics traits', text: toText(traits) });
    identify(traits);
  });

  return {
    async find(secrets: Record<string, string>): Promise<string[]> {
      const places = [...heard, { place: 'the store', text: toText(ReduxService.store.getState()) }];
      for (const name of await fileStorage.list()) {
        places.push({ place: `the file ${name}`, text: (await fileStorage.read(name)) ?? '' });
      }
      // In the browser, all fast storages share `localStorage`.
      for (let index = 0; index < localStorage.length; index++) {
        const key = localStorage.key(index) ?? '';
        places.push({ place: `the fast storage's ${key}`, text: localStorage.getItem(key) ?? '' });
      }
      const found = places.flatMap(({ place, text }) =>
        Object.entries(secrets).flatMap(([secret, value]) => (holds(text, value) ? [`${secret} in ${place}`] : [])),
      );
      return [...new Set(found)];
    },
  };
}

function holds(text: string, secret: string): boolean {
  const written = text.toLowerCase();
  const bytes = new TextEncoder().encode(secret);
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  // Compare only the words, because a recovery phrase is also leaked as a list or with other separators.
  const words = (value: string) => value.toLowerCase().replace(/[^\p{L}\p{N}]+/gu, ' ');
  return (
    written.includes(secret.toLowerCase()) ||
    words(text).includes(words(secret).trim()) ||
    written.includes(hex) ||
    text.includes(btoa(String.fromCharCode(...bytes)).replace(/.{0,2}=*$/, '')) ||
    written.includes(bytes.join(','))
  );
}

function toText(value: unknown): string {
  const seen = new WeakSet<object>();
  return (
    JSON.stringify(value, (_, item: unknown) => {
      if (typeof item === 'bigint') return item.toString();
      if (typeof item !== 'object' || item === null) return item;
      if (seen.has(item)) return undefined;
      seen.add(item);
      if (item instanceof Uint8Array) return [...item];
      // `JSON.stringify` skips an error's message and stack, which are not enumerable.
      if (item instanceof Error) return { ...item, message: item.message, stack: item.stack, cause: item.cause };
      return item;
    }) ?? ''
  );
}
