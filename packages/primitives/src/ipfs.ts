const CONTENT_ID = '(?:Qm[1-9A-Za-z]{44}|b[a-z2-7]{50,200})';
const ADDRESS = /^ipfs:\/\/(?:ipfs\/)?([\w-]+(?:[/?#].*)?)$/i;
const BELOW_GATEWAY = new RegExp(`^https?://[^/?#]+/ipfs/(${CONTENT_ID}(?:[/?#].*)?)$`);
const GATEWAY_OF_CONTENT = new RegExp(`^https?://(${CONTENT_ID})\\.ipfs\\.[^/?#]+(/.*)?$`);

/** The content id and the path of a file on IPFS, also from the URL of an IPFS gateway. */
export function readIpfsPath(uri: string): string | undefined {
  const [, path] = ADDRESS.exec(uri) ?? BELOW_GATEWAY.exec(uri) ?? [];
  if (path) return path;
  const [, id, rest = ''] = GATEWAY_OF_CONTENT.exec(uri) ?? [];
  return id && id + rest;
}

/** Whether a file is on IPFS, so that it has to be loaded through a gateway. */
export const isIPFSUri = (uri: string | undefined): boolean => uri !== undefined && readIpfsPath(uri) !== undefined;
