/** Thrown when a site's permission is edited and the site has none. */
export class Caip25EndowmentMissingError extends Error {
  override readonly name = 'Caip25EndowmentMissingError';
}
