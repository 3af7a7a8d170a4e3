/*
 * Checks which file may import what, and finds folders that import each other in a circle.
 * importsOf takes the specifiers out of the source text. reasonAgainst then judges each one alone
 * by layer, entry file and host, while findCircles joins the imports of all files into a graph of
 * places. Everything works on paths relative to the root of the repository, with forward slashes,
 * and the tables at the top hold the rules. Run directly, it checks the files that git knows or
 * would add, and fails the process if it finds anything.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The layers, and what each may import besides itself. A refused import is a design question, not a rule to switch off. */
const LAYERS: { name: string; folders: string[]; knows: string[] }[] = [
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
  // A wallet can also be erased while no screen has been drawn.
  { name: 'reset steps', folders: ['app/tables/reset.ts'], knows: ['packages', 'ground', 'wallet'] },
  {
    name: 'navigation and tables',
    folders: ['app/navigation', 'app/tables', 'app/App.tsx', 'app/AppProviders.tsx', 'index.ts'],
    knows: ['packages', 'ground', 'component library', 'wallet', 'screens'],
  },
  { name: 'local back ends', folders: ['local'], knows: ['packages'] },
];

/** Types and holders that import nothing themselves, so every layer of the app may import them. */
const OPEN_TO_ALL = [
  'app/navigation/routes',
  'app/navigation/NavigationHolder',
  'app/core/Engine/holder',
  'app/core/redux/ReduxService',
];

/** Host screens show pieces of many features, and read them from the tables in `app/tables` instead of importing them. */
const HOSTS = [
  'app/components/UI/Activity',
  'app/components/UI/Homepage',
  'app/components/UI/TokenDetails',
  'app/screens/Confirmations',
  'app/screens/Main',
  'app/screens/Send',
  'app/screens/Wallet',
  'app/screens/developer',
];

