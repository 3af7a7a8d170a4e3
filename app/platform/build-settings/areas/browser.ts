import { type AreaSettings, environmentKind, pagesOf, world } from '../environment';

/**
 * Gateways redirect a browser to a separate origin for each page, or all pages would share their permissions. The local
 * gateway answers at the app's own address, so its pages are moved here.
 */
export function toOwnOrigin(gatewayPage: string): string {
  const gateway = `${world}/ipfs/`;
  if (environmentKind !== 'local' || !gatewayPage.startsWith(gateway)) return gatewayPage;
  const [id = '', ...path] = gatewayPage.slice(gateway.length).split('/');
  return `${pagesOf(`${id}.ipfs`)}/${path.join('/')}`;
}

export const browserSettings = {
  homepageUrl: [process.env.EXPO_PUBLIC_HOMEPAGE_URL, `${pagesOf('dapp')}/`],
  /** Gateways for IPNS and Swarm. Both end with a slash, since a name is appended. */
  ipnsGatewayUrl: [process.env.EXPO_PUBLIC_IPNS_GATEWAY_URL, `${pagesOf('ipfs')}/ipns/`],
  swarmGatewayUrl: [process.env.EXPO_PUBLIC_SWARM_GATEWAY_URL, `${pagesOf('ipfs')}/bzz/`],
} satisfies AreaSettings;
