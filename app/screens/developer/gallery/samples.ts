export const nothing = () => undefined;

/**
 * Has the form of an Ethereum address: 0x and 40 hex digits.
 */
export const ADDRESS = '0x3f8A5c1b9E2d4F6a7B8c9D0e1F2a3B4c5D6e91b2';

/**
 * Drawn from a data URI, so it needs no network. The SVG must be encoded, because a bare # in its
 * colours would start a URL fragment and cut the picture off.
 */
export const PICTURE = {
  uri: `data:image/svg+xml,${encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><rect width="8" height="8" fill="#13795b"/><circle cx="4" cy="4" r="2" fill="#fff"/></svg>',
  )}`,
};
