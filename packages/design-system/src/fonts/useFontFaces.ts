import { useEffect, useState } from 'react';
import { LATER_FACES } from './faces';
import { loadFaces } from './loadFaces';
import { loadFirstFaces } from './loadFirstFaces';

/** Loads the app's fonts. Returns true once the first screen can be drawn. */
export function useFontFaces(): boolean {
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    let isMounted = true;
    loadFirstFaces()
      .then(() => {
        if (isMounted) setIsReady(true);
        return loadFaces(LATER_FACES);
      })
      .catch(() => undefined);
    return () => {
      isMounted = false;
    };
  }, []);

  return isReady;
}
