import { Mutex } from '@nembra/controller-host';
import { isEqualJson, isRecord, tryParseJson } from '@nembra/primitives';
import { isHash } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '../storage';
import { isRedemptionSubmission, type VornRedemptionSubmission } from './redemption-submission';

export const VORN_WORKFLOW_KINDS = ['ORDER', 'RELEASE', 'CLAIM', 'REDEMPTION'] as const;
export type VornWorkflowKind = (typeof VORN_WORKFLOW_KINDS)[number];

export type StoredVornPayment = { txHash: string; logIndex?: number };

/** The terms of an order's payment, as the user has accepted them. */
export type StoredVornLegTerms = {
  assetId: string;
  symbol: string;
  tokenAddress: string;
  decimals: number;
  amountRaw: string;
  collectionAddress: string;
};

/** The data that resumes a workflow after a restart. */
export type StoredVornWorkflow = {
  kind: VornWorkflowKind;
  /** The record's id at the back end. */
  id: string;
  /** The hash of the single payment: an order's USDT, or a redemption's VORN. */
  txHash?: string;
  logIndex?: number;
  /** The id of the wallet's transaction, which is known before its hash. */
  transactionId?: string;
  /** Payments of an order with several legs, by asset id. */
  paymentLegs?: Record<string, StoredVornPayment>;
  legTerms?: StoredVornLegTerms[];
};

/** A creation request. Sending it again with the same request id returns the same record. */
export type VornCreationRequest = {
  kind: VornWorkflowKind;
  quoteId: string;
  requestId: string;
  redemptionSubmission?: VornRedemptionSubmission;
  /** An order's terms, in case the response to its creation is lost. */
  legTerms?: StoredVornLegTerms[];
};

type Workflows = Partial<Record<VornWorkflowKind, StoredVornWorkflow>>;
type CreationRequests = Partial<Record<VornWorkflowKind, VornCreationRequest>>;
type Owner = [wallet: string, chainId: number];

const keyOf = (family: 'active' | 'creation' | 'archive', [wallet, chainId]: Owner) =>
  `VORN_WORKFLOWS_V1:${family}:${chainId}:${wallet.toLowerCase()}`;

export async function getStoredVornWorkflow(
  wallet: string,
  chainId: number,
  kind: VornWorkflowKind,
): Promise<StoredVornWorkflow | undefined> {
  return (await readWorkflows([wallet, chainId])).entries[kind];
}

export async function storeVornWorkflow(wallet: string, chainId: number, workflow: StoredVornWorkflow): Promise<void> {
  requireWorkflow(workflow);
  await changeWorkflows([wallet, chainId], (workflows) => {
    workflows[workflow.kind] = workflow;
    return true;
  });
}

/** Replaces the active workflow of the same kind if it has the same id. Resolves to false if it has not. */
export async function updateStoredVornWorkflowIfActive(
  wallet: string,
  chainId: number,
  workflow: StoredVornWorkflow,
): Promise<boolean> {
  requireWorkflow(workflow);
  return changeWorkflows([wallet, chainId], (workflows) => {
    if (workflows[workflow.kind]?.id !== workflow.id) return false;
    workflows[workflow.kind] = workflow;
    return true;
  });
}

/** Removes the workflow of one kind, or all of them without `kind`. */
export async function clearStoredVornWorkflow(wallet: string, chainId: number, kind?: VornWorkflowKind): Promise<void> {
  await changeWorkflows([wallet, chainId], (workflows) => {
    for (const cleared of kind ? [kind] : VORN_WORKFLOW_KINDS) delete workflows[cleared];
    return true;
  });
}

/** Removes a workflow, unless its payments have changed since the caller read it. */
export async function clearStoredVornWorkflowIfMatches(
  wallet: string,
  chainId: number,
  workflow: StoredVornWorkflow,
): Promise<boolean> {
  requireWorkflow(workflow);
  return changeWorkflows([wallet, chainId], (workflows) => {
    const active = workflows[workflow.kind];
    if (!active || !isSameEvidence(active, workflow)) return false;
    delete workflows[workflow.kind];
    return true;
  });
}

