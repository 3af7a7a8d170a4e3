export { NftsSection } from './NftsSection';
export { nftLink } from './nftLink';
export { NftTestIds } from './testIds';
