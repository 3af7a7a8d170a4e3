import { Geist_400Regular } from '@expo-google-fonts/geist/400Regular';
import { Geist_400Regular_Italic } from '@expo-google-fonts/geist/400Regular_Italic';
import { Geist_500Medium } from '@expo-google-fonts/geist/500Medium';
import { Geist_500Medium_Italic } from '@expo-google-fonts/geist/500Medium_Italic';
import { Geist_600SemiBold } from '@expo-google-fonts/geist/600SemiBold';
import { Geist_600SemiBold_Italic } from '@expo-google-fonts/geist/600SemiBold_Italic';
import { GeistMono_400Regular } from '@expo-google-fonts/geist-mono/400Regular';
import { GeistMono_500Medium } from '@expo-google-fonts/geist-mono/500Medium';
import { loadAsync } from 'expo-font';
import { useEffect, useState } from 'react';

const FIRST_FACES = {
  'Geist-Regular': Geist_400Regular,
  'Geist-Medium': Geist_500Medium,
  'Geist-SemiBold': Geist_600SemiBold,
  'GeistMono-Regular': GeistMono_400Regular,
};

const LATER_FACES = {
  'GeistMono-Medium': GeistMono_500Medium,
  'Geist-RegularItalic': Geist_400Regular_Italic,
  'Geist-MediumItalic': Geist_500Medium_Italic,
  'Geist-SemiBoldItalic': Geist_600SemiBold_Italic,
};

/**
 * Loads the app's font faces. True as soon as the first screen can be drawn: also when a face could not be loaded, since
 * words in another face are better than none.
 */
export function useFontFaces(): boolean {
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    let isMounted = true;
    loadAsync(FIRST_FACES)
      .catch(() => undefined)
      .then(() => {
        if (isMounted) setIsReady(true);
        return loadAsync(LATER_FACES);
      })
      .catch(() => undefined);
    return () => {
      isMounted = false;
    };
  }, []);

  return isReady;
}
