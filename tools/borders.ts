import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { fileURLToPath } from 'node:url';

/** What a floor may import besides itself. A border that bites is a design question, not something to switch off. */
const FLOORS: { name: string; folders: string[]; knows: string[] }[] = [
  { name: 'packages', folders: ['packages'], knows: [] },
  {
    name: 'ground',
    folders: ['app/platform', 'app/util', 'app/constants', 'app/locales', 'app/images', 'app/animations'],
    knows: ['packages'],
  },
  { name: 'component library', folders: ['app/component-library'], knows: ['packages', 'ground'] },
  {
    name: 'wallet',
    folders: ['app/core', 'app/store', 'app/reducers', 'app/actions', 'app/selectors'],
    knows: ['packages', 'ground'],
  },
  {
    name: 'screens',
    folders: ['app/screens', 'app/components', 'app/hooks', 'app/contexts'],
    knows: ['packages', 'ground', 'component library', 'wallet'],
  },
  {
    name: 'frame',
    folders: ['app/navigation', 'app/App.tsx', 'app/AppProviders.tsx', 'index.ts'],
    knows: ['packages', 'ground', 'component library', 'wallet', 'screens'],
  },
  { name: 'local world', folders: ['local'], knows: ['packages'] },
];

/** Types and holders that carry nothing with them, so every floor of the app may import them. */
const OPEN_TO_ALL = [
  'app/navigation/routes',
  'app/navigation/NavigationHolder',
  'app/core/Engine/holder',
  'app/core/redux/ReduxService',
];

/** Files beside its index.ts through which a room may be entered. */
const SIDE_DOORS = ['types', 'holder', 'routes', 'testIds'];

/** Rooms: a relative import may not leave them, and a foreign one enters by the door. The first match counts. */
const ROOMS: { pattern: RegExp; hasDoor: boolean; name?: string }[] = [
  { pattern: /^packages\/[^/]+/, hasDoor: true },
  { pattern: /^app\/components\/UI\/[^/]+/, hasDoor: true },
  { pattern: /^app\/screens\/[^/]+/, hasDoor: true },
  { pattern: /^app\/platform\/[^/]+/, hasDoor: true },
  { pattern: /^app\/core\/[^/]+/, hasDoor: true },
  { pattern: /^app\/[^/]+(?=\/)/, hasDoor: false },
  { pattern: /^app/, hasDoor: false },
  { pattern: /^local/, hasDoor: false },
  { pattern: /^(e2e|tools)/, hasDoor: false, name: 'workshop' },
];

const PHONE_MODULES =
  /^(expo-(?!font$|splash-screen$|asset$|modules-core$)|react-native-(keychain|mmkv|quick-|nitro|view-shot)|@react-native-community\/)/;
const DRAWING_MODULES = /^(react|react-dom|react-native|expo)(\/|$|-)|^@react-navigation\/|^@shopify\//;

export type Violation = { file: string; specifier: string; reason: string };

export function findBorderViolations({ file, source }: { file: string; source: string }): Violation[] {
  return importsOf(source).flatMap((specifier) => {
    const reason = reasonAgainst({ file, specifier });
    return reason ? [{ file, specifier, reason }] : [];
  });
}

function reasonAgainst({ file, specifier }: { file: string; specifier: string }): string | undefined {
  const isTest = /\.test\.tsx?$|^app\/test\/|^packages\/test-kit\/|^(e2e|tools)\//.test(file);
  if (/^@nembra\/[^/]+\//.test(specifier)) return 'enter a package by its door, @nembra/<name>';

  if (specifier.startsWith('.')) {
    const target = posix.join(posix.dirname(file), specifier);
    const home = roomOf(file);
    return home && roomOf(target)?.name !== home.name
      ? 'a relative import stays in its room: use ~/ or @nembra/'
      : undefined;
  }
  if (specifier.startsWith('~/')) {
    const target = `app/${specifier.slice(2)}`;
    if (OPEN_TO_ALL.includes(target)) return undefined;
    return floorReason({ file, target, isTest }) ?? doorReason({ file, target, isTest });
  }
  if (specifier.startsWith('@nembra/')) return undefined;
  if (/^local-world(\/|$)/.test(specifier)) return isTest ? undefined : 'only tests talk to the local world directly';

  if (file.startsWith('app/') && !file.startsWith('app/platform/') && !isTest && PHONE_MODULES.test(specifier)) {
    return 'only app/platform talks to the phone';
  }
  if (/^packages\/(?!design-system\/)/.test(file) && !isTest && DRAWING_MODULES.test(specifier)) {
    return 'packages are headless: no React, no Expo';
  }
  return undefined;
}

function floorReason({ file, target, isTest }: { file: string; target: string; isTest: boolean }): string | undefined {
  if (isTest) return undefined;
  const from = floorOf(file);
  const to = floorOf(target);
  if (!from || !to || from === to || from.knows.includes(to.name)) return undefined;
  return `the ${from.name} floor may not know the ${to.name} floor`;
}

function doorReason({ file, target, isTest }: { file: string; target: string; isTest: boolean }): string | undefined {
  const home = roomOf(file);
  const room = roomOf(target);
  if (!room?.hasDoor || room.name === home?.name) return undefined;
  const inner = target.slice(room.name.length + 1);
  if (inner === '' || SIDE_DOORS.includes(inner) || isTest) return undefined;
  return `enter ${room.name} by its door`;
}

function floorOf(path: string) {
  return FLOORS.find(({ folders }) => folders.some((folder) => path === folder || path.startsWith(`${folder}/`)));
}

function roomOf(path: string): { name: string; hasDoor: boolean } | undefined {
  for (const { pattern, hasDoor, name } of ROOMS) {
    const found = path.match(pattern)?.[0];
    if (found) return { name: name ?? found, hasDoor };
  }
  return undefined;
}

function importsOf(source: string): string[] {
  const pattern =
    /(?:^|\n)\s*(?:import|export)\b[^'";]*?from\s*['"]([^'"]+)['"]|(?:^|\n)\s*import\s*['"]([^'"]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/g;
  return [...source.matchAll(pattern)].map((match) => match[1] ?? match[2] ?? match[3] ?? '');
}

function main() {
  const files = execFileSync('git', ['ls-files', '-co', '--exclude-standard', '*.ts', '*.tsx'], { encoding: 'utf8' })
    .split('\n')
    .filter(Boolean);
  const violations = files.flatMap((file) => {
    try {
      return findBorderViolations({ file, source: readFileSync(file, 'utf8') });
    } catch {
      return []; // A file that was deleted but not yet committed so.
    }
  });
  for (const { file, specifier, reason } of violations) console.error(`${file}: '${specifier}': ${reason}`);
  if (violations.length > 0) process.exitCode = 1;
  else console.log(`import borders: ${files.length} files in order`);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) main();
