import type { ClassName } from './useTailwind';

/** The component's own classes, then the caller's: of two classes for one property the later wins. */
export function mergeTwClassName(own: ClassName, callers?: ClassName): string {
  return [own, callers].filter(Boolean).join(' ');
}
