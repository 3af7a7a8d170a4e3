import { useState } from 'react';
import { useSelector } from 'react-redux';
import { selectIsOffline } from '~/selectors/connectivityController';
import { createRotatingSet } from './createRotatingSet';

type Source = { uri?: string };

const failedUris = createRotatingSet();

/**
 * Tries the URLs of an image until one loads. URLs that have failed anywhere in the app are skipped, except those that
 * failed while the phone was offline.
 */
export function useSmartImageFallback(sources: readonly Source[]): {
  source: Source | undefined;
  onError: () => void;
  uniqueSourceImageKey: string;
  /** The image's `key`. It changes when the phone is online again after an image has failed offline. */
  attempt: number;
} {
  const isOffline = useSelector(selectIsOffline);
  const [{ attempt, hasFailedOffline }, setAttempt] = useState({ attempt: 0, hasFailedOffline: false });
  const identity = sources.map(({ uri }) => uri ?? '').join('\0');
  const begin = () => ({ identity, index: 0, candidates: sources.filter(({ uri }) => uri && !failedUris.has(uri)) });
  const [kept, setWalk] = useState(begin);
  const isAgain = hasFailedOffline && !isOffline;
  // A recycled row receives the images of another token.
  const walk = kept.identity === identity && !isAgain ? kept : begin();
  if (walk !== kept) setWalk(walk);
  if (isAgain) setAttempt({ attempt: attempt + 1, hasFailedOffline: false });

  const { index, candidates } = walk;
  const source = candidates[index] ?? sources.at(-1);
  return {
    source,
    uniqueSourceImageKey: `${source?.uri}-${index}`,
    attempt,
    onError() {
      if (isOffline) setAttempt({ attempt, hasFailedOffline: true });
      else if (source?.uri) failedUris.add(source.uri);
      if (index < candidates.length - 1) setWalk({ ...walk, index: index + 1 });
    },
  };
}
