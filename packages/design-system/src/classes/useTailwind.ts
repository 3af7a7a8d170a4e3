import type { ThemeColors } from '../theme/themeColors';
import { useThemeColors } from '../theme/useThemeColors';
import { type ClassStyle, parseClasses } from './parseClasses';

export type ClassName = string | false | null | undefined;
export type Tailwind = (...classes: ClassName[]) => ClassStyle;

const runtimes = new WeakMap<ThemeColors, Tailwind>();
const MOST_KNOWN = 2000;

/**
 * Converts utility classes to a style: `tw('flex-1 bg-default', isOpen && 'pt-4')`. Equal classes return the same
 * object.
 */
export function useTailwind(): Tailwind {
  const colors = useThemeColors();
  let runtime = runtimes.get(colors);
  if (!runtime) {
    runtime = createTailwind(colors);
    runtimes.set(colors, runtime);
  }
  return runtime;
}

function createTailwind(colors: ThemeColors): Tailwind {
  const known = new Map<string, ClassStyle>();
  return (...classes) => {
    const text = classes.length === 1 ? classes[0] || '' : classes.filter(Boolean).join(' ');
    let style = known.get(text);
    if (!style) {
      style = Object.freeze(parseClasses(text, colors));
      // Classes can contain measured widths, which would otherwise fill the cache without limit.
      if (known.size >= MOST_KNOWN) known.clear();
      known.set(text, style);
    }
    return style;
  };
}
