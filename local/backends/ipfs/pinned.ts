import type { Content } from '../../chain/ipfsContent';
import { pageNames } from '../../chain/pageNames';
import { pinnedPieces } from '../../chain/pieces';
import { namedPages } from './namedPages';

/** The gateway's initial content, by id. To add some, write `[cidOf(content)]: content`. */
export const pinned: Record<string, Content> = {
  [pageNames['lighthouse.eth'].id]: namedPages['lighthouse.eth'],
  ...pinnedPieces,
  // The settings read this file to test a gateway.
  Qmaisz6NMhDB51cCvNWa1GMS7LU1pAxdF4Ld6Ft9kZEP2a: 'Hello from IPFS Gateway Checker\n',
};
