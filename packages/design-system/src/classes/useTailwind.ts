import { useTheme } from '../theme/theme';
import { type Theme, themeColors } from '../theme/themeColors';
import { type ClassStyle, parseClasses } from './parseClasses';

export type ClassName = string | false | null | undefined;
export type Tailwind = (...classes: ClassName[]) => ClassStyle;

/** Turns utility classes into a style: `tw('flex-1 bg-default', isOpen && 'pt-4')`. Equal classes give the same object. */
export function useTailwind(): Tailwind {
  return runtimes[useTheme().themeAppearance];
}

const MOST_KNOWN = 2000;
const runtimes: Record<Theme, Tailwind> = { light: createTailwind('light'), dark: createTailwind('dark') };

function createTailwind(theme: Theme): Tailwind {
  const known = new Map<string, ClassStyle>();
  return (...classes) => {
    const text = classes.length === 1 ? classes[0] || '' : classes.filter(Boolean).join(' ');
    let style = known.get(text);
    if (!style) {
      style = Object.freeze(parseClasses(text, themeColors[theme]));
      // Measured widths can come in as classes; they must not pile up for ever.
      if (known.size >= MOST_KNOWN) known.clear();
      known.set(text, style);
    }
    return style;
  };
}
