export {
  hasTransactionType,
  isEIP1559Transaction,
  parseStandardTokenTransactionData,
} from '@nembra/transaction-controller';
export * from './accountSupports7702';
export * from './contracts';
export * from './fees';
export * from './getMethodData';
export * from './getUpToDateProvider';
export * from './lists';
export * from './records';
export * from './relay';
export * from './tokenCalls';
