import 'fake-indexeddb/auto';
import { WebSocket } from 'ws';

// Node has no localStorage without a file to keep it in.
const texts = new Map<string, string>();
const localStorage: Storage = {
  getItem: (key) => texts.get(key) ?? null,
  setItem: (key, text) => void texts.set(key, String(text)),
  removeItem: (key) => void texts.delete(key),
  key: (index) => [...texts.keys()][index] ?? null,
  clear: () => texts.clear(),
  get length() {
    return texts.size;
  },
};
// Nor has Node 20 sockets.
Object.assign(globalThis, { localStorage, WebSocket: globalThis.WebSocket ?? WebSocket });