export async function getStoredVornCreationRequest(
  wallet: string,
  chainId: number,
  kind: VornWorkflowKind,
): Promise<VornCreationRequest | undefined> {
  return (await getStoredCreationRequests([wallet, chainId])).entries[kind];
}

/** Stores a creation request. A signed redemption cannot be replaced until it is cleared. */
export async function storeVornCreationRequest(
  wallet: string,
  chainId: number,
  request: VornCreationRequest,
): Promise<void> {
  requireCreationRequest(request);
  const { kind, quoteId, requestId, legTerms, redemptionSubmission: given } = request;
  await changeCreationRequests([wallet, chainId], (requests) => {
    const existing = requests[kind];
    const signed = existing?.redemptionSubmission;
    if (existing && signed) {
      requireSubmission(signed, [wallet, chainId], existing, 'Invalid stored VORN redemption submission metadata');
      const isSame = isSameRequest(existing, request) && (!given || isEqualJson(given, signed));
      if (!isSame) throw new Error('The current VORN redemption request must be recovered');
    }
    if (given) requireSubmission(given, [wallet, chainId], request, 'Invalid VORN redemption submission metadata');
    const redemptionSubmission = signed ?? given;
    requests[kind] = {
      kind,
      quoteId,
      requestId,
      ...(legTerms && { legTerms }),
      ...(redemptionSubmission && { redemptionSubmission }),
    };
    return true;
  });
}

export async function clearStoredVornCreationRequest(
  wallet: string,
  chainId: number,
  kind: VornWorkflowKind,
): Promise<void> {
  await changeCreationRequests([wallet, chainId], (requests) => {
    delete requests[kind];
    return true;
  });
}

export async function clearStoredVornCreationRequestIfMatches(
  wallet: string,
  chainId: number,
  request: VornCreationRequest,
): Promise<boolean> {
  requireCreationRequest(request);
  return changeCreationRequests([wallet, chainId], (requests) => {
    const existing = requests[request.kind];
    if (!existing || !isSameRequest(existing, request)) return false;
    delete requests[request.kind];
    return true;
  });
}

export async function getStoredVornRedemptionSubmission(
  wallet: string,
  chainId: number,
): Promise<VornRedemptionSubmission | undefined> {
  const request = await getStoredVornCreationRequest(wallet, chainId, 'REDEMPTION');
  const submission = request?.redemptionSubmission;
  if (!request || !submission) return undefined;
  requireSubmission(submission, [wallet, chainId], request, 'Invalid stored VORN redemption submission metadata');
  return submission;
}

/** Stores a signed redemption with its request. Resolves to false if the stored request or signature differs. */
export async function storeVornRedemptionSubmissionIfRequestMatches(
  wallet: string,
  chainId: number,
  request: VornCreationRequest,
  submission: VornRedemptionSubmission,
): Promise<boolean> {
  const message = 'Invalid VORN redemption submission metadata';
  if (!isStoredCreationRequest(request)) throw new Error(message);
  const copy = copyAsJson(submission);
  requireSubmission(copy, [wallet, chainId], request, message);
  return changeCreationRequests([wallet, chainId], (requests) => {
    const existing = requests.REDEMPTION;
    if (!existing || !isSameRequest(existing, request)) return false;
    const signed = existing.redemptionSubmission;
    if (signed && !isEqualJson(signed, copy)) return false;
    requests.REDEMPTION = { ...existing, redemptionSubmission: copy };
    return true;
  });
}

/** Paid orders that the user has archived. Rejects if the data is damaged: an empty list would hide a payment. */
export async function getArchivedVornOrderPayments(wallet: string, chainId: number): Promise<StoredVornWorkflow[]> {
  const text = await KeyValueStorage.getItem(keyOf('archive', [wallet, chainId]));
  if (text === undefined) return [];
  const list = tryParseJson(text);
  const isWhole = Array.isArray(list) && list.every((entry) => isStoredWorkflow(entry) && isPaidOrder(entry));
  if (!isWhole) throw new Error('Invalid archived VORN order payment data');
  return list as StoredVornWorkflow[];
}

