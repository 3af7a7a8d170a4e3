import { ApprovalType, type Hex, isHex, MAX_UINT256, resemblesAddress } from '@nembra/primitives';
import { readTypedData, type SignatureRequest, type TypedData, type ValueTree } from '@nembra/signature-controller';
import { type Approval, ApproveMethod, readApproval, unfoldCall } from '@nembra/transaction-controller';

/** One token or collectible that a signed permit lets the spender take. */
export type PermitGrant = {
  tokenAddress: Hex;
  /** In the smallest unit. Undefined if the data have no readable amount. */
  value?: bigint;
  /** Whether the value is the id of a collectible. */
  isCollectible: boolean;
  /** Undefined for a method that sets the amount. */
  approveMethod?: ApproveMethod;
  /** When the permission expires, in Unix seconds as decimal digits. */
  expiration?: string;
};

export type Permit = {
  spender: Hex;
  /** Further spenders, if one signature contains several approvals. */
  otherSpenders?: Hex[];
  /** The signature also allows calls that are no approvals, and that may take more than the grants. */
  hasOtherCalls?: boolean;
  grants: PermitGrant[];
  /** Until when the signature can be used, in Unix seconds as decimal digits. */
  deadline?: string;
  /** Whether the permit is used up by one transfer, and leaves no allowance. */
  isOnce: boolean;
};

export const isRecognizedPermit = (request: SignatureRequest | undefined) => getPermit(request) !== undefined;

