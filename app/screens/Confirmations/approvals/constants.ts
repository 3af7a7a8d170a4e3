export { TOKEN_VALUE_UNLIMITED_THRESHOLD } from '~/constants/confirmations';

/**
 * The values are the names of the contract functions, except for `permit2Approve`: that function
 * is called `approve` too, and a value of its own keeps the two apart.
 */
export const ApproveMethod = {
  APPROVE: 'approve',
  INCREASE_ALLOWANCE: 'increaseAllowance',
  DECREASE_ALLOWANCE: 'decreaseAllowance',
  SET_APPROVAL_FOR_ALL: 'setApprovalForAll',
  PERMIT2_APPROVE: 'permit2Approve',
} as const;
export type ApproveMethod = (typeof ApproveMethod)[keyof typeof ApproveMethod];

/**
 * The first four bytes of a call's data. They depend on the argument types, so the two functions
 * named `approve` can be told apart.
 */
export const APPROVAL_4BYTE_SELECTORS = {
  APPROVE: '0x095ea7b3',
  ERC20_INCREASE_ALLOWANCE: '0x39509351',
  ERC20_DECREASE_ALLOWANCE: '0xa457c2d7',
  SET_APPROVAL_FOR_ALL: '0xa22cb465',
  PERMIT2_APPROVE: '0x87517c45',
} as const;

export const ZERO_AMOUNT = '0';

export const SIGNATURE_LEGACY = 'function approve(address,uint256)';
export const SIGNATURE_PERMIT2 = 'function approve(address,address,uint160,uint48)';
export const SIGNATURE_INCREASE_ALLOWANCE = 'function increaseAllowance(address,uint256)';
