import { areAddressesEqual, type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import {
  type DecodedStateChange,
  DecodingDataChangeType,
  type SignatureRequest,
  type ValueTree,
} from '@nembra/signature-controller';
import { TransactionType } from '@nembra/transaction-controller';
import { readTransfer as readTransferOfCall } from '../request/readTransfer';
import {
  getPermit,
  getTypedData,
  readAddress,
  readNumber,
  readSignedCall,
  readSignedFields,
  toRecords,
} from './permits';

/** What the signer gives and gets by the signature alone, without a transaction that they could still reject. */
export type SignedDeal = {
  changes: DecodedStateChange[];
  isOrder: boolean;
  /** What an order pays to another address than the signer's. */
  othersGain?: DecodedStateChange & { address: Hex };
  /** Until when the signature can be used, in Unix seconds as decimal digits. */
  deadline?: string;
};

/** The payment or the order in the data, read from the signed fields only. Undefined for any other data. */
export function getSignedDeal(request: SignatureRequest | undefined): SignedDeal | undefined {
  const data = getTypedData(request);
  if (!request || !data) return undefined;
  const { message } = readSignedFields(data);
  const { from } = request.messageParams;
  return readTransfer(data) ?? readSwapOrder(message, from) ?? readOrders(message, from);
}

/** The address that could take something with this signature, or that an order pays in place of the signer. */
export function getBeneficiary(request: SignatureRequest | undefined): Hex | undefined {
  const deal = getSignedDeal(request);
  return getPermit(request)?.spender ?? (deal?.othersGain ?? deal?.changes[0])?.address;
}

// With any other field the data may be a call, whose value is not all that is spent.
const FIELDS_OF_TRANSFER = [
  ...['from', 'owner', 'holder', 'to', 'value', 'amount'],
  ...['nonce', 'deadline', 'expiry', 'validAfter', 'validBefore'],
];

/** A token payment by signature, such as EIP-3009: anybody who has the signature can trigger the transfer. */
function readTransfer(data: Parameters<typeof readSignedFields>[0]): SignedDeal | undefined {
  const { domain, message } = readSignedFields(data);
  const contractAddress = readAddress(domain, 'verifyingContract');
  const { recipient, amount, tokenId } = readSignedTransfer(domain, message) ?? readNamedTransfer(message);
  if (!contractAddress || !recipient || amount === undefined) return undefined;
  const deadline = readNumber(message, 'validBefore', 'deadline', 'expiry')?.toString();
  const change: DecodedStateChange = {
    changeType: DecodingDataChangeType.Transfer,
    assetType: tokenId === undefined ? 'ERC20' : 'ERC721',
    amount: amount.toString(),
    contractAddress,
    address: recipient,
    ...(tokenId !== undefined && { tokenID: tokenId.toString() }),
  };
  return { changes: [change], isOrder: false, deadline };
}

type Payment = { recipient?: Hex; amount?: bigint; tokenId?: bigint };

function readNamedTransfer(message: ValueTree): Payment {
  if (!Object.keys(message).every((name) => FIELDS_OF_TRANSFER.includes(name))) return {};
  return { recipient: readAddress(message, 'to'), amount: readNumber(message, 'value', 'amount') };
}

function readSignedTransfer(domain: ValueTree, message: ValueTree): Payment | undefined {
  const call = readSignedCall(domain, message);
  const from = readAddress(message, 'from');
  if (!call || !from) return undefined;
  const transfer = readTransferOfCall({ type: TransactionType.tokenMethodTransfer, txParams: { from, ...call } });
  return transfer && { ...transfer, recipient: transfer.recipient.toLowerCase() as Hex };
}

/** Stands for the chain's coin in an order. */
const COIN: Hex = `0x${'e'.repeat(40)}`;

/**
 * An order to swap tokens. The exchange takes the sold tokens by an allowance that it already has, and pays at least
 * the bought amount to the receiver.
 */
function readSwapOrder(message: ValueTree, signer: string): SignedDeal | undefined {
  const [sold, bought, receiver] = ['sellToken', 'buyToken', 'receiver'].map((name) => readAddress(message, name));
  const [price, fee, gain, deadline] = ['sellAmount', 'feeAmount', 'buyAmount', 'validTo'].map((name) =>
    readNumber(message, name),
  );
  if (!sold || !bought || !receiver || price === undefined || fee === undefined || gain === undefined) return undefined;
  // Without a receiver, the signer is paid.
  const isForSigner = receiver === ZERO_ADDRESS || areAddressesEqual(receiver, signer);
  const describe = (changeType: DecodedStateChange['changeType'], token: Hex, amount: bigint): DecodedStateChange => ({
    changeType,
    assetType: 'ERC20',
    amount: amount.toString(),
    ...(token !== COIN && { contractAddress: token }),
  });
  const given = describe(DecodingDataChangeType.Listing, sold, price + fee);
  const gained = describe(DecodingDataChangeType.Receive, bought, gain);
  return {
    changes: isForSigner ? [given, gained] : [given],
    ...(!isForSigner && { othersGain: { ...gained, address: receiver } }),
    isOrder: true,
    deadline: deadline?.toString(),
  };
}

/**
 * An order, or several in one signature. Undefined if one item cannot be read, because the rest would look like all.
 */
function readOrders(message: ValueTree, signer: string): SignedDeal | undefined {
  const orders = findOrders(message);
  const changes = orders.flatMap((order) => readOrder(order, signer));
  if (changes.length === 0 || changes.includes(undefined)) return undefined;
  const [last] = orders.map((order) => readNumber(order, 'endTime') ?? 0n).sort((one, other) => (one < other ? 1 : -1));
  return { changes: changes as DecodedStateChange[], isOrder: true, deadline: last ? String(last) : undefined };
}

function findOrders(tree: ValueTree): ValueTree[] {
  if (tree.offer && tree.consideration) return [tree];
  return Object.values(tree).flatMap(({ value }) => (typeof value === 'object' ? findOrders(value) : []));
}

function readOrder({ offer, consideration }: ValueTree, signer: string): (DecodedStateChange | undefined)[] {
  const itemsOf = (list: ValueTree[string] | undefined) =>
    typeof list?.value === 'object' ? toRecords(list.type, list.value) : [];
  const offered = itemsOf(offer);
  const isListing = offered.some((item) => (readNumber(item, 'itemType') ?? 0n) > 1n);
  const given = isListing ? DecodingDataChangeType.Listing : DecodingDataChangeType.Bidding;
  // Payments to others are not a gain of the signer.
  const gained = itemsOf(consideration).filter((item) => areAddressesEqual(readAddress(item, 'recipient'), signer));
  return [
    ...offered.map((item) => readItem(item, given)),
    ...gained.map((item) => readItem(item, DecodingDataChangeType.Receive)),
  ];
}

/** Indexed by the marketplace's number for each kind. The last two stand for any item of a collection. */
const KINDS = ['NONE', 'ERC20', 'ERC721', 'ERC1155', 'ERC721', 'ERC1155'] as const;
const FIRST_OF_ANY_ITEM = 4;

function readItem(item: ValueTree, changeType: DecodingDataChangeType): DecodedStateChange | undefined {
  const kind = Number(readNumber(item, 'itemType') ?? -1);
  const assetType = KINDS[kind];
  const contractAddress = readAddress(item, 'token') ?? ZERO_ADDRESS;
  const [start, end] = [readNumber(item, 'startAmount'), readNumber(item, 'endAmount')];
  if (!assetType || start === undefined || end === undefined) return undefined;
  // A price may change over time. The worst case counts: the most that is given, the least that is received.
  const isGain = changeType === DecodingDataChangeType.Receive;
  const amount = (isGain ? start < end : start > end) ? start : end;
  const tokenID = readNumber(item, 'identifierOrCriteria')?.toString();
  return {
    changeType,
    assetType,
    amount: amount.toString(),
    ...(kind > 0 && { contractAddress }),
    ...(kind > 1 && kind < FIRST_OF_ANY_ITEM && { tokenID }),
  };
}
