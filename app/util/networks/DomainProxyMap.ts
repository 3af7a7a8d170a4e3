/** The network proxy of each open site, by domain. */
export class DomainProxyMap<Proxy = unknown> extends Map<string, Proxy> {
  override readonly [Symbol.toStringTag] = 'DomainProxyMap';

  cleanInactiveDomains(activeDomains: readonly string[]): void {
    for (const domain of [...this.keys()]) {
      if (!activeDomains.includes(domain)) this.delete(domain);
    }
  }
}
