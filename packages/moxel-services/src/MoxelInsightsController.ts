/*
 * Collects the opinions of permitted Moxels on pending transactions and signature requests, and
 * keeps them in state by request id and then by Moxel id. A new request first gets a loading entry
 * for each Moxel, then the Moxels are called side by side and each answer or error replaces its
 * own entry. When the request ends, its entry and the interfaces named in it are deleted. The
 * presence of the entry is the shared signal: an answer that finds none came too late.
 */
import { BaseController, withTimeLimit } from '@nembra/controller-host';
import { getSignatureOriginCaveat, getTransactionOriginCaveat } from '@nembra/moxel-rpc-methods';
import { HandlerType, MoxelEndowments } from '@nembra/moxel-utils';
import { ApprovalType, type Json, ORIGIN_NEMBRA, toErrorMessage, toEvmCaipChainId } from '@nembra/primitives';
import type { SignatureControllerState, SignatureRequest } from '@nembra/signature-controller';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { getMoxelsWithPermission, type PermittedMoxel } from './getMoxelsWithPermission';
import type { MoxelInsightsControllerMessenger, MoxelInsightsControllerState } from './types';

const metadata = {
  insights: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

/**
 * Three minutes, that is 180,000 milliseconds, for each Moxel's answer.
 */
const PATIENCE_MS = 3 * 60_000;

/**
 * A Moxel may answer null. Its entry then stops loading and has neither an interface nor a
 * severity.
 */
type Answer = { id?: string; severity?: 'critical' } | null;

/** Asks Moxels for their opinion on each pending transaction and signature, and stores the answers. */
export class MoxelInsightsController extends BaseController<
  'MoxelInsightsController',
  MoxelInsightsControllerState,
  MoxelInsightsControllerMessenger
> {
  /** The ids of signature requests. Insights for transactions are removed with the transaction. */
  readonly #signatureIds = new Set<string>();

  constructor({
    messenger,
    state,
  }: {
    messenger: MoxelInsightsControllerMessenger;
    state?: Partial<MoxelInsightsControllerState>;
  }) {
    super({ name: 'MoxelInsightsController', metadata, messenger, state: { insights: {}, ...state } });
    messenger.subscribe('TransactionController:unapprovedTransactionAdded', (transaction) =>
      this.#onTransaction(transaction),
    );
    messenger.subscribe('TransactionController:transactionStatusUpdated', ({ transactionMeta: { id, status } }) => {
      // Any status other than unapproved means that the decision has been made, so the insights
      // are no longer needed.
      if (status !== TransactionStatus.unapproved) this.#cleanUp(id);
    });
    messenger.subscribe('SignatureController:stateChange', (next) => this.#onSignatures(next));
  }

  #onTransaction({ id, chainId, txParams, origin }: TransactionMeta): void {
    const moxels = getMoxelsWithPermission(this.messenger, MoxelEndowments.TransactionInsight);
    // The origin is passed on only if the Moxel's permission has the origin caveat set. Otherwise
    // the Moxel gets null.
    this.#ask(id, moxels, HandlerType.OnTransaction, (permission) => ({
      transaction: txParams as Json,
      chainId: toEvmCaipChainId(chainId),
      transactionOrigin: (getTransactionOriginCaveat(permission) && origin) || null,
    }));
  }

  /**
   * Compares the whole state with the known ids, because the event does not say what changed. With
   * 1 and 2 known and 2 and 3 in the state, 1 is cleaned up, 3 is asked about and 2 is left alone.
   */
  #onSignatures({ signatureRequests }: SignatureControllerState): void {
    // Cleaning up deletes the current id from the set during the loop, which a JavaScript Set
    // allows without skipping others.
    for (const id of this.#signatureIds) if (!Object.hasOwn(signatureRequests, id)) this.#cleanUp(id);
    const added = Object.values(signatureRequests).filter(({ id }) => !this.#signatureIds.has(id));
    if (added.length === 0) return;
    const moxels = getMoxelsWithPermission(this.messenger, MoxelEndowments.SignatureInsight);
    for (const request of added) {
      const { id, messageParams } = request;
      // Add the id at once, so that a second state change does not ask again.
      this.#signatureIds.add(id);
      this.#ask(id, moxels, HandlerType.OnSignature, (permission) => ({
        signature: {
          from: messageParams.from,
          data: messageParams.data as Json,
          signatureMethod: getSignatureMethod(request),
        },
        signatureOrigin: (getSignatureOriginCaveat(permission) && messageParams.origin) || null,
      }));
    }
  }

  #ask(
    requestId: string,
    moxels: PermittedMoxel[],
    handler: HandlerType,
    getParams: (permission: PermittedMoxel['permission']) => Record<string, Json>,
  ): void {
    if (moxels.length === 0) return;
    // The loading entries must exist before the calls start, because #record discards outcomes for
    // requests without an entry.
    this.update((state) => {
      state.insights[requestId] = Object.fromEntries(
        moxels.map(({ moxel: { id: moxelId } }) => [moxelId, { moxelId, loading: true }]),
      );
    });
    for (const { moxel, permission } of moxels) {
      const request = { method: handler, params: getParams(permission) };
      // Not awaited, so a slow Moxel does not delay the others. Failures of the call are stored as
      // the Moxel's error.
      void this.#askOne(requestId, { moxelId: moxel.id, origin: ORIGIN_NEMBRA, handler, request });
    }
  }

  async #askOne(
    requestId: string,
    request: { moxelId: string; origin: string; handler: HandlerType; request: { method: string; params: Json } },
  ): Promise<void> {
    const { moxelId } = request;
    try {
      // The Moxel controller extends its own time limit during a dialog, which is too long for a confirmation screen.
      const answer = (await withTimeLimit(
        this.messenger.call('MoxelController:handleRequest', request),
        PATIENCE_MS,
        () => {
          throw new Error('The Moxel did not answer in time.');
        },
      )) as Answer;
      const isWaiting = this.#record(requestId, moxelId, { interfaceId: answer?.id, severity: answer?.severity });
      // The request ended before the Moxel answered, so its interface will never be shown.
      if (!isWaiting && answer?.id) this.messenger.call('MoxelInterfaceController:deleteInterface', answer.id);
    } catch (error) {
      this.#record(requestId, moxelId, { error: toErrorMessage(error) });
    }
  }

  /**
   * Returns false, and stores nothing, if the request has already been cleaned up.
   */
  #record(
    requestId: string,
    moxelId: string,
    outcome: { interfaceId?: string; severity?: 'critical'; error?: string },
  ): boolean {
    if (!this.state.insights[requestId]) return false;
    // Leaves out undefined values, so that absent fields do not appear as keys. An answer with
    // only an id is stored with `moxelId`, `loading` and `interfaceId`.
    const known = Object.fromEntries(Object.entries(outcome).filter(([, value]) => value !== undefined));
    this.update((state) => {
      state.insights[requestId]![moxelId] = { moxelId, loading: false, ...known };
    });
    return true;
  }

  /**
   * Serves both kinds of request; for a transaction, removing the id from the signature set has no
   * effect. The interfaces go first, because their ids are known only from the entry. Moxels that
   * are still loading have none yet, and #askOne deletes theirs when they answer.
   */
  #cleanUp(requestId: string): void {
    this.#signatureIds.delete(requestId);
    const entry = this.state.insights[requestId];
    if (!entry) return;
    for (const { interfaceId } of Object.values(entry)) {
      if (interfaceId) this.messenger.call('MoxelInterfaceController:deleteInterface', interfaceId);
    }
    this.update((state) => {
      delete state.insights[requestId];
    });
  }
}

/**
 * Version V1 has no suffix in its method name, while V4, for example, gives eth_signTypedData_v4.
 */
function getSignatureMethod(request: SignatureRequest): string {
  if (request.type === ApprovalType.PersonalSign) return 'personal_sign';
  return request.version === 'V1' ? 'eth_signTypedData' : `eth_signTypedData_${request.version.toLowerCase()}`;
}
