/*
 * Turns the issuer's list of spending prerequisites into the single step that the applicant takes
 * next. An answer goes through readSpendingPrerequisites, which returns the complete list or
 * throws, and deriveNextImmersveAction then picks one action from that list by a fixed priority.
 * resolveImmersveFundingSourceId stands apart from this path and works through the controller
 * passed to it. Nothing is remembered between calls, so a fresh answer is needed to see progress.
 */
import { detail, isRecord, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { CardProviderError, CardProviderErrorCode } from '../errors';
import type { CardFundingSource } from '../records';

const PrerequisiteSchema = v.object({
  status: v.string(),
  actionType: detail(v.string()),
  params: detail(v.record(v.string(), v.unknown())),
  ctaHint: detail(v.string()),
});

/** A condition that a cardholder must meet, or has met, before the first purchase. */
export type SpendingPrerequisite = v.InferOutput<typeof PrerequisiteSchema>;

export type NextImmersveAction =
  | { type: 'contact'; needsEmail: boolean; needsPhone: boolean }
  | { type: 'kyc'; url: string | undefined; ctaHint: string | undefined }
  | { type: 'expected_spend' }
  /** The contract call that the issuer proposes. Check it before signing. */
  | { type: 'funding'; write: Record<string, unknown> }
  | { type: 'rejected'; retryUrl: string | undefined }
  | { type: 'pending' }
  | { type: 'active' };

/** Throws if the list is missing or partly unreadable: that must not look like "nothing left to do". */
export function readSpendingPrerequisites(answer: unknown): SpendingPrerequisite[] {
  const list = isRecord(answer) ? answer.prerequisites : undefined;
  // An output shorter than the input means that an entry was left out, so two usable entries out
  // of three throw. An empty array passes, and later counts as active.
  const entries = v.safeParse(usableEntries(PrerequisiteSchema), list);
  if (entries.success && Array.isArray(list) && entries.output.length === list.length) return entries.output;
  throw new CardProviderError(CardProviderErrorCode.ServerError, 'The spending prerequisites cannot be used');
}

/** The applicant's next step, or the status of the application. */
export function deriveNextImmersveAction(prerequisites: readonly SpendingPrerequisite[]): NextImmersveAction {
  const findRequired = (type: string) =>
    prerequisites.find(({ status, actionType }) => status === 'action-required' && actionType === type);

  // Both contact details are looked up before returning, so that one step can ask for both. The
  // order of the checks from here down is the priority: if a KYC check and a contract write are
  // both required, the KYC check is returned.
  const needsEmail = Boolean(findRequired('submit_contact_email'));
  const needsPhone = Boolean(findRequired('submit_contact_phone'));
  if (needsEmail || needsPhone) return { type: 'contact', needsEmail, needsPhone };
  const check = findRequired('follow_kyc_url');
  if (check) return { type: 'kyc', url: readUrl(check), ctaHint: check.ctaHint ?? readText(check.params?.ctaHint) };
  if (findRequired('set_expected_spend_amount')) return { type: 'expected_spend' };
  const write = findRequired('smart_contract_write');
  if (write) return { type: 'funding', write: write.params ?? {} };
  // Reached only when no action handled above is required, so a blocked entry next to a required
  // KYC check still gives 'kyc'.
  const refused = prerequisites.find(({ status }) => status === 'blocked' || status === 'kyc_check_failed');
  if (refused) return { type: 'rejected', retryUrl: readUrl(refused) };
  // A required action of a type not handled above ends here as pending.
  return { type: prerequisites.some(({ status }) => status !== 'ok') ? 'pending' : 'active' };
}

/** The card's funding source. Creates one if the user has none. */
export async function resolveImmersveFundingSourceId(
  { fundingChannelId, existingId }: { fundingChannelId?: string; existingId?: string },
  controller: { getFundingSources(): Promise<CardFundingSource[]>; createFundingSource(): Promise<CardFundingSource> },
): Promise<string> {
  if (existingId) return existingId;
  const sources = await controller.getFundingSources();
  // With a channel id, a source of another channel is not reused: a new one is created instead.
  const known = fundingChannelId
    ? sources.find((source) => source.fundingChannelId === fundingChannelId)
    : sources.at(0);
  return (known ?? (await controller.createFundingSource())).id;
}

const readText = (value: unknown) => (typeof value === 'string' ? value : undefined);
const readUrl = ({ params }: SpendingPrerequisite) => readText(params?.kycUrl);
