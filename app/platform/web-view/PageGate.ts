import type { WebViewProps } from './types';

/** Asks `shouldLoad` for every URL, and keeps the origin of the page whose messages are accepted. */
export class PageGate {
  /** Undefined before the first page, and while a rejected page is open. */
  origin: string | undefined;
  #lastAnswer: { href: string; isAllowed: boolean } | undefined;

  constructor(private readonly getProps: () => Pick<WebViewProps, 'shouldLoad'>) {}

  mayLoad(url: string): boolean {
    const isAllowed = this.getProps().shouldLoad?.(url) ?? true;
    const href = readWebAddress(url)?.href;
    if (!href) return false;
    this.#lastAnswer = { href, isAllowed };
    return isAllowed;
  }

  /** Whether a page that has already loaded may stay. Asks `shouldLoad` now if it was not asked before. */
  admit(url: string): boolean {
    this.origin = undefined;
    const address = readWebAddress(url);
    if (!address) return false;
    const isAllowed = this.#lastAnswer?.href === address.href ? this.#lastAnswer.isAllowed : this.mayLoad(url);
    if (isAllowed) this.origin = address.origin;
    return isAllowed;
  }
}

export function readWebAddress(url: string): URL | undefined {
  try {
    const address = new URL(url);
    return address.protocol === 'https:' || address.protocol === 'http:' ? address : undefined;
  } catch {
    return undefined;
  }
}
