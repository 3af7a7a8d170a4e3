import { MoxelEndowments } from './permissions';

/** The global names in every Moxel's code. `moxel.request` sends a request to the wallet. */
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

/** The names that a permission adds. A sandbox knows no others. */
export const ENDOWMENT_GLOBALS: Readonly<Partial<Record<MoxelEndowments, readonly string[]>>> = Object.freeze({
  [MoxelEndowments.NetworkAccess]: ['fetch', 'Headers', 'Request', 'Response'],
  [MoxelEndowments.WebAssembly]: ['WebAssembly'],
  // Both are `{ request, on, removeListener }`: the first for one chain at a time, the second for sessions over several
  // chains.
  [MoxelEndowments.EthereumProvider]: ['ethereum', 'multichain'],
});
