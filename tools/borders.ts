import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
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
  // A wallet is also erased where no screen has been drawn.
  { name: 'reset steps', folders: ['app/tables/reset.ts'], knows: ['packages', 'ground', 'wallet'] },
  {
    name: 'frame',
    folders: ['app/navigation', 'app/tables', 'app/App.tsx', 'app/AppProviders.tsx', 'index.ts'],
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

/** Rooms that many features enter. What they show of a feature they read from the tables in `app/tables`. */
const HUBS = [
  'app/components/UI/Activity',
  'app/components/UI/Homepage',
  'app/components/UI/TokenDetails',
  'app/screens/Confirmations',
  'app/screens/Main',
  'app/screens/Send',
  'app/screens/Wallet',
  'app/screens/developer',
];

/** The rooms that a hub may import beside other hubs: what every wallet has, and pieces that belong to nobody. */
const COMMON_ROOMS = [
  'app/components/UI/AdvancedChart',
  'app/components/UI/AmountEntry',
  'app/components/UI/ComponentErrorBoundary',
  'app/components/UI/DestinationRow',
  'app/components/UI/Networks',
  'app/components/UI/NftMedia',
  'app/components/UI/NoticeScreen',
  'app/components/UI/PermissionsSummary',
  'app/components/UI/Tokens',
  'app/components/UI/TokenSecurity',
  'app/components/UI/WarningAlert',
  'app/screens/Accounts',
  'app/screens/QRScanner',
  'app/screens/WebPage',
];

/** Files beside its index.ts through which a room may be entered. */
const SIDE_DOORS = ['types', 'holder', 'routes', 'testIds', 'developer'];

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
type SourceFile = { file: string; source: string };
/** One import that leads from a room into another. */
type Passage = { from: string; to: string; file: string; specifier: string };

export function findBorderViolations({ file, source }: SourceFile): Violation[] {
  return importsOf(source).flatMap(({ specifier }) => {
    const reason = reasonAgainst({ file, specifier });
    return reason ? [{ file, specifier, reason }] : [];
  });
}

/** Each circle of rooms once, as the imports that close it. */
export function findCircles(files: SourceFile[]): Passage[][] {
  const ways = new Map<string, Map<string, Passage>>();
  for (const passage of files.flatMap(passagesOf)) {
    ways.set(passage.from, (ways.get(passage.from) ?? new Map()).set(passage.to, passage));
  }
  const circles: Passage[][] = [];
  for (const start of [...ways.keys()].sort()) {
    const circle = shortestWay({ ways, from: start, to: start });
    if (!circle) continue;
    circles.push(circle);
    ways.get(start)?.delete(circle[0]!.to);
  }
  return circles;
}

function shortestWay({ ways, from, to }: { ways: Map<string, Map<string, Passage>>; from: string; to: string }) {
  const reached = new Map<string, Passage[]>([[from, []]]);
  for (const [place, way] of reached) {
    for (const passage of ways.get(place)?.values() ?? []) {
      if (passage.to === to) return [...way, passage];
      if (!reached.has(passage.to)) reached.set(passage.to, [...way, passage]);
    }
  }
  return undefined;
}

function passagesOf({ file, source }: SourceFile): Passage[] {
  if (isTestFile(file)) return [];
  const from = placeOf(file);
  // The store's and the Engine's types name each other, as do a facility and the simulated phone. They run nothing.
  const doTypesCount = ['packages', 'screens'].includes(floorOf(file)?.name ?? '');
  return importsOf(source).flatMap(({ specifier, isType }) => {
    const target = targetOf({ file, specifier });
    if (!target || OPEN_TO_ALL.includes(target) || (isType && !doTypesCount)) return [];
    const to = placeOf(target);
    return to === from ? [] : [{ from, to, file, specifier }];
  });
}

/** A folder without a door, such as `app/util`, is a shelf: each thing on it counts as a room of its own. */
function placeOf(path: string): string {
  const room = roomOf(path);
  if (room?.hasDoor) return room.name;
  return path
    .split('/')
    .slice(0, (room?.name.split('/').length ?? 0) + 1)
    .join('/')
    .replace(/(\.web|\.production)?\.tsx?$/, '');
}

function targetOf({ file, specifier }: { file: string; specifier: string }): string | undefined {
  if (specifier.startsWith('.')) return posix.join(posix.dirname(file), specifier);
  if (specifier.startsWith('~/')) return `app/${specifier.slice(2)}`;
  return specifier.startsWith('@nembra/') ? `packages/${specifier.slice('@nembra/'.length)}` : undefined;
}

function isTestFile(file: string): boolean {
  return /\.test\.tsx?$|^app\/test\/|^packages\/test-kit\/|^(e2e|tools)\//.test(file);
}

function reasonAgainst({ file, specifier }: { file: string; specifier: string }): string | undefined {
  const isTest = isTestFile(file);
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
    return (
      floorReason({ file, target, isTest }) ??
      doorReason({ file, target, isTest }) ??
      hubReason({ file, target, isTest })
    );
  }
  if (specifier.startsWith('@nembra/')) return undefined;
  if (/^local-world(\/|$)/.test(specifier)) return isTest ? undefined : 'only tests talk to the local world directly';

  if (file.startsWith('app/') && !file.startsWith('app/platform/') && !isTest && PHONE_MODULES.test(specifier)) {
    return 'only app/platform talks to the phone';
  }
  if (specifier === '@shopify/flash-list' && file.startsWith('app/') && !file.includes('/RecycledList/')) {
    return 'long lists are a RecycledList, which a browser reads in the order in which it is drawn';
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

function hubReason({ file, target, isTest }: { file: string; target: string; isTest: boolean }): string | undefined {
  const room = roomOf(target);
  if (isTest || !HUBS.includes(placeOf(file)) || !room?.hasDoor || floorOf(target)?.name !== 'screens')
    return undefined;
  if (HUBS.includes(room.name) || COMMON_ROOMS.includes(room.name)) return undefined;
  return 'a hub knows no feature: give it a line in app/tables (a piece that belongs to nobody joins COMMON_ROOMS)';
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

export function importsOf(source: string): { specifier: string; isType: boolean }[] {
  const pattern =
    /(?:^|\n)\s*(?:import|export)\b[^'";]*?from\s*['"]([^'"]+)['"]|(?:^|\n)\s*import\s*['"]([^'"]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/g;
  return [...source.matchAll(pattern)].map((match) => ({
    specifier: match[1] ?? match[2] ?? match[3] ?? '',
    isType: /^\s*(import|export) type\b/.test(match[0]),
  }));
}

function main() {
  const files = execFileSync('git', ['ls-files', '-co', '--exclude-standard', '*.ts', '*.tsx'], { encoding: 'utf8' })
    .split('\n')
    // A file that was deleted but not yet committed so is still listed.
    .filter((file) => existsSync(file))
    .map((file) => ({ file, source: readFileSync(file, 'utf8') }));
  const violations = files.flatMap(findBorderViolations);
  for (const { file, specifier, reason } of violations) console.error(`${file}: '${specifier}': ${reason}`);
  const circles = findCircles(files);
  for (const circle of circles) {
    console.error(`rooms stand in a circle: ${circle.map(({ from }) => from).join(', ')}`);
    for (const { file, specifier } of circle) console.error(`  ${file}: '${specifier}'`);
  }
  if (violations.length + circles.length > 0) process.exitCode = 1;
  else console.log(`import borders: ${files.length} files in order`);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) main();
