const CONTENT_ID = '(?:Qm[1-9A-Za-z]{44}|b[a-z2-7]{50,200})';
const ADDRESS = /^ipfs:\/\/(?:ipfs\/)?([\w-]+(?:[/?#].*)?)$/i;
const BELOW_GATEWAY = new RegExp(`^https?://[^/?#]+/ipfs/(${CONTENT_ID}(?:[/?#].*)?)$`);
const GATEWAY_OF_CONTENT = new RegExp(`^https?://(${CONTENT_ID})\\.ipfs\\.[^/?#]+(/.*)?$`);

/** What follows a gateway's address: the content id and the path in it. Also of an address that names somebody's gateway. */
export function readIpfsPath(uri: string): string | undefined {
  const [, path] = ADDRESS.exec(uri) ?? BELOW_GATEWAY.exec(uri) ?? [];
  if (path) return path;
  const [, id, rest = ''] = GATEWAY_OF_CONTENT.exec(uri) ?? [];
  return id && id + rest;
}

/** Whether a file lies on IPFS, so that a gateway has to be asked for it. */
export const isIPFSUri = (uri: string | undefined): boolean => uri !== undefined && readIpfsPath(uri) !== undefined;
