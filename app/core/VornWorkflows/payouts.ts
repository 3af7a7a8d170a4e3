/*
 * Turns a user's request to release VORN from a position, or to claim points, into a signed
 * back-end record. A release runs in one action, while a claim takes two: the first puts a quote
 * into the shared workflow state, and the second signs that quote and removes it. Both paths check
 * the loaded state before asking for a signature, and store the new record's id before they
 * publish it in the state and reload the balances it affects.
 */
import {
  buildVornPositionReleaseTypedData,
  getVornPositionAvailable,
  isFinalVornStatus,
  parseVornTypedData,
  VornPositionStatus,
} from '@nembra/vorn-protocol';
import {
  createVornClaim,
  createVornClaimQuote,
  createVornPositionRelease,
  getVornPoints,
  getVornPositionReleaseNonce,
  getVornPositions,
  parseVornAmount,
} from '~/util/vorn';
import { clearStoredVornCreationRequest, storeVornWorkflow } from '~/util/vorn/workflow-store';
import { createRequestId, getOrCreateVornCreationRequest } from './creationRequests';
import { isVornRefusal } from './paymentEvidence';
import { isPast, retrySync } from './payments';
import { signVornTypedData } from './signing';
import type { WorkflowLoader } from './WorkflowLoader';

/** Releases VORN from a position to the wallet itself. */
export async function releasePosition(
  workflows: WorkflowLoader,
  positionId: string,
  amountText: string,
): Promise<void> {
  await workflows.runAction('release-position', undefined, async (assertCurrent) => {
    const { config, wallet } = workflows.context;
    const { release, positions } = workflows.state;
    if (release && !isFinalVornStatus(release.status)) throw new Error('The current VORN release is still processing');
    const position = positions?.find(({ id }) => id === positionId);
    // Positions that are not loaded and an unknown id both give undefined here, so they fail like
    // an inactive position.
    if (position?.status !== VornPositionStatus.Active) throw new Error('Select an active VORN position');
    const amountRaw = parseVornAmount(amountText, config.vornDecimals);
    if (amountRaw === 0n || amountRaw > getVornPositionAvailable(position)) {
      throw new Error('Release amount exceeds available VORN rights');
    }
    // The raw amount identifies the request: position p1 with 1500000 raw units gives the purpose
    // "p1:1500000". Another amount is another purpose.
    const amount = String(amountRaw);
    // If the answer was lost, the repeated request returns the same release.
    const purpose = `${positionId}:${amount}`;
    const owner = [wallet, config.chainId] as const;
    const { requestId } = await getOrCreateVornCreationRequest(...owner, 'RELEASE', purpose, 'release');
    // The nonce and signature are obtained inside the repeated function, so each retry fetches a
    // nonce and asks for a signature again. The request id stays outside, so all attempts carry
    // the same one.
    const send = async () => {
      const nonce = await workflows.withWorkflowSession((session) => getVornPositionReleaseNonce(config, session));
      const terms = [config, wallet, positionId, amount, wallet, requestId, nonce] as const;
      const typedData = parseVornTypedData(buildVornPositionReleaseTypedData(...terms), 'PositionRelease', config);
      assertCurrent();
      const signature = await workflows.waitForSignature(signVornTypedData(typedData, wallet));
      assertCurrent();
      return workflows.withWorkflowSession((session) =>
        createVornPositionRelease(config, session, positionId, amount, wallet, requestId, nonce, signature),
      );
    };
    const created = await retrySync(send, assertCurrent).catch((error) => forgetIfRefused(workflows, 'RELEASE', error));
    // The release id is saved before the request id is cleared. In the reverse order, an app
    // killed in between would keep no trace of the release.
    await storeVornWorkflow(...owner, { kind: 'RELEASE', id: created.id });
    await clearStoredVornCreationRequest(...owner, 'RELEASE');
    workflows.assertWorkflowContext();
    // Set before the positions are reloaded, so that a failed reload still leaves the open release
    // in the state, where it blocks a second one.
    workflows.setState({ release: created });
    workflows.setState({
      positions: await workflows.withWorkflowSession((session) => getVornPositions(config, session)),
    });
    return 'Release request created';
  });
}

export async function quoteClaim(workflows: WorkflowLoader, pointsText: string): Promise<void> {
  await workflows.runAction('quote-claim', undefined, async (assertCurrent) => {
    const { config, wallet } = workflows.context;
    const { claim, points } = workflows.state;
    if (!config.settings.claimsEnabled) throw new Error('VORN claims are paused');
    requirePublicPoints(workflows);
    if (claim && !isFinalVornStatus(claim.status)) throw new Error('The current VORN claim is still processing');
    const amountRaw = parseVornAmount(pointsText, getPointDecimals(config));
    // Points that are not loaded count as none. The whole balance may be claimed: with 500 raw
    // points available, 500 passes and 501 throws.
    if (amountRaw === 0n || !points || amountRaw > BigInt(points.available)) {
      throw new Error('Claim amount exceeds available points');
    }
    // Unlike a release, a quote gets a new id on every call and is not retried.
    const requestId = createRequestId('claim');
    const claimQuote = await workflows.withWorkflowSession((session) =>
      createVornClaimQuote(config, session, String(amountRaw), wallet, requestId),
    );
    assertCurrent();
    workflows.setState({ claimQuote, claim: undefined });
    return 'Claim quote ready';
  });
}

export async function confirmClaim(workflows: WorkflowLoader): Promise<void> {
  await workflows.runAction('confirm-claim', undefined, async (assertCurrent) => {
    const { config, wallet } = workflows.context;
    const { claimQuote } = workflows.state;
    requirePublicPoints(workflows);
    if (!claimQuote || isPast(claimQuote.expiresAt)) {
      throw new Error('VORN claim quote has expired');
    }
    assertCurrent();
    const typedData = parseVornTypedData(claimQuote.typedData, 'Claim', config);
    const signature = await workflows.waitForSignature(signVornTypedData(typedData, wallet));
    assertCurrent();
    // The signature is made before the retries, so a repeated request sends the same quote and
    // signature without asking the user again.
    const claim = await retrySync(
      () => workflows.withWorkflowSession((session) => createVornClaim(config, session, claimQuote, signature)),
      assertCurrent,
    );
    await storeVornWorkflow(wallet, config.chainId, { kind: 'CLAIM', id: claim.id });
    workflows.assertWorkflowContext();
    // Removing the quote makes a second confirmation throw until a new quote is loaded.
    workflows.setState({ claim, claimQuote: undefined });
    workflows.setState({ points: await workflows.withWorkflowSession((session) => getVornPoints(config, session)) });
    return 'Claim request created';
  });
}

/**
 * The default applies only when the setting is undefined; a configured 0 is kept.
 */
export const getPointDecimals = ({ pointDecimals = 18 }: { pointDecimals?: number }): number => pointDecimals;

function requirePublicPoints({ context }: WorkflowLoader): void {
  if (context.config.accountingMode === 'PRIVATE_POINTS') {
    throw new Error('Private points claims are not available in this client');
  }
}

/** If the back end refused the request, it has no record, and the next request needs a new id. */
async function forgetIfRefused({ context }: WorkflowLoader, kind: 'RELEASE', error: unknown): Promise<never> {
  // A 400 answer clears the id, while a 401, a 503 or a lost connection keeps it, because the
  // release may exist or the same request may still succeed.
  if (isVornRefusal(error)) await clearStoredVornCreationRequest(context.wallet, context.config.chainId, kind);
  throw error;
}
