const POST_HOSTS = new Set(['x.com', 'www.x.com', 'twitter.com', 'www.twitter.com']);

/** The address comes from a server, and a stranger has typed it: it leads to that one site or nowhere. */
export function readPostAddress(address: string | null | undefined): { url: string; handle: string } | undefined {
  try {
    const { protocol, hostname, pathname } = new URL(address ?? '');
    const [, handle] = /^\/(\w{1,30})\/?$/.exec(pathname) ?? [];
    if (protocol !== 'https:' || !POST_HOSTS.has(hostname) || !handle) return undefined;
    return { url: `https://${hostname}/${handle}`, handle: `@${handle}` };
  } catch {
    return undefined;
  }
}
