import { useEffect, useState } from 'react';
import { FIRST_FACES, LATER_FACES } from './faces';
import { loadFaces } from './loadFaces';

/**
 * Loads the app's font faces. True as soon as the first screen can be drawn: also when a face could not be loaded, since
 * words in another face are better than none.
 */
export function useFontFaces(): boolean {
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    let isMounted = true;
    loadFaces(FIRST_FACES)
      .catch(() => undefined)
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
