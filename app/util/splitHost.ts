/** Second-level labels under country domains, as in "co.uk": the owner's name is the label before them. */
const SHARED_SECOND = new Set(['ac', 'co', 'com', 'edu', 'go', 'gob', 'gov', 'ne', 'net', 'or', 'org']);

/** Hosting services, which give each customer a subdomain. */
const SHARED_HOSTS = new Set([
  'blogspot.com',
  'github.io',
  'gitlab.io',
  'herokuapp.com',
  'netlify.app',
  'onrender.com',
  'pages.dev',
  'vercel.app',
  'web.app',
  'workers.dev',
]);

/**
 * Splits "app.harbor.example" into "app." and "harbor.example". The domain identifies the owner, who can choose any
 * prefix.
 */
export function splitHost(host: string): { prefix: string; domain: string } {
  const labels = host.split('.');
  const isNumber = /^[\d.]+(:\d+)?$|^\[/.test(host);
  const [second = '', last = ''] = labels.slice(-2);
  const isShared = (last.length === 2 && SHARED_SECOND.has(second)) || SHARED_HOSTS.has(`${second}.${last}`);
  const count = isNumber ? labels.length : isShared ? 3 : 2;
  const domain = labels.slice(-count).join('.');
  return { prefix: host.slice(0, host.length - domain.length), domain };
}
