import type { Middleware } from '@nembra/json-rpc-engine';
import type { PermissionsRequest } from '@nembra/permission-controller';
import type { ApprovalRequest } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { clearApprovals } from '~/core/RPCMethods';

/**
 * Knows what one connection has asked for and not been answered yet. When the connection ends, what waits for the user on
 * its behalf goes with it, also what only comes up later.
 */
export class OpenRequests {
  readonly #id = crypto.randomUUID();
  readonly #controller = new AbortController();
  /** By request, the ids under which its approval can be found. */
  readonly #claims = new Map<string, Set<unknown>>();
  #count = 0;

  createMiddleware(): Middleware {
    return (request, _response, next) => {
      this.#count += 1;
      const key = `${this.#id}:${this.#count}`;
      const claims = new Set<unknown>([key]);
      this.#claims.set(key, claims);
      request.key = key;
      request.signal = this.#controller.signal;
      request.claim = (approvalId) => claims.add(approvalId);
      next((proceed) => {
        this.#claims.delete(key);
        proceed();
      });
    };
  }

  end(): void {
    this.#controller.abort();
    const clear = () => clearApprovals((approval) => this.#isOwn(approval));
    clear();
    if (this.#claims.size === 0 || !EngineHolder.isRunning) return;
    const { controllerMessenger } = EngineHolder;
    const watch = () => {
      clear();
      if (this.#claims.size === 0) controllerMessenger.unsubscribe('ApprovalController:stateChange', watch);
    };
    controllerMessenger.subscribe('ApprovalController:stateChange', watch);
  }

  #isOwn(approval: ApprovalRequest): boolean {
    const names = getApprovalNames(approval).filter(Boolean);
    return [...this.#claims.values()].some((claims) => names.some((name) => claims.has(name)));
  }
}

/** All that leads from an approval to the request behind it. */
function getApprovalNames({ id, requestData }: ApprovalRequest): unknown[] {
  const { SignatureController, TransactionController } = EngineHolder.context;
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
