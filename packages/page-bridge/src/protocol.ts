import * as v from 'valibot';

const page = { url: v.string(), title: v.string() };

const PageReportSchema = v.variant('kind', [
  /** `replaces`: the page has only changed its URL in the history. */
  v.object({ kind: v.literal('shown'), ...page, replaces: v.optional(v.boolean()) }),
  v.object({ kind: v.literal('loaded'), ...page }),
  v.object({ kind: v.literal('httpError'), url: v.string(), statusCode: v.number() }),
  v.object({ kind: v.literal('message'), data: v.string() }),
  /** The page has stopped a navigation, and waits for the wallet's permission. */
  v.object({ kind: v.literal('leaving'), url: v.string() }),
  v.object({ kind: v.literal('gone') }),
]);

/** The reports from a page to the wallet. They are untrusted. */
export type PageReport = v.InferOutput<typeof PageReportSchema>;

export type PageCommand =
  | { kind: 'run'; script: string }
  | { kind: 'message'; data: string }
  | { kind: 'go'; url: string }
  | { kind: 'reload' | 'stop' };

export function readPageReport(data: unknown): PageReport | undefined {
  const result = v.safeParse(PageReportSchema, data);
  return result.success ? result.output : undefined;
}
