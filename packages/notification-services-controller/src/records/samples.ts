/*
 * Builds raw notification records in the form in which their source sends them. The wallet
 * activity samples pass their own `data` to one shared builder, which adds the envelope and
 * derives the id, time, block and hash from the position of the type in `TRIGGER_TYPES`. The
 * platform and Moxel samples are written out in full, since their records have another shape. Each
 * call returns a new record, so a caller may change its top-level fields without affecting later
 * calls.
 */
import {
  type NotificationNft,
  type NotificationToken,
  type RawMoxelNotification,
  type RawPlatformNotification,
  type RawWalletActivityNotification,
  TRIGGER_TYPES,
  type WalletActivityData,
  type WalletActivityKind,
} from './types';

// One record of each type, for tests and for the local notification service.

const OWN = '0x70997970c51812dc3a010c7d01b50e0d17dc79c8';
const OTHER = '0x3c44cdddb6a900fa2b585dd299e03d12fa4293bc';
/**
 * Both directions are seen from `OWN`, which is also the `address` in each activity payload.
 */
const sent = { from: OWN, to: OTHER };
const received = { from: OTHER, to: OWN };

/**
 * Takes the fixed fields of a token first and the amount later, so one token can appear in several
 * samples. Each call makes a new object. The amount is in the smallest unit: with 6 decimals,
 * '2501000000' means 2501.
 */
const tokenOf =
  (fields: Omit<NotificationToken, 'amount'>) =>
  (amount: string): NotificationToken => ({ ...fields, amount });
const ether = tokenOf({
  name: 'Ether',
  symbol: 'ETH',
  address: '0x0000000000000000000000000000000000000000',
  decimals: '18',
  usd: '2501',
});
const dollars = tokenOf({
  name: 'USD Coin',
  symbol: 'USDC',
  address: '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48',
  decimals: '6',
  usd: '1',
});
const rocketEther = tokenOf({
  name: 'Rocket Pool ETH',
  symbol: 'RETH',
  address: '0xae78736cd615f374d3085123a210448e74fc6393',
  decimals: '18',
  usd: '2780',
});
const lidoEther = tokenOf({
  name: 'Liquid staked Ether',
  symbol: 'STETH',
  address: '0xae7ab96520de3a18e5e111b5eaab095312d7fe84',
  decimals: '18',
  usd: '2498',
});
/**
 * The four NFT samples hold this same object, not copies of it, so a change made through one
 * record shows in the others.
 */
const nft: NotificationNft = {
  name: 'Puddle #4',
  token_id: '4',
  collection: { name: 'Puddles', symbol: 'PUD', address: '0x5fbdb2315678afecb367f032d93f642f64180aa3' },
};

/**
 * The position of the type keeps the samples distinct and repeatable. ETH_SENT is at 0, which
 * gives an id ending in 10, the time 10:10 and block 17485840; LIDO_STAKE_READY_TO_BE_WITHDRAWN is
 * at 14, which gives 24, 10:24 and block 17485854. Inserting a type earlier in `TRIGGER_TYPES`
 * therefore shifts the values of those after it.
 */
function createActivity<Kind extends WalletActivityKind>(
  type: Kind,
  data: WalletActivityData[Kind],
): RawWalletActivityNotification<Kind> {
  const hasFee = type !== TRIGGER_TYPES.LIDO_STAKE_READY_TO_BE_WITHDRAWN;
  // Adding 10 to this keeps the suffix at two digits. The id then has the length of a UUID, and 32
  // repeats in the hash make the 64 digits that the schema expects after `0x`.
  const index = Object.values(TRIGGER_TYPES).indexOf(type);
  return {
    type,
    notification_type: 'wallet_activity',
    notification_subtype: type,
    id: `3fa85f64-5717-4562-b3fc-2c963f66af${String(index + 10)}`,
    unread: true,
    created_at: `2026-03-01T10:${String(index + 10)}:00Z`,
    payload: {
      chain_id: 1,
      block_number: 17485840 + index,
      block_timestamp: '1772359200',
      tx_hash: `0x${String(index + 10).repeat(32)}`,
      address: OWN,
      network: {
        name: 'Ethereum',
        native_symbol: 'ETH',
        block_explorer: { url: 'https://etherscan.io', name: 'Etherscan' },
      },
      data: {
        kind: type,
        ...(hasFee && { network_fee: { gas_price: '2300000000', native_token_price_in_usd: '2501' } }),
        ...data,
      },
    },
  } as unknown as RawWalletActivityNotification<Kind>;
}

/**
 * The `usd` here is the value of the whole transfer: 0.5 ETH at 2501 is 1250.5. In a token, `usd`
 * is the price of one unit instead.
 */
export const createMockNotificationEthSent = () =>
  createActivity(TRIGGER_TYPES.ETH_SENT, { ...sent, amount: { usd: '1250.5', eth: '0.5' } });

export const createMockNotificationEthReceived = () =>
  createActivity(TRIGGER_TYPES.ETH_RECEIVED, { ...received, amount: { usd: '2001.2', eth: '0.8' } });

/**
 * With 6 decimals this is 4.95625 USDC.
 */
export const createMockNotificationERC20Sent = () =>
  createActivity(TRIGGER_TYPES.ERC20_SENT, { ...sent, token: dollars('4956250') });

