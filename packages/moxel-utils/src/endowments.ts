import { MoxelEndowments } from './permissions';

/** The global names that every Moxel's code finds. `moxel.request` asks the wallet. */
export const DEFAULT_ENDOWMENTS: readonly string[] = Object.freeze([
  'isSecureContext',
  'Intl',
  'Date',
  'Math',
  'URL',
  'URLSearchParams',
  'Float32Array',
  'Float64Array',
  'TextEncoder',
  'TextDecoder',
  'AbortController',
  'AbortSignal',
  'atob',
  'btoa',
  'setTimeout',
  'clearTimeout',
  'setInterval',
  'clearInterval',
  'queueMicrotask',
  'crypto',
  'console',
  'moxel',
]);

/** The names that a permission adds. A sandbox knows these and no others. */
export const ENDOWMENT_GLOBALS: Readonly<Partial<Record<MoxelEndowments, readonly string[]>>> = Object.freeze({
  [MoxelEndowments.NetworkAccess]: ['fetch', 'Headers', 'Request', 'Response'],
  [MoxelEndowments.WebAssembly]: ['WebAssembly'],
  // Both are `{ request, on, removeListener }`: one chain at a time, and sessions over several.
  [MoxelEndowments.EthereumProvider]: ['ethereum', 'multichain'],
});
