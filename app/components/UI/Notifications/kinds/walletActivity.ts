/*
 * Turns wallet transactions into rows and pages: coin, token and NFT transfers, swaps, and
 * staking. Each group of kinds with the same payload shape shares one state, and the table at the
 * end assigns every kind to its state. Rows get their names and masked amounts through Wording,
 * while pages pass their own fields through completeDetails, which adds what all transactions
 * share. The direction of a transfer comes from isSent, and the texts for both directions are
 * chosen from it.
 */
import {
  type NotificationNft,
  type NotificationToken,
  TRIGGER_TYPES,
  type WalletActivityKind,
  type WalletActivityNotification,
} from '@nembra/notification-services-controller';
import { formatTokenQuantity, type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { describeMint } from '~/components/UI/Activity';
import { ModalFieldType, ModalFooterType, ModalHeaderType } from '~/constants/notifications';
import { locale, strings, type TextKey } from '~/locales/i18n';
import { getNetworkFees, getNotificationBadge, hasNetworkFeeFields } from '~/util/notifications';
import { formatDollars, getTokenAmount, getTokenUSDAmount } from './amounts';
import { isOfTypeNodeGuard } from './guards';
import { isSent, label_address_from, label_address_to } from './labels';
import type { ModalField, NotificationModalDetails, NotificationState, TokenPicture, Wording } from './types';

const {
  ETH_SENT,
  ETH_RECEIVED,
  ERC20_SENT,
  ERC20_RECEIVED,
  ERC721_SENT,
  ERC721_RECEIVED,
  ERC1155_SENT,
  ERC1155_RECEIVED,
  NEMBRA_SWAP_COMPLETED,
  ROCKETPOOL_STAKE_COMPLETED,
  ROCKETPOOL_UNSTAKE_COMPLETED,
  LIDO_STAKE_COMPLETED,
  LIDO_WITHDRAWAL_REQUESTED,
  LIDO_WITHDRAWAL_COMPLETED,
  LIDO_STAKE_READY_TO_BE_WITHDRAWN,
} = TRIGGER_TYPES;

type Activity<Kind extends WalletActivityKind> = WalletActivityNotification<Kind>;
/**
 * Picks the transfer kinds by the ending of their type string. Their payloads all have the "from"
 * and "to" that the helpers below read.
 */
type Transfer = Activity<Extract<WalletActivityKind, `${string}_sent` | `${string}_received`>>;

const chainOf = ({ payload }: WalletActivityNotification): Hex => toHex(payload.chain_id);
const pictureOf = (notification: WalletActivityNotification, token: NotificationToken): TokenPicture => ({
  address: token.address,
  chainId: chainOf(notification),
  name: token.symbol,
  image: token.image,
});

/** "$120.00 · newly created". Undefined for what somebody has sent. */
function describeMinted(notification: Transfer, what: string | undefined): string | undefined {
  // Only something received can count as minted, and the sender's address decides it. For a
  // transfer the user sent, the address is not examined.
  const mint = isSent(notification) ? undefined : describeMint(notification.payload.data.from);
  // An absent value leaves no stray separator: without a price the text is just "newly created".
  return mint && [what, mint].filter(Boolean).join(' · ');
}

/** "$120.00 from Jonas Weber", or "From Jonas Weber" without a price. */
function describeParty(
  notification: Activity<typeof ETH_SENT | typeof ETH_RECEIVED | typeof ERC20_SENT | typeof ERC20_RECEIVED>,
  worth: string | undefined,
  { nameOf, write }: Wording,
): string {
  // A mint is described before any name is looked up, since its sender is not a party worth
  // naming. Only the dollar value goes through write, so privacy mode masks the value but not the
  // words around it.
  const minted = describeMinted(notification, worth && write(worth));
  if (minted) return minted;
  const isOut = isSent(notification);
  const { from, to } = notification.payload.data;
  // Names the other party: the recipient of what was sent, the sender of what was received.
  const name = nameOf(isOut ? to : from, chainOf(notification));
  if (!worth) return strings(isOut ? 'notifications.item.to' : 'notifications.item.from', { name });
  return strings(isOut ? 'notifications.item.worth_to' : 'notifications.item.worth_from', {
    name,
    worth: write(worth),
  });
}

/**
 * Spread into every row of this module, so that badge and date are the same for all transactions.
 */
const rowOf = ({ type, createdAt }: WalletActivityNotification) => ({
  badgeIcon: getNotificationBadge(type),
  createdAt,
});

/** Details that all transactions have, at the end of the page. */
function completeDetails(
  notification: WalletActivityNotification,
  { fields, ...details }: Pick<NotificationModalDetails, 'title' | 'header' | 'fields'>,
): NotificationModalDetails {
  // The caller's fields come first, then network, transaction and, if the notification has the
  // data for it, the fee. The fee field carries a function, so nothing is requested while the
  // details are built. Each call here creates a new function, and useNetworkFee loads again when
  // that function changes, so keep the details between renders.
  const { tx_hash: txHash, network } = notification.payload;
  const chainId = chainOf(notification);
  return {
    ...details,
    createdAt: notification.createdAt,
    fields: [
      ...fields,
      { type: ModalFieldType.NETWORK, name: network.name, chainId },
      { type: ModalFieldType.TRANSACTION, txHash },
      ...(hasNetworkFeeFields(notification)
        ? [{ type: ModalFieldType.NETWORK_FEE, getNetworkFees: () => getNetworkFees(notification) }]
        : []),
    ],
    footer: { type: ModalFooterType.BLOCK_EXPLORER, chainId, txHash, url: network.block_explorer?.url },
  };
}

/**
 * The sender always comes before the recipient, whichever of them is the user. The labels tell
 * which side is "you".
 */
function getPartyFields(notification: Transfer): ModalField[] {
  const { from, to } = notification.payload.data;
  const chainId = chainOf(notification);
  return [
    { type: ModalFieldType.ADDRESS, label: label_address_from(notification), address: from, chainId },
    { type: ModalFieldType.ADDRESS, label: label_address_to(notification), address: to, chainId },
  ];
}

/**
 * The dollar value is undefined for a token without a price, while the amount and symbol are still
 * given.
 */
const assetField = (
  label: TextKey,
  notification: WalletActivityNotification,
  token: NotificationToken,
): ModalField => ({
  type: ModalFieldType.ASSET,
  label: strings(label),
  token: pictureOf(notification, token),
  amount: getTokenAmount(token),
  usd: getTokenUSDAmount(token),
});

/**
 * The page's title names only the direction, because the amount has its own field there. A row has
 * no such field, so writeTransfer puts the amount into its title.
 */
const titleOfTransfer = (notification: { type: WalletActivityKind }) =>
  strings(isSent(notification) ? 'notifications.item.sent_title' : 'notifications.item.received_title');
const writeTransfer = (notification: { type: WalletActivityKind }, amount: string) =>
  strings(isSent(notification) ? 'notifications.item.sent' : 'notifications.item.received', { amount });

/**
 * A coin's payload already has the amount in whole coins and its total worth in dollars. Neither
 * is scaled by decimals or multiplied by a price, unlike the token amounts in tokenState.
 */
const coinState: NotificationState<typeof ETH_SENT | typeof ETH_RECEIVED> = {
  guardFn: isOfTypeNodeGuard([ETH_SENT, ETH_RECEIVED]),
  // The worth may be missing, in which case describeParty names only the other party. There is no
  // unpriced text, since the network's own coin needs no token list.
  createMenuItem: (notification, wording) => {
    const { amount } = notification.payload.data;
    return {
      ...rowOf(notification),
      title: writeTransfer(notification, wording.write(writeCoins(notification))),
      description: { start: describeParty(notification, amount.usd && formatDollars(amount.usd), wording) },
      image: { token: coinOf(notification) },
    };
  },
  createModalDetails: (notification) =>
    completeDetails(notification, {
      title: titleOfTransfer(notification),
      fields: [
        {
          type: ModalFieldType.ASSET,
          label: strings('notifications.modal.amount'),
          token: coinOf(notification),
          amount: writeCoins(notification),
          usd: notification.payload.data.amount.usd && formatDollars(notification.payload.data.amount.usd),
        },
        ...getPartyFields(notification),
      ],
    }),
};

type Coins = Activity<typeof ETH_SENT | typeof ETH_RECEIVED>;
/**
 * This and coinOf are defined below the state that uses them. That works because the state calls
 * them only when a row or page is built, after the module has loaded.
 */
const writeCoins = ({ payload: { data, network } }: Coins) =>
  `${formatTokenQuantity(data.amount.eth, locale)} ${network.native_symbol}`;
/**
 * A native coin has no contract, so the zero address takes its place, and no image is given.
 */
const coinOf = (notification: Coins): TokenPicture => ({
  address: ZERO_ADDRESS,
  chainId: chainOf(notification),
  name: notification.payload.network.native_symbol,
});

const tokenState: NotificationState<typeof ERC20_SENT | typeof ERC20_RECEIVED> = {
  guardFn: isOfTypeNodeGuard([ERC20_SENT, ERC20_RECEIVED]),
  // Builds the description twice, because whether the token is in a token list is not known here.
  // The second omits the worth: "$3.00 from" a name becomes "From" that name. For a minted token
  // it is the mint text alone.
  createMenuItem: (notification, wording) => {
    const { token } = notification.payload.data;
    return {
      ...rowOf(notification),
      title: writeTransfer(notification, wording.write(getTokenAmount(token))),
      description: {
        start: describeParty(notification, getTokenUSDAmount(token), wording),
        unpriced: describeParty(notification, undefined, wording),
      },
      image: { token: pictureOf(notification, token) },
    };
  },
  createModalDetails: (notification) =>
    completeDetails(notification, {
      title: titleOfTransfer(notification),
      fields: [
        assetField('notifications.modal.amount', notification, notification.payload.data.token),
        ...getPartyFields(notification),
      ],
    }),
};

type NftKind = typeof ERC721_SENT | typeof ERC721_RECEIVED | typeof ERC1155_SENT | typeof ERC1155_RECEIVED;
/**
 * The owner is the account the notification belongs to, taken from the payload's address and not
 * from either side of the transfer.
 */
const nftOf = (notification: Activity<NftKind>, { collection, token_id: tokenId }: NotificationNft) => ({
  chainId: chainOf(notification),
  address: collection.address as Hex,
  tokenId,
  owner: notification.payload.address,
});

const nftState: NotificationState<NftKind> = {
  guardFn: isOfTypeNodeGuard([ERC721_SENT, ERC721_RECEIVED, ERC1155_SENT, ERC1155_RECEIVED]),
  // Takes only nameOf from the wording, as an NFT row contains no amount to mask. A received mint
  // shows the NFT's name with the mint text, and any other transfer shows the name with the other
  // party.
  createMenuItem: (notification, { nameOf }) => {
    const { nft, from, to } = notification.payload.data;
    const isOut = isSent(notification);
    const name = nameOf(isOut ? to : from, chainOf(notification));
    return {
      ...rowOf(notification),
      title: strings(isOut ? 'notifications.item.nft_sent' : 'notifications.item.nft_received'),
      description: {
        start:
          describeMinted(notification, nft.name) ??
          strings(isOut ? 'notifications.item.nft_to' : 'notifications.item.nft_from', { nft: nft.name, name }),
      },
      image: { nft: nftOf(notification, nft) },
    };
  },
  // The NFT appears as the header picture, and its name, token id and collection follow as fields
  // above the two addresses.
  createModalDetails: (notification) => {
    const { nft } = notification.payload.data;
    return completeDetails(notification, {
      title: strings(isSent(notification) ? 'notifications.item.nft_sent' : 'notifications.item.nft_received'),
      header: { type: ModalHeaderType.NFT_IMAGE, nft: nftOf(notification, nft) },
      fields: [
        { type: ModalFieldType.NFT_IMAGE, name: nft.name, tokenId: nft.token_id },
        { type: ModalFieldType.NFT_COLLECTION_IMAGE, collectionName: nft.collection.name },
        ...getPartyFields(notification),
      ],
    });
  },
};

/**
 * The names follow the user's view: token_in went into the swap and was given, token_out came out
 * and was received. The row shows the picture of the received token.
 */
const swapState: NotificationState<typeof NEMBRA_SWAP_COMPLETED> = {
  guardFn: isOfTypeNodeGuard([NEMBRA_SWAP_COMPLETED]),
  createMenuItem: (notification, { write }) => {
    const { token_in: given, token_out: got } = notification.payload.data;
    return {
      ...rowOf(notification),
      title: strings('notifications.item.swap'),
      description: {
        start: strings('notifications.item.given_for_got', {
          given: write(getTokenAmount(given)),
          got: write(getTokenAmount(got)),
        }),
      },
      image: { token: pictureOf(notification, got) },
    };
  },
  // The rate counts received tokens for one given token. With a rate of 2, ETH given and DAI
  // received, it reads "1 ETH = 2 DAI". Swapping the two symbols would turn its meaning around.
  createModalDetails: (notification) => {
    const { token_in: given, token_out: got, rate } = notification.payload.data;
    return completeDetails(notification, {
      title: strings('notifications.item.swap'),
      fields: [
        assetField('notifications.modal.given', notification, given),
        assetField('notifications.modal.got', notification, got),
        {
          type: ModalFieldType.SWAP_RATE,
          rate: `1 ${given.symbol} = ${formatTokenQuantity(rate, locale)} ${got.symbol}`,
        },
      ],
    });
  },
};

/**
 * The excluded kind has a single staked_eth amount in place of stake_in and stake_out, so
 * withdrawableState handles it.
 */
type StakeKind = Exclude<
  Extract<WalletActivityKind, `rocketpool_${string}` | `lido_${string}`>,
  typeof LIDO_STAKE_READY_TO_BE_WITHDRAWN
>;
/**
 * The Record type requires a title for each stake kind. The guard of stakeState reads these keys
 * while the module loads, so this table has to stay above that state.
 */
const STAKES: Record<StakeKind, TextKey> = {
  [ROCKETPOOL_STAKE_COMPLETED]: 'notifications.item.staked',
  [ROCKETPOOL_UNSTAKE_COMPLETED]: 'notifications.item.unstaked',
  [LIDO_STAKE_COMPLETED]: 'notifications.item.staked',
  [LIDO_WITHDRAWAL_REQUESTED]: 'notifications.item.withdrawal_requested',
  [LIDO_WITHDRAWAL_COMPLETED]: 'notifications.item.withdrawal_completed',
};

const stakeState: NotificationState<StakeKind> = {
  guardFn: isOfTypeNodeGuard(Object.keys(STAKES) as StakeKind[]),
  createMenuItem: (notification, { write }) => {
    const { stake_in: given, stake_out: got } = notification.payload.data;
    return {
      ...rowOf(notification),
      title: strings(STAKES[notification.type]),
      description: {
        start: strings('notifications.item.given_for_got', {
          given: write(getTokenAmount(given)),
          got: write(getTokenAmount(got)),
        }),
      },
      image: { token: pictureOf(notification, got) },
    };
  },
  // A requested withdrawal has not paid out yet, so its second amount is labelled as still to
  // come. For the other kinds the same field is labelled as received.
  createModalDetails: (notification) => {
    const { stake_in: given, stake_out: got } = notification.payload.data;
    const isWaiting = notification.type === LIDO_WITHDRAWAL_REQUESTED;
    return completeDetails(notification, {
      title: strings(STAKES[notification.type]),
      fields: [
        assetField('notifications.modal.given', notification, given),
        assetField(isWaiting ? 'notifications.modal.to_come' : 'notifications.modal.got', notification, got),
        providerField(notification),
      ],
    });
  },
};

/**
 * Covers a stake that can now be withdrawn. There is one amount and no exchange, so the row and
 * the page both show just the staked token.
 */
const withdrawableState: NotificationState<typeof LIDO_STAKE_READY_TO_BE_WITHDRAWN> = {
  guardFn: isOfTypeNodeGuard([LIDO_STAKE_READY_TO_BE_WITHDRAWN]),
  createMenuItem: (notification, { write }) => {
    const { staked_eth: stake } = notification.payload.data;
    return {
      ...rowOf(notification),
      title: strings('notifications.item.withdrawal_ready'),
      description: { start: strings('notifications.item.can_withdraw', { amount: write(getTokenAmount(stake)) }) },
      image: { token: pictureOf(notification, stake) },
    };
  },
  createModalDetails: (notification) =>
    completeDetails(notification, {
      title: strings('notifications.item.withdrawal_ready'),
      fields: [
        assetField('notifications.modal.to_withdraw', notification, notification.payload.data.staked_eth),
        providerField(notification),
      ],
    }),
};

/**
 * Everything that does not start with "lido" is called Rocket Pool. That holds for the kinds of
 * the two staking states that call this, but a third provider would need its own case.
 */
const providerField = ({ type }: WalletActivityNotification): ModalField => ({
  type: ModalFieldType.STAKING_PROVIDER,
  stakingProvider: type.startsWith('lido') ? 'Lido' : 'Rocket Pool',
});

/**
 * A kind must also be in the guard of the state it is assigned to. Otherwise its row could still
 * be built, but isValidNotificationComponent would be false and its page undefined.
 * NotificationComponentState spreads this table and checks there that no trigger type is left out.
 */
export const walletActivityStates = {
  [ETH_SENT]: coinState,
  [ETH_RECEIVED]: coinState,
  [ERC20_SENT]: tokenState,
  [ERC20_RECEIVED]: tokenState,
  [ERC721_SENT]: nftState,
  [ERC721_RECEIVED]: nftState,
  [ERC1155_SENT]: nftState,
  [ERC1155_RECEIVED]: nftState,
  [NEMBRA_SWAP_COMPLETED]: swapState,
  [ROCKETPOOL_STAKE_COMPLETED]: stakeState,
  [ROCKETPOOL_UNSTAKE_COMPLETED]: stakeState,
  [LIDO_STAKE_COMPLETED]: stakeState,
  [LIDO_WITHDRAWAL_REQUESTED]: stakeState,
  [LIDO_WITHDRAWAL_COMPLETED]: stakeState,
  [LIDO_STAKE_READY_TO_BE_WITHDRAWN]: withdrawableState,
};
