import type { Content } from '../../chain/ipfsContent';
import { pageNames } from '../../chain/pageNames';
import { pinnedPieces } from '../../chain/pieces';
import { namedPages } from './namedPages';

/** What the gateway has from the start, by id. An area adds `[cidOf(content)]: content`. */
export const pinned: Record<string, Content> = {
  [pageNames['lighthouse.eth'].id]: namedPages['lighthouse.eth'],
  ...pinnedPieces,
  // By this file the settings tell whether a gateway works.
  Qmaisz6NMhDB51cCvNWa1GMS7LU1pAxdF4Ld6Ft9kZEP2a: 'Hello from IPFS Gateway Checker\n',
};
