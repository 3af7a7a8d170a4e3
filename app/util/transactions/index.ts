export {
  hasTransactionType,
  isEIP1559Transaction,
  parseStandardTokenTransactionData,
} from '@nembra/transaction-controller';
export { getClientForTransactionMetadata, getClientVersionForTransactionMetadata, sanitizeOrigin } from './client';
export { isCollectibleAddress, isSmartContractAddress, isSmartContractCode } from './contracts';
export { findDelegationEnvironment, getDeleVantroEnvironment } from './delegationEnvironment';
export {
  calculateAmountsEIP1559,
  calculateEIP1559GasFeeHexes,
  calculateERC20EIP1559,
  calculateEthEIP1559,
  getGasValuesForReplacement,
  getHexGasTotal,
  validateTransactionActionBalance,
} from './fees';
export { getMethodData } from './getMethodData';
export { getUpToDateProvider } from './getUpToDateProvider';
export { dedupeTransactions, findLatestNembraPayToken } from './lists';
export {
  calcTokenAmount,
  calcTokenValue,
  getTransactionById,
  getTransactionToName,
  isLegacyTransaction,
  TRANSACTION_TYPES,
} from './records';
export { getVigiloClient, isRelaySupported, isSendBundleSupported, setVigiloApiAuth } from './relay';
export { getAllowedSmartTransactionsChainIds } from './smartTransactions';
export { getIsSwapApproveOrSwapTransaction } from './swaps';
export {
  decodeApproveData,
  decodeTransferData,
  generateApprovalData,
  generateTransferData,
  generateTxWithNewTokenAllowance,
  getFourByteSignature,
  getTokenTransferData,
  NFT_SAFE_TRANSFER_FROM_FUNCTION_SIGNATURE,
  TRANSFER_FROM_FUNCTION_SIGNATURE,
  TRANSFER_FUNCTION_SIGNATURE,
  UINT256_BN_MAX_VALUE,
  updateApprovalAmount,
} from './tokenCalls';
