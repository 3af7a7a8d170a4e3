import { useState } from 'react';
import { createRotatingSet } from './createRotatingSet';

type Source = { uri?: string };

const failedUris = createRotatingSet();

/** Tries the URLs of an image until one loads. URLs that have failed anywhere in the app are skipped. */
export function useSmartImageFallback(sources: readonly Source[]): {
  source: Source | undefined;
  onError: () => void;
  uniqueSourceImageKey: string;
} {
  const identity = sources.map(({ uri }) => uri ?? '').join('\0');
  const begin = () => ({ identity, index: 0, candidates: sources.filter(({ uri }) => uri && !failedUris.has(uri)) });
  const [kept, setWalk] = useState(begin);
  // A recycled row receives the images of another token.
  const walk = kept.identity === identity ? kept : begin();
  if (walk !== kept) setWalk(walk);

  const { index, candidates } = walk;
  const source = candidates[index] ?? sources.at(-1);
  return {
    source,
    uniqueSourceImageKey: `${source?.uri}-${index}`,
    onError() {
      if (source?.uri) failedUris.add(source.uri);
      if (index < candidates.length - 1) setWalk({ ...walk, index: index + 1 });
    },
  };
}
