const POST_HOSTS = new Set(['x.com', 'www.x.com', 'twitter.com', 'www.twitter.com']);

/** Accepts only addresses of this one site: the text was typed by a stranger, and comes from a server. */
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
