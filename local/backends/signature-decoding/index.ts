/*
 * Turns typed data into a list of the approvals or asset movements that signing it would allow.
 * The handler validates the outer structure, then the normal scenario tries the message as a
 * permit and after that as a marketplace order. Both readers recognise a message by its fields,
 * not by its primary type, and return undefined when it doesn't fit. Amounts pass through one
 * schema, so the readers work with decimal strings.
 */
import type { DecodedStateChange, TypedData } from '@nembra/signature-controller';
import * as v from 'valibot';
import { type Backend, notFound, type Respond } from '../backend';
import { readInput } from '../readInput';

/** Decodes the effects of signed typed data: POST /signature/<hex chain id> with the typed data. */
export function createSignatureDecoding() {
  const answer =
    (decode: (data: TypedData) => DecodedStateChange[] | undefined): Respond =>
    ({ method, path, body }) => {
      if (method !== 'POST' || !/^\/signature\/0x[0-9a-f]+$/i.test(path)) return notFound;
      const stateChanges = decode(readInput(TypedDataSchema, body) as unknown as TypedData);
      const error = { type: 'UNSUPPORTED_MESSAGE', message: 'This kind of message is not supported' };
      // An empty list is truthy, so it is sent as a decoded result without changes; only undefined
      // leads to the error.
      return { body: stateChanges ? { stateChanges } : { error } };
    };
  return {
    scenarios: {
      normal: answer((data) => readPermit(data) ?? readOrder(data)),
      empty: answer(() => []),
      wrong: () => ({ body: { stateChanges: [{ changeType: 'APPROVE', assetType: 'ERC20', amount: -1 }] } }),
    },
  } satisfies Backend;
}

const RecordSchema = v.record(v.string(), v.unknown());
const TypedDataSchema = v.object({
  types: RecordSchema,
  primaryType: v.string(),
  domain: RecordSchema,
  message: RecordSchema,
});

const AddressSchema = v.pipe(v.string(), v.regex(/^0x[0-9a-f]{40}$/i));
/**
 * Brings numbers, decimal strings and hex strings to one form: "0x10" becomes "16", and "0x0"
 * becomes "0", the value that readPermit takes for a revocation.
 */
const AmountSchema = v.pipe(
  v.union([v.string(), v.number()]),
  v.transform((value) => BigInt(value).toString()),
);
const GrantSchema = v.object({ token: AddressSchema, amount: AmountSchema });
/**
 * A single grant is wrapped, so later code can rely on an array in both cases.
 */
const ListOrOne = v.union([
  v.array(GrantSchema),
  v.pipe(
    GrantSchema,
    v.transform((grant) => [grant]),
  ),
]);

/**
 * The first matching variant wins, and its output keeps only the fields that the variant declares.
 * That is why readPermit can tell the variants apart by testing which keys exist.
 */
const PermitSchema = v.union([
  v.object({ spender: AddressSchema, value: AmountSchema }),
  v.object({ spender: AddressSchema, allowed: v.boolean() }),
  v.pipe(
    v.object({ spender: AddressSchema, details: ListOrOne }),
    v.transform(({ spender, details }) => ({ spender, grants: details })),
  ),
  v.pipe(
    v.object({ spender: AddressSchema, permitted: ListOrOne }),
    v.transform(({ spender, permitted }) => ({ spender, grants: permitted })),
  ),
]);

/**
 * The largest uint256, used for permits that grant everything with a flag and state no amount.
 */
const ALL = (2n ** 256n - 1n).toString();

function readPermit({ domain, message }: TypedData): DecodedStateChange[] | undefined {
  const { success, output } = v.safeParse(PermitSchema, message);
  if (!success) return undefined;
  const token = String(domain.verifyingContract);
  // With `allowed: true` the amount is ALL; with `allowed: false` it is "0" and ends up as
  // REVOKE_APPROVE. Permits with a list of grants ignore this amount and the domain's contract,
  // since each grant brings its own token.
  const amount = 'value' in output ? output.value : 'allowed' in output && output.allowed ? ALL : '0';
  const grants = 'grants' in output ? output.grants : [{ token, amount }];
  return grants.map((grant) => ({
    assetType: 'ERC20',
    changeType: grant.amount === '0' ? 'REVOKE_APPROVE' : 'APPROVE',
    address: output.spender as `0x${string}`,
    amount: grant.amount,
    contractAddress: grant.token as `0x${string}`,
  }));
}

/** Token standards, by the marketplace's item type. */
const KINDS = ['NONE', 'ERC20', 'ERC721', 'ERC1155', 'ERC721', 'ERC1155'] as const;

/**
 * The range 0 to 5 matches the indexes of KINDS, where 4 and 5 give the same standards as 2 and 3.
 */
const ItemSchema = v.object({
  itemType: v.pipe(v.union([v.string(), v.number()]), v.transform(Number), v.integer(), v.minValue(0), v.maxValue(5)),
  token: AddressSchema,
  identifierOrCriteria: AmountSchema,
  startAmount: AmountSchema,
});
const OrderSchema = v.object({
  offerer: AddressSchema,
  offer: v.pipe(v.array(ItemSchema), v.nonEmpty()),
  consideration: v.array(v.object({ ...ItemSchema.entries, recipient: AddressSchema })),
});

/**
 * Reads a marketplace order: a listing offers an NFT, a bid offers money. Only the signer's share of the payment
 * counts as received.
 */
function readOrder({ message }: TypedData): DecodedStateChange[] | undefined {
  const { success, output: order } = v.safeParse(OrderSchema, message);
  if (!success) return undefined;
  const isOwn = ({ recipient }: { recipient: string }) => recipient.toLowerCase() === order.offerer.toLowerCase();
  const isListing = order.offer.some(({ itemType }) => itemType > 1);
  // If the signer offers an item of type 2 and the consideration pays 95 to the signer and 5 to
  // someone else, the result is one LISTING and one RECEIVE of 95.
  return [
    ...order.offer.map((item) => toChange(item, isListing ? 'LISTING' : 'BIDDING')),
    ...order.consideration.filter(isOwn).map((item) => toChange(item, 'RECEIVE')),
  ];
}

/**
 * Type 0 is the chain's coin and gets no contract; only types above 1 get a token id.
 */
function toChange(
  { itemType, token, identifierOrCriteria, startAmount }: v.InferOutput<typeof ItemSchema>,
  changeType: DecodedStateChange['changeType'],
): DecodedStateChange {
  const assetType = KINDS[itemType] ?? 'NONE';
  return {
    changeType,
    assetType,
    amount: startAmount,
    ...(itemType > 0 && { contractAddress: token as `0x${string}` }),
    ...(itemType > 1 && { tokenID: identifierOrCriteria }),
  };
}
