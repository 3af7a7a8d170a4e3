/** Reads token contracts: standard, name, symbol, decimals, balances and the addresses of descriptions. */
export {
  AssetsContractController,
  type AssetsContractControllerActions,
  type AssetsContractControllerMessenger,
  type NftQuestion,
  type TokenStandard,
  type TokenStandardAndDetails,
} from './AssetsContractController';
