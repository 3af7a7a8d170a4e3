export { useCopyTokenContractAddress } from './actions/useCopyTokenContractAddress';
export { useTokenActions } from './actions/useTokenActions';
export { formatMarketDetails } from './facts/formatMarketDetails';
export { getTokenDetails, isTronNativeToken, resolveTokenContractAddress } from './facts/getTokenDetails';
export { formatTokenPrice } from './price/formatTokenPrice';
export { TokenDetails } from './TokenDetails';
export * from './testIds';
export * from './tracking';
