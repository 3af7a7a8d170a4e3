/** Second words of a country's domains, as in "co.uk": what stands before them is the owner's. */
const SHARED_SECOND = new Set(['ac', 'co', 'com', 'edu', 'go', 'gob', 'gov', 'ne', 'net', 'or', 'org']);

/** Anybody can have a name below these. */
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

/** Parts "app." from "harbor.example": the domain tells whose site it is, whatever its owner puts before it. */
export function splitHost(host: string): { prefix: string; domain: string } {
  const labels = host.split('.');
  const isNumber = /^[\d.]+(:\d+)?$|^\[/.test(host);
  const [second = '', last = ''] = labels.slice(-2);
  const isShared = (last.length === 2 && SHARED_SECOND.has(second)) || SHARED_HOSTS.has(`${second}.${last}`);
  const count = isNumber ? labels.length : isShared ? 3 : 2;
  const domain = labels.slice(-count).join('.');
  return { prefix: host.slice(0, host.length - domain.length), domain };
}
