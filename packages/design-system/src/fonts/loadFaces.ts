import { type FontSource, loadAsync } from 'expo-font';
import type { FaceAsset } from './faces';

export function loadFaces(faces: Record<string, FaceAsset>): Promise<void> {
  return loadAsync(faces as Record<string, FontSource>);
}