/** Whether the data are a marketplace order, or several in one signature. */
export function isRecognizedOrder(request: SignatureRequest | undefined): boolean {
  const data = getTypedData(request);
  if (!data) return false;
  const { types, primaryType } = data;
  const fieldsOf = (type: string) => (Object.hasOwn(types, type) ? (types[type] ?? []) : []);
  const inner = fieldsOf(primaryType).map(({ type }) => type.replace(/\[.*$/, ''));
  return [primaryType, ...inner].some((type) => {
    const names = fieldsOf(type).map(({ name }) => name);
    return names.includes('offer') && names.includes('consideration');
  });
}

export function getTypedData(request: SignatureRequest | undefined): TypedData | undefined {
  if (request?.type !== ApprovalType.EthSignTypedData || request.version === 'V1') return undefined;
  return request.messageParams.data;
}

type Reading = ReturnType<typeof readTypedData> & { permit?: Permit };

// Cached, because every name on the screen reads this, and a message may have a thousand. A request's data never
// change.
const readings = new WeakMap<TypedData, Reading>();

/** The parts of the data that are covered by the signature. */
export function readSignedFields(data: TypedData): Reading {
  const known = readings.get(data);
  if (known) return known;
  const { domain, message } = readTypedData(data);
  const reading = { domain, message, permit: readPermit(domain, message) };
  readings.set(data, reading);
  return reading;
}

/** The permit in the request, read from its signed fields only. */
export function getPermit(request: SignatureRequest | undefined): Permit | undefined {
  const data = getTypedData(request);
  return data && readSignedFields(data).permit;
}

/**
 * Recognizes a permit by its fields, not by its type name, because a token may use a name of its own. Supported are
 * EIP-2612, DAI, Permit2 (one token or several, as allowance or as single transfer), permits for a whole collection,
 * and those by which lending protocols let others borrow against savings or take them.
 */
export function readPermit(domain: ValueTree, message: ValueTree): Permit | undefined {
  const deadline = readNumber(message, 'deadline', 'sigDeadline', 'expiry', 'validBefore');
  const called = readCalledPermit(readSignedCall(domain, message));
  if (called) return { ...called, deadline: deadline?.toString() };
  const spender =
    readAddress(message, 'spender') ??
    readAddress(message, 'delegatee') ??
    (message.isAllowed && readAddress(message, 'manager')) ??
    (message.isAuthorized && readAddress(message, 'authorized')) ??
    (message.approved && readAddress(message, 'operator'));
  const isOnce = typeof message.permitted?.value === 'object';
  const details = message.permitted ?? message.details;
  const grants =
    typeof details?.value === 'object'
      ? toRecords(details.type, details.value).flatMap((record) => readGrant(record, readAddress(record, 'token')))
      : readGrant(message, readAddress(message, 'token') ?? readAddress(domain, 'verifyingContract'));
  if (!spender || grants.length === 0) return undefined;
  // In DAI's form, zero means "no deadline".
  const isEndless = deadline === 0n && message.allowed !== undefined;
  return { spender, grants, isOnce, deadline: isEndless ? undefined : deadline?.toString() };
}

/**
 * The call in a "meta transaction" or in the permit of a vault connector: anybody who submits it to the contract has it
 * executed as if the signer had called.
 */
export function readSignedCall(domain: ValueTree, message: ValueTree): { to: Hex; data: Hex } | undefined {
  const to = readAddress(domain, 'verifyingContract');
  const data = (message.functionSignature ?? (message.nonceNamespace && message.data))?.value;
  return to && isHex(data) ? { to, data } : undefined;
}

function readCalledPermit(call: { to: Hex; data: Hex } | undefined): Permit | undefined {
  const parts = listSignedCalls(call);
  const changes = parts.flatMap((part) => readApproval(part) ?? []);
  const approvals = changes.filter(({ approveMethod }) => approveMethod !== ApproveMethod.DECREASE_ALLOWANCE);
  const [spender, ...otherSpenders] = new Set(approvals.map((approval) => approval.spender));
  if (!spender) return undefined;
  const hasOtherCalls = changes.length < parts.length;
  return { spender, otherSpenders, hasOtherCalls, grants: approvals.map(toGrant), isOnce: false };
}

function listSignedCalls(call: { to: Hex; data: Hex } | undefined): { to: Hex; data: Hex }[] {
  try {
    return call ? unfoldCall(call) : [];
  } catch {
    // The calls within cannot be read.
    return [];
  }
}

function toGrant({ approveMethod, expiration, isOfLender, tokenAddress, value }: Approval): PermitGrant {
  const isCollectible = approveMethod === ApproveMethod.SET_APPROVAL_FOR_ALL && !isOfLender;
  const amount = isOfLender && value > 0n ? MAX_UINT256 : value;
  return { approveMethod, tokenAddress, value: amount, isCollectible, expiration };
}

function readGrant(record: ValueTree, tokenAddress: Hex | undefined): PermitGrant[] {
  const { approved, operator, value, amount, increment, tokenId } = record;
  if (tokenAddress && operator && typeof approved?.value === 'boolean') {
    const approveMethod = ApproveMethod.SET_APPROVAL_FOR_ALL;
    return [{ approveMethod, tokenAddress, value: approved.value ? 1n : 0n, isCollectible: true }];
  }
  const allowed = record.allowed ?? record.isAllowed ?? record.isAuthorized;
  if (!tokenAddress || !(allowed ?? value ?? amount ?? increment ?? tokenId)) return [];
  const isAllOrNothing = typeof allowed?.value === 'boolean';
  const units = readNumber(record, 'value', 'amount', 'increment', 'tokenId');
  return [
    {
      tokenAddress,
      value: isAllOrNothing ? (allowed.value ? MAX_UINT256 : 0n) : units,
      isCollectible: !allowed && !value && !amount && !increment,
      ...(increment && { approveMethod: ApproveMethod.INCREASE_ALLOWANCE }),
      expiration: readNumber(record, 'expiration')?.toString(),
    },
  ];
}

export function toRecords(type: string, value: ValueTree): ValueTree[] {
  if (!type.endsWith(']')) return [value];
  return Object.values(value).flatMap((item) =>
    typeof item.value === 'object' ? toRecords(item.type, item.value) : [],
  );
}

export function readAddress(tree: ValueTree, name: string): Hex | undefined {
  const value = tree[name]?.value;
  return typeof value === 'string' && resemblesAddress(value) ? (value.toLowerCase() as Hex) : undefined;
}

export function readNumber(tree: ValueTree, ...names: string[]): bigint | undefined {
  const entry = names.map((name) => tree[name]).find((found) => found !== undefined);
  return entry && /^uint\d*$/.test(entry.type) && typeof entry.value === 'string' ? BigInt(entry.value) : undefined;
}