/**
 * Moves the active order's payments to the archive. Resolves to false if another order is active or nothing was paid.
 * The archive is written first, so that a crash in between cannot lose a payment.
 */
export function archiveStoredVornOrderPayment(
  wallet: string,
  chainId: number,
  orderId: string,
  snapshot?: StoredVornWorkflow,
  assertCanContinue: () => void = () => {},
): Promise<boolean> {
  const owner: Owner = [wallet, chainId];
  return enqueueStorageMutation(async () => {
    assertCanContinue();
    const workflows = await readWorkflows(owner);
    assertCanContinue();
    const active = workflows.entries.ORDER;
    const candidate = snapshot ?? active;
    if (active?.id !== orderId || candidate?.id !== orderId) return false;
    if (!isStoredWorkflow(candidate) || !isPaidOrder(candidate)) return false;
    const archive = await getArchivedVornOrderPayments(wallet, chainId);
    assertCanContinue();
    await writeArchive(owner, [...archive.filter(({ id }) => id !== orderId), candidate]);
    delete workflows.entries.ORDER;
    await writeEntries(keyOf('active', owner), workflows);
    return true;
  });
}

/** Replaces the order's entry in the archive. A workflow without a payment removes the entry. */
export async function storeArchivedVornOrderPayment(
  wallet: string,
  chainId: number,
  workflow: StoredVornWorkflow,
): Promise<void> {
  if (!isStoredWorkflow(workflow) || workflow.kind !== 'ORDER') {
    throw new Error('Invalid archived VORN order payment');
  }
  await changeArchive(
    [wallet, chainId],
    (others) => (isPaidOrder(workflow) ? [...others, workflow] : others),
    workflow,
  );
}

export function clearArchivedVornOrderPayment(wallet: string, chainId: number, orderId: string): Promise<void> {
  return changeArchive([wallet, chainId], (others) => others, { id: orderId });
}

export function hasPaymentEvidence({ txHash, paymentLegs }: StoredVornWorkflow): boolean {
  return txHash !== undefined || Object.keys(paymentLegs ?? {}).length > 0;
}

function isStoredWorkflow(value: unknown): value is StoredVornWorkflow {
  if (!isRecord(value)) return false;
  const { kind, id, txHash, transactionId, logIndex, paymentLegs, legTerms } = value;
  return (
    isKind(kind) &&
    isText(id) &&
    (txHash === undefined || isHash(txHash)) &&
    (transactionId === undefined || isText(transactionId)) &&
    isLogIndex(logIndex) &&
    (legTerms === undefined || Array.isArray(legTerms)) &&
    (paymentLegs === undefined ||
      (isRecord(paymentLegs) &&
        Object.entries(paymentLegs).every(
          ([assetId, leg]) => assetId !== '' && isRecord(leg) && isHash(leg.txHash) && isLogIndex(leg.logIndex),
        )))
  );
}

function isStoredCreationRequest(value: unknown): value is VornCreationRequest {
  return isRecord(value) && isKind(value.kind) && isText(value.quoteId) && isText(value.requestId);
}

const isKind = (value: unknown): value is VornWorkflowKind => VORN_WORKFLOW_KINDS.some((kind) => kind === value);
const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
const isLogIndex = (value: unknown) => value === undefined || (Number.isSafeInteger(value) && Number(value) >= 0);
const isPaidOrder = (workflow: StoredVornWorkflow) => workflow.kind === 'ORDER' && hasPaymentEvidence(workflow);
const isSameRequest = (one: VornCreationRequest, other: VornCreationRequest) =>
  one.quoteId === other.quoteId && one.requestId === other.requestId;

function isSameEvidence(one: StoredVornWorkflow, other: StoredVornWorkflow): boolean {
  return (
    one.id === other.id &&
    one.txHash?.toLowerCase() === other.txHash?.toLowerCase() &&
    one.transactionId === other.transactionId &&
    one.logIndex === other.logIndex &&
    JSON.stringify(one.paymentLegs ?? {}) === JSON.stringify(other.paymentLegs ?? {})
  );
}

