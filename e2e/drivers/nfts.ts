/*
 * Drives the NFT grid and the details of one item by test id. Tiles are looked up inside the full
 * view and the send button inside the details, so an element with the same id elsewhere is not
 * pressed.
 */
import type { Page } from 'playwright-core';
import { homepageSectionTitleTestId } from '~/components/UI/Homepage/testIds';
import { NftTestIds as Ids, NftDetectionModalSelectorsIDs as Prompt } from '~/components/UI/Nfts/testIds';

export function nftsScreen(page: Page) {
  const screen = page.getByTestId(Ids.FULL_VIEW);
  const details = page.getByTestId(Ids.DETAILS);
  return {
    details,
    /** Call it on the home screen. */
    open: () => page.getByTestId(homepageSectionTitleTestId('nfts')).click(),
    allowSearch: () => page.getByTestId(Prompt.ALLOW_BUTTON).click(),
    item: (tokenId: string) => screen.getByTestId(Ids.GRID_ITEM(tokenId)),
    send: () => details.getByTestId(Ids.SEND_BUTTON).click(),
  };
}
