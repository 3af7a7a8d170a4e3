import { expect, it } from 'vitest';
import { findBorderViolations } from './borders';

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
])('$file importing $specifier: refused is $refused', ({ file, specifier, refused }) => {
  expect(findBorderViolations({ file, source: `import { a } from '${specifier}';\n` })).toHaveLength(refused ? 1 : 0);
});
