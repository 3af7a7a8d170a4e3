import { delegationContracts } from '../delegationContracts';

export const transactionsFlags = {
  eip7702: { contracts: delegationContracts },
};
