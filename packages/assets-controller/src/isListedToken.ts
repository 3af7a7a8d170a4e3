import type { AssetInfo } from './types';

/** Whether the token service has found a token on any list. What a contract or a push says of it has no such count. */
export function isListedToken({ aggregators, occurrences }: Pick<AssetInfo, 'aggregators' | 'occurrences'>): boolean {
  return Boolean(occurrences || aggregators?.length);
}
