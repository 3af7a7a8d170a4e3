import type { FaceAsset } from './faces';

export async function loadFaces(faces: Record<string, FaceAsset>): Promise<void> {
  await Promise.all(
    Object.entries(faces).map(async ([name, asset]) => {
      const uri = typeof asset === 'object' ? asset.uri : String(asset);
      document.fonts.add(await new FontFace(name, `url(${JSON.stringify(uri)})`).load());
    }),
  );
}
