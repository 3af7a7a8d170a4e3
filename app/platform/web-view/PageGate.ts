import type { WebViewProps } from './types';

/** Puts the owner's question to every address, and knows the origin of the one page that may be heard. */
export class PageGate {
  /** Absent before the first page, and while a refused one is there. */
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

  /** Whether a page that is already there may stay. It is asked about now if it was not before. */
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