export const createMockNotificationERC20Received = () =>
  createActivity(TRIGGER_TYPES.ERC20_RECEIVED, { ...received, token: dollars('8382798736') });

export const createMockNotificationERC721Sent = () => createActivity(TRIGGER_TYPES.ERC721_SENT, { ...sent, nft });

export const createMockNotificationERC721Received = () =>
  createActivity(TRIGGER_TYPES.ERC721_RECEIVED, { ...received, nft });

export const createMockNotificationERC1155Sent = () => createActivity(TRIGGER_TYPES.ERC1155_SENT, { ...sent, nft });

export const createMockNotificationERC1155Received = () =>
  createActivity(TRIGGER_TYPES.ERC1155_RECEIVED, { ...received, nft });

/**
 * The figures agree with each other: 1 ETH goes in, 2501 USDC come out, and the rate is 2501.
 */
export const createMockNotificationNembraSwapsCompleted = () =>
  createActivity(TRIGGER_TYPES.NEMBRA_SWAP_COMPLETED, {
    rate: '2501',
    token_in: ether('1000000000000000000'),
    token_out: dollars('2501000000'),
  });

/**
 * About 0.1907 ETH goes in and 0.1750 RETH comes out. The amounts differ because one RETH is worth
 * more than one ETH. The unstake sample uses the same two amounts the other way round.
 */
export const createMockNotificationRocketPoolStakeCompleted = () =>
  createActivity(TRIGGER_TYPES.ROCKETPOOL_STAKE_COMPLETED, {
    stake_in: ether('190690478063438272'),
    stake_out: rocketEther('175024360778165879'),
  });

export const createMockNotificationRocketPoolUnStakeCompleted = () =>
  createActivity(TRIGGER_TYPES.ROCKETPOOL_UNSTAKE_COMPLETED, {
    stake_in: rocketEther('175024360778165879'),
    stake_out: ether('190690478063438272'),
  });

export const createMockNotificationLidoStakeCompleted = () =>
  createActivity(TRIGGER_TYPES.LIDO_STAKE_COMPLETED, {
    stake_in: ether('90000000000000000'),
    stake_out: lidoEther('90000000000000000'),
  });

/**
 * A withdrawal gives STETH and receives ETH, so the tokens swap places compared with the stake
 * sample. The amounts are equal, about 16.22 each.
 */
export const createMockNotificationLidoWithdrawalRequested = () =>
  createActivity(TRIGGER_TYPES.LIDO_WITHDRAWAL_REQUESTED, {
    stake_in: lidoEther('16223336374443008000'),
    stake_out: ether('16223336374443008000'),
  });

export const createMockNotificationLidoWithdrawalCompleted = () =>
  createActivity(TRIGGER_TYPES.LIDO_WITHDRAWAL_COMPLETED, {
    stake_in: lidoEther('35850000000000000000'),
    stake_out: ether('35850000000000000000'),
  });

/**
 * This is the one activity without a `network_fee`, so it also covers records in which that
 * optional field is absent.
 */
export const createMockNotificationLidoReadyToBeWithdrawn = () =>
  createActivity(TRIGGER_TYPES.LIDO_STAKE_READY_TO_BE_WITHDRAWN, {
    request_id: '26606',
    staked_eth: ether('34500000000000000000'),
  });

/**
 * Here `type` differs from `notification_type`: the first selects the schema and the processing,
 * the second only names the product. The time is later than that of the activity samples, so this
 * record comes first when they are sorted.
 */
export const createMockPlatformNotification = (): RawPlatformNotification => ({
  type: TRIGGER_TYPES.PLATFORM,
  notification_type: 'perps',
  notification_subtype: 'position_liquidated',
  id: '3fa85f64-5717-4562-b3fc-2c963f66af90',
  unread: true,
  created_at: '2026-03-01T11:00:00.123Z',
  template: {
    title: 'Position liquidated',
    body: 'Your ETH long was closed, because its margin was used up.',
    cta: { content: 'See your positions', link: 'https://link.vornel.example/perps' },
  },
});

/**
 * It has no id, because processing gives such a record a new one. It is also left out of
 * `createMockApiNotifications`, since the API schemas do not accept this type.
 */
export const createMockMoxelNotification = (): RawMoxelNotification => ({
  type: TRIGGER_TYPES.MOXEL,
  readDate: null,
  data: {
    message: 'The tide is high',
    origin: 'npm:@example/tides',
    detailedView: {
      title: 'Tides',
      interfaceId: '1',
      footerLink: { text: 'All tides', href: 'https://tides.example' },
    },
  },
});

/** One raw record of every type that the notification service sends. */
export const createMockApiNotifications = () => [
  createMockNotificationEthSent(),
  createMockNotificationEthReceived(),
  createMockNotificationERC20Sent(),
  createMockNotificationERC20Received(),
  createMockNotificationERC721Sent(),
  createMockNotificationERC721Received(),
  createMockNotificationERC1155Sent(),
  createMockNotificationERC1155Received(),
  createMockNotificationNembraSwapsCompleted(),
  createMockNotificationRocketPoolStakeCompleted(),
  createMockNotificationRocketPoolUnStakeCompleted(),
  createMockNotificationLidoStakeCompleted(),
  createMockNotificationLidoWithdrawalRequested(),
  createMockNotificationLidoWithdrawalCompleted(),
  createMockNotificationLidoReadyToBeWithdrawn(),
  createMockPlatformNotification(),
];
