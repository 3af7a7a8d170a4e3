/*
 * Checks the border rules on made-up imports. The first table gives one file and one specifier per
 * row and says whether the import is refused. The second gives small sets of files and the number
 * of circles among them. The functions under test get paths and source as plain data, so none of
 * the named files has to exist.
 */
import { expect, it } from 'vitest';
import { findBorderViolations, findCircles } from './borders';

// Many rows come in pairs that differ in one thing, to show where a rule ends. From
// app/screens/Login/Login.tsx, '../Send/parts/Amount' leads to app/screens/Send and is refused,
// while '../Login' from parts/Field.tsx stays in app/screens/Login and is allowed. A change to the
// tables of layers, hosts or entries in borders.ts can turn a row around.
it.each([
  { file: 'packages/primitives/src/a.ts', specifier: 'react-native', refused: true },
  { file: 'packages/primitives/src/a.ts', specifier: '~/util/a', refused: true },
  { file: 'packages/primitives/src/a.ts', specifier: '../../controller-host/src/a', refused: true },
  { file: 'packages/primitives/src/a.ts', specifier: '@nembra/controller-host/src/a', refused: true },
  { file: 'packages/primitives/src/a.ts', specifier: '@nembra/controller-host', refused: false },
  { file: 'packages/design-system/src/a.tsx', specifier: 'react-native', refused: false },
  { file: 'app/util/a.ts', specifier: '~/core/Engine', refused: true },
  { file: 'app/util/a.ts', specifier: '~/core/Engine/holder', refused: false },
  { file: 'app/core/Engine/Engine.ts', specifier: '~/screens/Login', refused: true },
  { file: 'app/component-library/a.tsx', specifier: '~/selectors/accounts', refused: true },
  { file: 'app/screens/Login/Login.tsx', specifier: 'expo-clipboard', refused: true },
  { file: 'app/platform/clipboard/index.ts', specifier: 'expo-clipboard', refused: false },
  { file: 'app/screens/Login/Login.tsx', specifier: '~/platform/clipboard', refused: false },
  { file: 'app/core/Engine/Engine.ts', specifier: 'local-world', refused: true },
  { file: 'app/core/Engine/Engine.test.ts', specifier: 'local-world', refused: false },
  { file: 'app/screens/Login/Login.tsx', specifier: '../Send/parts/Amount', refused: true },
  { file: 'app/screens/Login/Login.tsx', specifier: '~/components/UI/Perps/hooks/useOrder', refused: true },
  { file: 'app/screens/Login/parts/Field.tsx', specifier: '../Login', refused: false },
  { file: 'app/screens/Confirmations/info/Info.tsx', specifier: '~/components/UI/Perps', refused: true },
  { file: 'app/components/UI/Activity/a.ts', specifier: '~/screens/Onboarding/types', refused: true },
  { file: 'app/components/UI/Activity/a.ts', specifier: '~/screens/Confirmations', refused: false },
  { file: 'app/components/UI/Activity/a.ts', specifier: '~/tables/activity', refused: true },
  { file: 'app/components/UI/Perps/a.ts', specifier: '~/components/UI/Activity', refused: false },
  { file: 'app/tables/confirm.ts', specifier: '~/components/UI/Perps', refused: false },
  { file: 'app/tables/reset.ts', specifier: '~/components/UI/Perps', refused: true },
])('$file importing $specifier: refused is $refused', ({ file, specifier, refused }) => {
  // An import gets at most one reason, even if it breaks several rules, so the expected length is
  // 1 or 0. The reason itself is not compared.
  expect(findBorderViolations({ file, source: `import { a } from '${specifier}';\n` })).toHaveLength(refused ? 1 : 0);
});

// The keys are importing files, the values the middle of an import statement. A type closes a
// circle between screens or packages, but not between app/store and app/core, which is why the
// last case expects none. In the case without an entry file, both app/util/a/a.ts and
// '~/util/a/other' count as the place app/util/a, and app/util/b.ts as app/util/b.
it.each([
  {
    what: 'two folders',
    imports: { 'app/screens/A/a.ts': "{ b } from '~/screens/B'", 'app/screens/B/x/b.ts': "{ a } from '~/screens/A'" },
    circles: 1,
  },
  {
    what: 'three folders, closed by a type from a second entry file',
    imports: {
      'app/screens/A/a.ts': "{ b } from '~/components/UI/B'",
      'app/components/UI/B/b.ts': "{ c } from '~/hooks/useC'",
      'app/hooks/useC.ts': "type { A } from '~/screens/A/types'",
    },
    circles: 1,
  },
  {
    what: 'two packages, closed by a type',
    imports: { 'packages/a/src/a.ts': "{ b } from '@nembra/b'", 'packages/b/src/b.ts': "type { A } from '@nembra/a'" },
    circles: 1,
  },
  {
    what: 'two things in a folder without an entry file',
    imports: { 'app/util/a/a.ts': "{ b } from '../b'", 'app/util/b.ts': "{ a } from '~/util/a/other'" },
    circles: 1,
  },
  {
    what: 'a way back that only a test takes',
    imports: {
      'app/screens/A/a.ts': "{ b } from '~/screens/B'",
      'app/screens/B/b.test.ts': "{ a } from '~/screens/A'",
    },
    circles: 0,
  },
  {
    what: "the wallet's types, which name each other",
    imports: {
      'app/store/types.ts': "type { A } from '~/core/A'",
      'app/core/A/a.ts': "type { S } from '~/store/types'",
    },
    circles: 0,
  },
])('$what: $circles circles', ({ imports, circles }) => {
  // Completes each value to a full statement, such as import { b } from '~/screens/B', so that the
  // parsing of imports is tested along with the search.
  const files = Object.entries(imports).map(([file, what]) => ({ file, source: `import ${what};\n` }));
  expect(findCircles(files)).toHaveLength(circles);
});
