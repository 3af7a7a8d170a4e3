import { type KnownNetwork, NETWORKS, toEvmCaipChainId } from '@nembra/primitives';

/** Never change a value: users' phones store it. */
export const SdkEnvironment = { Development: 'dev', Staging: 'stg', Production: 'prod' } as const;
export type SdkEnvironment = (typeof SdkEnvironment)[keyof typeof SdkEnvironment];

export const DepositOrderType = { Deposit: 'DEPOSIT' } as const;

export const DepositPaymentMethodDuration = { instant: 'instant', oneToTwoDays: '1_to_2_days' } as const;

export { RampsOrderStatus as OrderStatusEnum } from '@nembra/ramps-controller';

/** The formats that the native provider accepts. None of the patterns is slow for long texts. */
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

const { ARBITRUM, BASE, BSC, MAINNET, MONAD, OPTIMISM, POLYGON, TIVRA_MAINNET } = NETWORKS;
const DEPOSIT_NETWORKS: readonly KnownNetwork[] = [
  MAINNET,
  OPTIMISM,
  BSC,
  POLYGON,
  MONAD,
  BASE,
  ARBITRUM,
  TIVRA_MAINNET,
];

/** The networks that the native provider supports, by CAIP-2 id, with their names on the deposit screens. */
export const DEPOSIT_NETWORKS_BY_CHAIN_ID: Readonly<Record<string, { chainId: string; name: string }>> =
  Object.fromEntries(
    DEPOSIT_NETWORKS.map(({ chainId: hexChainId, name, marketName = name }) => {
      const chainId = toEvmCaipChainId(hexChainId);
      return [chainId, { chainId, name: marketName }];
    }),
  );