function requireWorkflow(workflow: StoredVornWorkflow): void {
  if (!isStoredWorkflow(workflow)) throw new Error('Invalid VORN workflow state');
}

function requireCreationRequest(request: VornCreationRequest): void {
  if (!isStoredCreationRequest(request)) throw new Error('Invalid VORN creation request state');
}

function requireSubmission(
  submission: unknown,
  [wallet, chainId]: Owner,
  request: VornCreationRequest,
  message: string,
): asserts submission is VornRedemptionSubmission {
  if (!isRedemptionSubmission(submission, wallet, chainId, request)) throw new Error(message);
}

function copyAsJson(value: unknown): unknown {
  try {
    return JSON.parse(JSON.stringify(value));
  } catch {
    return undefined;
  }
}

/** The valid entries of a stored map. `unreadable` is the whole stored text, if any entry is invalid. */
type Entries<Map> = { entries: Map; unreadable?: string };

async function readWorkflows(owner: Owner): Promise<Entries<Workflows>> {
  const { entries, text } = await readMap(keyOf('active', owner));
  const valid = Object.entries(entries ?? {}).filter(([kind, entry]) => isStoredWorkflow(entry) && entry.kind === kind);
  const isWhole = entries !== undefined && valid.length === Object.keys(entries).length;
  return { entries: Object.fromEntries(valid), ...(!isWhole && { unreadable: text }) };
}

async function getStoredCreationRequests(owner: Owner): Promise<Entries<CreationRequests>> {
  const { entries, text } = await readMap(keyOf('creation', owner));
  const isWhole =
    entries !== undefined &&
    Object.entries(entries).every(([kind, entry]) => isStoredCreationRequest(entry) && entry.kind === kind);
  return isWhole ? { entries: entries as CreationRequests } : { entries: {}, unreadable: text };
}

async function readMap(key: string): Promise<{ entries?: Record<string, unknown>; text?: string }> {
  const text = await KeyValueStorage.getItem(key);
  const entries = text === undefined ? {} : tryParseJson(text);
  return isRecord(entries) ? { entries, text } : { text };
}

const changeWorkflows = (owner: Owner, change: (workflows: Workflows) => boolean) =>
  changeEntries(keyOf('active', owner), () => readWorkflows(owner), change);
const changeCreationRequests = (owner: Owner, change: (requests: CreationRequests) => boolean) =>
  changeEntries(keyOf('creation', owner), () => getStoredCreationRequests(owner), change);

/** Applies a change to the stored entries, and writes them if `change` returns true. */
function changeEntries<Map extends object>(
  key: string,
  read: () => Promise<Entries<Map>>,
  change: (entries: Map) => boolean,
): Promise<boolean> {
  return enqueueStorageMutation(async () => {
    const stored = await read();
    if (!change(stored.entries)) return false;
    await writeEntries(key, stored);
    return true;
  });
}

async function writeEntries(key: string, { entries, unreadable }: Entries<object>): Promise<void> {
  // Keep unreadable data: it may contain a signed redemption or the hash of a payment.
  if (unreadable !== undefined) await KeyValueStorage.setItem(`${key}:unreadable:${Date.now()}`, unreadable);
  if (Object.keys(entries).length === 0) await KeyValueStorage.removeItem(key);
  else await KeyValueStorage.setItem(key, JSON.stringify(entries));
}

async function changeArchive(
  owner: Owner,
  change: (others: StoredVornWorkflow[]) => StoredVornWorkflow[],
  { id }: { id: string },
): Promise<void> {
  await enqueueStorageMutation(async () => {
    const archive = await getArchivedVornOrderPayments(...owner);
    await writeArchive(owner, change(archive.filter((archived) => archived.id !== id)));
  });
}

const writeArchive = (owner: Owner, archive: StoredVornWorkflow[]) =>
  KeyValueStorage.setItem(keyOf('archive', owner), JSON.stringify(archive));

const mutations = new Mutex();

/** Runs all changes one after the other, so that no other write happens between a read and its write. */
function enqueueStorageMutation<Result>(job: () => Promise<Result>): Promise<Result> {
  return mutations.run(job);
}
