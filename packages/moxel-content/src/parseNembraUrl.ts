export type NembraLink = {
  /** The wallet's home screen, or a page of a Moxel. */
  page: 'client' | 'home' | 'settings';
  moxelId?: string;
};

const MOXEL_PAGE = /^nembra:\/\/moxel\/((?:npm|local):[^?#\s]{1,2048})\/(home|settings)\/?$/;

/** Parses a link to a place in the wallet: "nembra://client/" or "nembra://moxel/npm:name/home". */
export function parseNembraUrl(url: string): NembraLink {
  if (/^nembra:\/\/client\/?$/.test(url)) return { page: 'client' };
  const [, moxelId, page] = MOXEL_PAGE.exec(url) ?? [];
  if (!moxelId) throw new Error('The link leads nowhere');
  return { page: page as 'home' | 'settings', moxelId };
}
