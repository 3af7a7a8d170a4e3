/** Reads token contracts: standard, name, symbol, decimals and balances. */

export {
  AssetsContractController,
  type AssetsContractControllerActions,
  type AssetsContractControllerMessenger,
  type NftQuestion,
  type TokenStandard,
  type TokenStandardAndDetails,
} from './AssetsContractController';
