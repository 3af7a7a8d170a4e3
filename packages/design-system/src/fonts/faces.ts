import geistRegular from '@expo-google-fonts/geist/400Regular/Geist_400Regular.ttf';
import geistRegularItalic from '@expo-google-fonts/geist/400Regular_Italic/Geist_400Regular_Italic.ttf';
import geistMedium from '@expo-google-fonts/geist/500Medium/Geist_500Medium.ttf';
import geistMediumItalic from '@expo-google-fonts/geist/500Medium_Italic/Geist_500Medium_Italic.ttf';
import geistSemiBold from '@expo-google-fonts/geist/600SemiBold/Geist_600SemiBold.ttf';
import geistSemiBoldItalic from '@expo-google-fonts/geist/600SemiBold_Italic/Geist_600SemiBold_Italic.ttf';
import monoRegular from '@expo-google-fonts/geist-mono/400Regular/GeistMono_400Regular.ttf';
import monoMedium from '@expo-google-fonts/geist-mono/500Medium/GeistMono_500Medium.ttf';

export type FaceAsset = typeof geistRegular;

/** The fonts that must be loaded before the first screen is drawn. */
export const FIRST_FACES: Record<string, FaceAsset> = {
  'Geist-Regular': geistRegular,
  'Geist-Medium': geistMedium,
  'Geist-SemiBold': geistSemiBold,
  'GeistMono-Regular': monoRegular,
};

export const LATER_FACES: Record<string, FaceAsset> = {
  'GeistMono-Medium': monoMedium,
  'Geist-RegularItalic': geistRegularItalic,
  'Geist-MediumItalic': geistMediumItalic,
  'Geist-SemiBoldItalic': geistSemiBoldItalic,
};
