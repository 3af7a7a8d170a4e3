/*
 * Takes in reports about submitted quotes and answers what became of their transactions. `update`
 * runs its checks from cheap to costly: the quote must be known, the change of status allowed, and
 * only then is the chain asked. The accepted report is stored by quote id, and `find` uses its
 * chain and hash to have the transfer book describe the transaction.
 */
import {
  QuoteStatusUpdateBackendOnChainMismatchTypes as Mismatch,
  type QuoteStatusGetResponse,
  type QuoteStatusUpdateResponse,
  BaseQuoteStatusUpdateErrorTypes as Refused,
  QuoteStatusBackendValues as Status,
} from '@nembra/bridge-controller';
import * as v from 'valibot';
import { type Hex, isHash } from 'viem';
import type { Answer, Surroundings } from '../backend';
import { readInput } from '../readInput';
import { createQuoteDesk } from './createQuoteDesk';
import { createTransferBook } from './createTransferBook';
import { readReceipt } from './readReceipt';

const UpdateSchema = v.object({
  quoteId: v.string(),
  status: v.enum(Status),
  srcChainId: v.number(),
  srcTxHash: v.optional(v.custom<Hex>((value) => typeof value === 'string' && isHash(value))),
});

/** Records the status that wallets report of submitted quotes, if the chains confirm it. */
export function createStatusBook(world: Surroundings) {
  const desk = world.use(createQuoteDesk);
  const transfers = world.use(createTransferBook);
  const reports = new Map<string, v.InferOutput<typeof UpdateSchema>>();

  return {
    async update(sent: unknown): Promise<Answer> {
      const report = readInput(UpdateSchema, sent);
      const { quoteId, status: newStatus, srcChainId: chainId, srcTxHash: txHash } = report;
      // An unknown quote and a wrong source chain get the same answer, because undefined never
      // equals a chain id.
      if (desk.find(quoteId)?.ask.srcChainId !== chainId) {
        return refuse(404, { type: Refused.QUOTE_NOT_FOUND, message: 'Nobody has quoted this' });
      }
      const currentStatus = reports.get(quoteId)?.status ?? Status.SUBMITTED;
      // A quote starts as submitted. Any other status sticks once it is recorded: reporting it
      // again is fine, changing it is refused.
      if (currentStatus !== Status.SUBMITTED && currentStatus !== newStatus) {
        return refuse(409, { type: Refused.INVALID_TRANSITION, message: `It is ${currentStatus}` });
      }
      if (newStatus !== Status.SUBMITTED && txHash) {
        const receipt = await readReceipt(world, { chainId, txHash });
        const states = { currentStatus, newStatus };
        if (!receipt) {
          return refuse(422, { type: Mismatch.TRANSACTION_NOT_FOUND, message: 'It is not mined', ...states });
        }
        // Both sides must agree: a mined success goes only with `FINALISED_SUCCESS`, and a revert
        // only with another status.
        if ((receipt.status === 'success') !== (newStatus === Status.FINALISED_SUCCESS)) {
          const message = `The chain says ${receipt.status}`;
          return refuse(422, { type: Mismatch.TRANSACTION_STATUS_MISMATCH, message, ...states });
        }
      }
      reports.set(quoteId, report);
      return { status: 204 };
    },

    async find(quoteId: string): Promise<QuoteStatusGetResponse> {
      const { srcChainId: chainId, srcTxHash: txHash } = reports.get(quoteId) ?? {};
      // Empty until a report has named a transaction.
      return chainId && txHash ? { submittedTx: await transfers.describe({ chainId, txHash }) } : {};
    },
  };
}

/**
 * Goes through the union member by member: `Omit` on the whole union would keep only the fields
 * that all members share. `infer Form` supplies the type parameter that this needs.
 */
type Refusal = QuoteStatusUpdateResponse extends infer Form
  ? Form extends unknown
    ? Omit<Form, 'statusCode'>
    : never
  : never;

function refuse(statusCode: number, refusal: Refusal): Answer {
  return { status: statusCode, body: { statusCode, ...refusal } };
}
