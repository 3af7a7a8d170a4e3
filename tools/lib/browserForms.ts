import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Sources of a phone bundle that only a browser may have: code that acts as a phone there would be a hole on a real one. */
export function findBrowserForms(folder: string): string[] {
  const maps = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.map'));
  if (maps.length === 0) throw new Error(`no source map in ${folder}, so its contents cannot be checked`);
  return maps.flatMap((name) => {
    const sources: string[] = JSON.parse(readFileSync(join(folder, name), 'utf8')).sources;
    return sources.filter(
      (source) =>
        // A library may name files so that it imports on every platform.
        (/\.web\.[jt]sx?$/.test(source) && !source.includes('node_modules/')) ||
        /node_modules\/(react-dom|react-native-web)\//.test(source) ||
        source.includes('/simulated-phone/'),
    );
  });
}