/** What a host screen may import beside other hosts: screens that every wallet has, and pieces of no single feature. */
const SHARED_FOLDERS = [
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

/** Files beside its index.ts that others may import from a feature folder. */
const MORE_ENTRIES = ['types', 'holder', 'routes', 'testIds', 'developer'];

/** A relative import may not leave these folders, and others import from their entry files. The first match counts. */
const FOLDERS: { pattern: RegExp; hasEntry: boolean; name?: string }[] = [
  { pattern: /^packages\/[^/]+/, hasEntry: true },
  { pattern: /^app\/components\/UI\/[^/]+/, hasEntry: true },
  { pattern: /^app\/screens\/[^/]+/, hasEntry: true },
  { pattern: /^app\/platform\/[^/]+/, hasEntry: true },
  { pattern: /^app\/core\/[^/]+/, hasEntry: true },
  { pattern: /^app\/[^/]+(?=\/)/, hasEntry: false },
  { pattern: /^app/, hasEntry: false },
  { pattern: /^local/, hasEntry: false },
  { pattern: /^(e2e|tools)/, hasEntry: false, name: 'workshop' },
];

/**
 * The lookahead exempts four expo modules by their exact names, so a path inside one of them, such
 * as expo-font/x, still matches. Plain `expo` and `react-native` do not match.
 */
const PHONE_MODULES =
  /^(expo-(?!font$|splash-screen$|asset$|modules-core$)|react-native-(keychain|mmkv|quick-|nitro|view-shot)|@react-native-community\/)/;
/**
 * The hyphen in the group covers whole families: react-redux and expo-clipboard match as well as
 * react/jsx-runtime.
 */
const DRAWING_MODULES = /^(react|react-dom|react-native|expo)(\/|$|-)|^@react-navigation\/|^@shopify\//;

/**
 * Specifier and reason are printed as they are, so a reason should tell the reader what to do
 * instead.
 */
export type Violation = { file: string; specifier: string; reason: string };
type SourceFile = { file: string; source: string };
/** One import that leads from a folder into another. */
type Passage = { from: string; to: string; file: string; specifier: string };

export function findBorderViolations({ file, source }: SourceFile): Violation[] {
  return importsOf(source).flatMap(({ specifier }) => {
    const reason = reasonAgainst({ file, specifier });
    return reason ? [{ file, specifier, reason }] : [];
  });
}

/** Finds circular imports between folders. Returns each circle once, as its imports. */
export function findCircles(files: SourceFile[]): Passage[][] {
  // Maps a place to the places it imports from, each with one import as proof. If several files
  // make the same passage, the last one read is kept.
  const ways = new Map<string, Map<string, Passage>>();
  for (const passage of files.flatMap(passagesOf)) {
    ways.set(passage.from, (ways.get(passage.from) ?? new Map()).set(passage.to, passage));
  }
  const circles: Passage[][] = [];
  // Sorted, so that the search starts from the same places in the same order however the files are
  // listed.
  for (const start of [...ways.keys()].sort()) {
    const circle = shortestWay({ ways, from: start, to: start });
    if (!circle) continue;
    circles.push(circle);
    // Cuts the circle at its first import, so that it is not found again from its other places.
    // For A to B to A, the search from A finds it and removes A to B. The search from B then
    // reaches A and finds no way on.
    ways.get(start)?.delete(circle[0]!.to);
  }
  return circles;
}

function shortestWay({ ways, from, to }: { ways: Map<string, Map<string, Passage>>; from: string; to: string }) {
  // Serves as both the list of visited places and the queue. A Map's iteration also visits entries
  // added during the loop, in order of insertion, so nearer places come first and the first way
  // found is a shortest one.
  const reached = new Map<string, Passage[]>([[from, []]]);
  for (const [place, way] of reached) {
    for (const passage of ways.get(place)?.values() ?? []) {
      // Checked before `reached`, since in a search for a circle the goal is the start, which is
      // in the map from the beginning.
      if (passage.to === to) return [...way, passage];
      if (!reached.has(passage.to)) reached.set(passage.to, [...way, passage]);
    }
  }
  return undefined;
}

function passagesOf({ file, source }: SourceFile): Passage[] {
  // Tests may import from anywhere without closing a circle, as nothing in the app waits for them.
  if (isTestFile(file)) return [];
  const from = placeOf(file);
  // Elsewhere, types may refer to each other, as those of the store and the Engine do: importing them runs nothing.
  const doTypesCount = ['packages', 'screens'].includes(layerOf(file)?.name ?? '');
  return importsOf(source).flatMap(({ specifier, isType }) => {
    const target = targetOf({ file, specifier });
    // Leaves out modules from elsewhere, the targets open to all, and types where they do not
    // count.
    if (!target || OPEN_TO_ALL.includes(target) || (isType && !doTypesCount)) return [];
    const to = placeOf(target);
    return to === from ? [] : [{ from, to, file, specifier }];
  });
}

/** In a folder without an entry file, such as `app/util`, each thing counts as a folder of its own. */
function placeOf(path: string): string {
  // For example, app/screens/A/x/b.ts gives app/screens/A, because that folder has an entry file.
  // app/util/a/b.ts gives app/util/a, one part more than its folder app/util. Endings are cut, so
  // app/hooks/useC.web.ts and an import of '~/hooks/useC' meet at the same place.
  const folder = folderOf(path);
  if (folder?.hasEntry) return folder.name;
  return path
    .split('/')
    .slice(0, (folder?.name.split('/').length ?? 0) + 1)
    .join('/')
    .replace(/(\.web|\.production)?\.tsx?$/, '');
}

function targetOf({ file, specifier }: { file: string; specifier: string }): string | undefined {
  // From app/util/a/a.ts, '../b' becomes app/util/b. Targets carry no file ending unless the
  // specifier has one.
  if (specifier.startsWith('.')) return posix.join(posix.dirname(file), specifier);
  if (specifier.startsWith('~/')) return `app/${specifier.slice(2)}`;
  return specifier.startsWith('@nembra/') ? `packages/${specifier.slice('@nembra/'.length)}` : undefined;
}

function isTestFile(file: string): boolean {
  // All of e2e and tools count as tests here, so the exemptions for tests hold for them too.
  return /\.test\.tsx?$|^app\/test\/|^packages\/test-kit\/|^(e2e|tools)\//.test(file);
}

function reasonAgainst({ file, specifier }: { file: string; specifier: string }): string | undefined {
  const isTest = isTestFile(file);
  if (/^@nembra\/[^/]+\//.test(specifier)) return 'import a package by its name, @nembra/<name>';

  if (specifier.startsWith('.')) {
    const target = posix.join(posix.dirname(file), specifier);
    const home = folderOf(file);
    // Compares names and not paths, so e2e and tools, which share the name workshop, may import
    // from each other relatively. A file outside all FOLDERS has no home and is not checked.
    return home && folderOf(target)?.name !== home.name
      ? 'a relative import stays in its folder: use ~/ or @nembra/'
      : undefined;
  }
  if (specifier.startsWith('~/')) {
    const target = `app/${specifier.slice(2)}`;
    // Comes before the layers, which would refuse app/core/Engine/holder to a file in app/util.
    if (OPEN_TO_ALL.includes(target)) return undefined;
    // The first rule that objects gives the reason, so a break of layers is reported before a
    // missing entry file.
    return (
      layerReason({ file, target, isTest }) ??
      entryReason({ file, target, isTest }) ??
      hostReason({ file, target, isTest })
    );
  }
  if (specifier.startsWith('@nembra/')) return undefined;
  if (/^local-world(\/|$)/.test(specifier))
    return isTest ? undefined : 'only tests talk to the local back ends directly';

  if (file.startsWith('app/') && !file.startsWith('app/platform/') && !isTest && PHONE_MODULES.test(specifier)) {
    return 'only app/platform talks to the phone';
  }
  if (specifier === '@shopify/flash-list' && file.startsWith('app/') && !file.includes('/RecycledList/')) {
    return 'long lists are a RecycledList, which a browser reads in the order in which it is drawn';
  }
  // The lookahead leaves out the design system, which does draw.
  if (/^packages\/(?!design-system\/)/.test(file) && !isTest && DRAWING_MODULES.test(specifier)) {
    return 'packages are headless: no React, no Expo';
  }
  return undefined;
}

function layerReason({ file, target, isTest }: { file: string; target: string; isTest: boolean }): string | undefined {
  if (isTest) return undefined;
  const from = layerOf(file);
  const to = layerOf(target);
  // A path in no layer is not judged. For app/component-library/a.tsx and app/selectors/accounts,
  // the layers are `component library` and `wallet`. The first knows only packages and ground, so
  // the import is refused.
  if (!from || !to || from === to || from.knows.includes(to.name)) return undefined;
  return `the layer "${from.name}" may not import from "${to.name}"`;
}

function entryReason({ file, target, isTest }: { file: string; target: string; isTest: boolean }): string | undefined {
  const home = folderOf(file);
  const folder = folderOf(target);
  if (!folder?.hasEntry || folder.name === home?.name) return undefined;
  // What follows the folder and its slash: app/screens/Onboarding/types leaves `types`, which is
  // an entry, and the folder itself leaves an empty string. Deeper paths such as parts/Amount are
  // refused outside tests.
  const inner = target.slice(folder.name.length + 1);
  if (inner === '' || MORE_ENTRIES.includes(inner) || isTest) return undefined;
  return `import from ~/${folder.name.replace(/^app\//, '')} itself: its index.ts names what others may use`;
}

function hostReason({ file, target, isTest }: { file: string; target: string; isTest: boolean }): string | undefined {
  const folder = folderOf(target);
  // Concerns only hosts that import a folder with an entry file from the screens layer. Imports of
  // the wallet layer or of app/hooks pass.
  if (isTest || !HOSTS.includes(placeOf(file)) || !folder?.hasEntry || layerOf(target)?.name !== 'screens')
    return undefined;
  if (HOSTS.includes(folder.name) || SHARED_FOLDERS.includes(folder.name)) return undefined;
  return 'a host screen imports no feature: add an entry in app/tables (or, for a piece of no single feature, in SHARED_FOLDERS)';
}

function layerOf(path: string) {
  // The first match counts, so app/tables/reset.ts finds its own layer only because that stands
  // before app/tables. The added slash keeps a folder such as app/utility out of app/util.
  return LAYERS.find(({ folders }) => folders.some((folder) => path === folder || path.startsWith(`${folder}/`)));
}

function folderOf(path: string): { name: string; hasEntry: boolean } | undefined {
  // Goes from narrow to wide patterns. If a wide one such as the one for any folder in app came
  // earlier, app/screens/Login would lose its entry file.
  for (const { pattern, hasEntry, name } of FOLDERS) {
    const found = path.match(pattern)?.[0];
    if (found) return { name: name ?? found, hasEntry };
  }
  return undefined;
}

export function importsOf(source: string): { specifier: string; isType: boolean }[] {
  // Reads text, not syntax, in three forms: with `from`, including exports passed on, for side
  // effects alone, and import() with a fixed string. Quotes and semicolons end the search for
  // `from`, so it does not run on into a later statement.
  const pattern =
    /(?:^|\n)\s*(?:import|export)\b[^'";]*?from\s*['"]([^'"]+)['"]|(?:^|\n)\s*import\s*['"]([^'"]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/g;
  // Each match fills one of the three groups. isType is true for `import type { A }`, but not for
  // `import { type A }`, which therefore counts as an import of values.
  return [...source.matchAll(pattern)].map((match) => ({
    specifier: match[1] ?? match[2] ?? match[3] ?? '',
    isType: /^\s*(import|export) type\b/.test(match[0]),
  }));
}

function main() {
  // Lists tracked files and also new ones that are not ignored, so a file is checked before it is
  // first added.
  const files = execFileSync('git', ['ls-files', '-co', '--exclude-standard', '*.ts', '*.tsx'], { encoding: 'utf8' })
    .split('\n')
    // A file that was deleted but not yet committed so is still listed.
    .filter((file) => existsSync(file))
    .map((file) => ({ file, source: readFileSync(file, 'utf8') }));
  const violations = files.flatMap(findBorderViolations);
  for (const { file, specifier, reason } of violations) console.error(`${file}: '${specifier}': ${reason}`);
  const circles = findCircles(files);
  for (const circle of circles) {
    console.error(`circular imports: ${circle.map(({ from }) => from).join(', ')}`);
    for (const { file, specifier } of circle) console.error(`  ${file}: '${specifier}'`);
  }
  // Sets the code instead of exiting at once, so that all lines are still written.
  if (violations.length + circles.length > 0) process.exitCode = 1;
  else console.log(`import borders: ${files.length} files in order`);
}

// The tests import this module too, and must not start a check of the whole repository.
if (process.argv[1] === fileURLToPath(import.meta.url)) main();
