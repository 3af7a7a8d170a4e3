export { dappLink } from './dappLink';
export { useBuildPortfolioUrl } from './useBuildPortfolioUrl';
