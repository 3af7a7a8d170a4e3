import type { Middleware } from '@nembra/json-rpc-engine';
import type { PermissionsRequest } from '@nembra/permission-controller';
import type { ApprovalRequest } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { clearApprovals } from '~/core/RPCMethods';

/** Knows what one connection has asked for and not been answered yet, and takes it back when it no longer holds. */
export class OpenRequests {
  readonly #id = crypto.randomUUID();
  readonly #controller = new AbortController();
  /** By request, the ids under which its approval can be found. */
  readonly #claims = new Map<string, Set<unknown>>();
  /** By request, the id that the dapp gave it. */
  readonly #ids = new Map<string, unknown>();
  readonly #getKey: (id: unknown) => string | undefined;
  #count = 0;

  constructor(getKey: (id: unknown) => string | undefined) {
    this.#getKey = getKey;
  }

  createMiddleware(): Middleware {
    return (request, _response, next) => {
      const { key, claim, close } = this.open(request.id);
      request.key = key;
      request.signal = this.#controller.signal;
      request.claim = claim;
      next((proceed) => {
        close();
        proceed();
      });
    };
  }

  /** From now until it is closed, what the request has claimed can be taken back. */
  open(id: unknown) {
    this.#count += 1;
    const key = `${this.#getKey(id) ?? this.#id}:${this.#count}`;
    const claims = new Set<unknown>([key]);
    this.#claims.set(key, claims);
    this.#ids.set(key, id);
    return {
      key,
      claim: (approvalId: unknown) => void claims.add(approvalId),
      close: () => {
        this.#claims.delete(key);
        this.#ids.delete(key);
      },
    };
  }

  /** The connection is over: nobody waits for an answer any more. */
  end(): void {
    this.#controller.abort();
    this.withdraw();
  }

  /**
   * Takes away what the requests of this moment, or the one with the id, ask of the user, also what is still being
   * prepared and comes up later.
   */
  withdraw(isMeant: (approval: ApprovalRequest) => boolean = () => true, id?: unknown): void {
    const open = new Map([...this.#claims].filter(([key]) => id === undefined || this.#ids.get(key) === id));
    const clear = () => {
      // A site's next question bears the same name: one that is answered by now must not take it away.
      for (const key of open.keys()) if (!this.#claims.has(key)) open.delete(key);
      clearApprovals((approval) => isMeant(approval) && isClaimed(approval, open));
    };
    clear();
    const isOver = () => ![...open.keys()].some((key) => this.#claims.has(key));
    if (isOver() || !EngineHolder.isRunning) return;
    const { controllerMessenger } = EngineHolder;
    const watch = () => {
      clear();
      if (isOver()) controllerMessenger.unsubscribe('ApprovalController:stateChange', watch);
    };
    controllerMessenger.subscribe('ApprovalController:stateChange', watch);
  }
}

function isClaimed(approval: ApprovalRequest, claimsByRequest: ReadonlyMap<string, Set<unknown>>): boolean {
  const names = getApprovalNames(approval).filter(Boolean);
  return [...claimsByRequest.values()].some((claims) => names.some((name) => claims.has(name)));
}

/** All that leads from an approval to the request behind it. */
function getApprovalNames({ id, requestData, type }: ApprovalRequest): unknown[] {
  const { MoxelInterfaceController, SignatureController, TransactionController } = EngineHolder.context;
  // A Moxel that asks for a site says for which request. What it shows tells nothing: a site can bear any name.
  if (type.startsWith('moxel_dialog')) return [MoxelInterfaceController.state.interfaces[id]?.context?.requestId];
  const transaction = TransactionController.state.transactions.find((candidate) => candidate.id === id);
  const { metadata } = (requestData ?? {}) as Partial<PermissionsRequest>;
  return [
    id,
    transaction?.actionId,
    transaction?.batchId,
    SignatureController.state.signatureRequests[id]?.messageParams.requestId,
    metadata?.requestKey,
  ];
}
