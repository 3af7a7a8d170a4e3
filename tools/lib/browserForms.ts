import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Finds browser code in a phone's bundle. That code simulates a phone, which would be a security hole on a real one.
 */
export function findBrowserForms(folder: string): string[] {
  const maps = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.map'));
  if (maps.length === 0) throw new Error(`no source map in ${folder}, so its contents cannot be checked`);
  return maps.flatMap((name) => {
    const sources: string[] = JSON.parse(readFileSync(join(folder, name), 'utf8')).sources;
    return sources.filter(
      (source) =>
        // Libraries may import files with such names on every platform.
        (/\.web\.[jt]sx?$/.test(source) && !source.includes('node_modules/')) ||
        /node_modules\/(react-dom|react-native-web)\//.test(source) ||
        source.includes('/simulated-phone/'),
    );
  });
}
