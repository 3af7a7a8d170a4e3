import * as v from 'valibot';

const page = { url: v.string(), title: v.string() };

const PageReportSchema = v.variant('kind', [
  /** `replaces`: the page has only renamed its place in the history. */
  v.object({ kind: v.literal('shown'), ...page, replaces: v.optional(v.boolean()) }),
  v.object({ kind: v.literal('loaded'), ...page }),
  v.object({ kind: v.literal('httpError'), url: v.string(), statusCode: v.number() }),
  v.object({ kind: v.literal('message'), data: v.string() }),
  /** The page has held a navigation back, and goes on when it is told to. */
  v.object({ kind: v.literal('leaving'), url: v.string() }),
  v.object({ kind: v.literal('gone') }),
]);

/** What a page tells the wallet. All of it is only the page's claim. */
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
