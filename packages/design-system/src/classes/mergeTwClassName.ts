import type { ClassName } from './useTailwind';

/** Joins the component's own classes and the caller's. Of two classes for one property the later wins. */
export function mergeTwClassName(own: ClassName, callers?: ClassName): string {
  return [own, callers].filter(Boolean).join(' ');
}
