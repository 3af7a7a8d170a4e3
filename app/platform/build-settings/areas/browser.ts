import { type AreaSettings, environmentKind, pagesOf, world } from '../environment';

/**
 * Gateways lead a browser on to an origin for each page, or all pages would share their permissions. That of the local
 * world answers at the app's own address.
 */
export function toOwnOrigin(gatewayPage: string): string {
  const gateway = `${world}/ipfs/`;
  if (environmentKind !== 'local' || !gatewayPage.startsWith(gateway)) return gatewayPage;
  const [id = '', ...path] = gatewayPage.slice(gateway.length).split('/');
  return `${pagesOf(`${id}.ipfs`)}/${path.join('/')}`;
}

export const browserSettings = {
  /** The page of a new tab. */
  homepageUrl: [process.env.EXPO_PUBLIC_HOMEPAGE_URL, `${pagesOf('dapp')}/`],
  /** Where names with changing contents are fetched from. A name is appended, so these two end with a slash. */
  ipnsGatewayUrl: [process.env.EXPO_PUBLIC_IPNS_GATEWAY_URL, `${pagesOf('ipfs')}/ipns/`],
  swarmGatewayUrl: [process.env.EXPO_PUBLIC_SWARM_GATEWAY_URL, `${pagesOf('ipfs')}/bzz/`],
} satisfies AreaSettings;
