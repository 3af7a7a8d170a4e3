/*
 * Checks how `parseClasses` turns class strings into React Native styles: the conversion of single
 * classes, the order of precedence and the error for unknown names.
 */
import { describe, expect, it } from 'vitest';
import { themeColors } from '../theme/themeColors';
import { parseClasses } from './parseClasses';

/**
 * Made-up values show which token was chosen: `bg-muted` has to find `background-muted`, not
 * another muted colour.
 */
const colors = { ...themeColors.light, 'background-muted': 'ground', 'border-muted': 'edge', 'text-muted': 'ink' };

describe('parseClasses', () => {
  // One spacing step is 4, so `px-1.5` gives 6 and `max-w-64` gives 256. `toEqual` ignores
  // undefined properties, so `lineHeight` may also be missing.
  it.each([
    [
      'flex-row items-center px-1.5 -mt-0.5',
      { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6, marginTop: -2 },
    ],
    ['bg-muted text-muted border-muted', { backgroundColor: 'ground', color: 'ink', borderColor: 'edge' }],
    ['bg-border-muted border-text-muted', { backgroundColor: 'edge', borderColor: 'ink' }],
    [
      'border border-b-2 rounded-t-lg',
      { borderWidth: 1, borderBottomWidth: 2, borderTopLeftRadius: 8, borderTopRightRadius: 8 },
    ],
    ['w-1/2 h-[30%] max-w-64 mx-auto', { width: '50%', height: '30%', maxWidth: 256, marginHorizontal: 'auto' }],
    ['opacity-50 leading-0 text-pretty', { opacity: 0.5, lineHeight: undefined }],
  ])('%s', (classes, style) => {
    expect(parseClasses(classes, colors)).toEqual(style);
  });

  it('lets the later class win, even over a more specific one', () => {
    expect(parseClasses('pl-2 pt-1 px-4', colors)).toEqual({ paddingTop: 4, paddingHorizontal: 16 });
    // Both stay here, since React Native prefers `paddingLeft` to `paddingHorizontal`.
    expect(parseClasses('px-4 pl-2', colors)).toEqual({ paddingHorizontal: 16, paddingLeft: 8 });
    expect(parseClasses('bg-black bg-white', colors)).toEqual({ backgroundColor: '#ffffff' });
  });

  // `constructor` would be found on a plain object's prototype by a careless lookup.
  it.each(['text-nowhere', 'p-', 'rounded-huge', '-bg-muted', 'constructor', 'hover:p-1'])(
    'throws for the unknown class "%s"',
    (name) => {
      expect(() => parseClasses(name, colors)).toThrow(name);
    },
  );
});
