import { withPageBridge } from '@nembra/page-bridge';

/** Markup that needs no escaping. */
export class Html {
  constructor(readonly text: string) {}
}

/** Builds markup and escapes all values, except for other markup and lists of it. */
export function html(parts: TemplateStringsArray, ...values: unknown[]): Html {
  return new Html(String.raw({ raw: parts }, ...values.map(toText)));
}

/** Answers with a simple web page. Its bridge script lets the wallet's web view work in a browser as on a phone. */
export function page({ title, content }: { title: string; content: Html }) {
  const { text } = html`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<link rel="icon" href="data:,">
<title>${title}</title>
<style>
  :root { color-scheme: light dark; font: 16px/1.5 system-ui, sans-serif }
  body { max-width: 44rem; margin: 2rem auto; padding: 0 1rem; overflow-wrap: anywhere }
  h2 { margin-top: 2rem; font-size: 1.15rem }
  dt, label { color: color-mix(in srgb, CanvasText 70%, Canvas); font-size: 0.875rem }
  dd { margin: 0 0 0.75rem }
  form { display: flex; flex-wrap: wrap; align-items: end; gap: 0.5rem; margin: 0.75rem 0 }
  label { display: inline-grid }
  input, select, button { font: 1rem system-ui, sans-serif; padding: 0.4rem 0.6rem }
</style>
<h1>${title}</h1>
${content}`;
  return { headers: { 'content-type': 'text/html; charset=utf-8' }, body: withPageBridge(text) };
}

function toText(value: unknown): string {
  if (value instanceof Html) return value.text;
  if (Array.isArray(value)) return value.map(toText).join('');
  return String(value ?? '').replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
}
