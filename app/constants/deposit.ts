/** Stored on people's phones. */
export const SdkEnvironment = { Development: 'dev', Staging: 'stg', Production: 'prod' } as const;
export type SdkEnvironment = (typeof SdkEnvironment)[keyof typeof SdkEnvironment];

export const DepositOrderType = { Deposit: 'DEPOSIT' } as const;

export const DepositPaymentMethodDuration = { instant: 'instant', oneToTwoDays: '1_to_2_days' } as const;

export { RampsOrderStatus as OrderStatusEnum } from '@nembra/ramps-controller';

/** What the native provider takes. None of them can be held up by a long text. */
export const VALIDATION_REGEX = {
  firstName: /^(?!\d+$)[^\p{Cc}<>]{1,35}$/u,
  lastName: /^(?!\d+$)[^\p{Cc}<>]{1,35}$/u,
  mobileNumber: /^\+[1-9]\d{6,14}$/,
  /** Day, month and year: 31-12-1990. */
  dateOfBirth: /^(0[1-9]|[12]\d|3[01])-(0[1-9]|1[0-2])-(19|20)\d\d$/,
  addressLine1: /^[^\p{Cc}<>]{1,50}$/u,
  addressLine2: /^[^\p{Cc}<>]{0,50}$/u,
  city: /^[^\p{Cc}<>]{1,35}$/u,
  state: /^[^\p{Cc}<>]{1,35}$/u,
  postCode: /^[\p{L}\d][\p{L}\d -]{1,9}$/u,
} as const;

/** In the words of the deposit screens, by chain. */
export const DEPOSIT_NETWORKS_BY_CHAIN_ID: Readonly<Record<string, { chainId: string; name: string }>> = {
  'eip155:1': { chainId: 'eip155:1', name: 'Ethereum' },
  'eip155:10': { chainId: 'eip155:10', name: 'Optimism' },
  'eip155:56': { chainId: 'eip155:56', name: 'BNB Chain' },
  'eip155:137': { chainId: 'eip155:137', name: 'Polygon' },
  'eip155:143': { chainId: 'eip155:143', name: 'Monad' },
  'eip155:8453': { chainId: 'eip155:8453', name: 'Base' },
  'eip155:42161': { chainId: 'eip155:42161', name: 'Arbitrum' },
  'eip155:59144': { chainId: 'eip155:59144', name: 'Tivra' },
};
