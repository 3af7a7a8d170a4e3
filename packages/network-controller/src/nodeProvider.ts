import { tryParseUrl } from '@nembra/primitives';
/** The URL of the node provider's nodes with placeholders, such as "https://{network}.nodes.example/v3/{key}". */
export type NodeUrlForm = string;

/** Replaces the project's key in stored URLs, so that the key itself is never stored. */
export const PROJECT_ID_PLACEHOLDER = '{nodaraProjectId}';

const MOST_PARSED_URLS = 200;
const parsedUrls = new Map<string, URL | undefined>();

/** The URL for requests, with the key. */
export function getNodaraUrl(
  form: NodeUrlForm,
  { network, projectId }: { network: string; projectId: string },
): string {
  return fill(form, { network: encodeURIComponent(network), key: encodeURIComponent(projectId) });
}

/** The URL that is stored and shown, without the key. */
export function getStoredNodaraUrl(form: NodeUrlForm, network: string): string {
  return fill(form, { network: encodeURIComponent(network), key: PROJECT_ID_PLACEHOLDER });
}

/** Whether a URL belongs to the node provider, for any network, path and key. */
export function isNodeProviderUrl(url: string, form: NodeUrlForm): boolean {
  const parsed = parseUrl(url);
  if (!parsed) return false;
  const { host, pathname } = parsed;
  const [formHost = '', formPath = ''] = form.replace(/^\w+:\/\//, '').split(/(?=\/)(.*)/s);
  const [, domain] = formHost.split('{network}');
  if (domain) return host.length > domain.length && host.endsWith(domain);
  // Some providers name the network in the path.
  return host === formHost && pathname.startsWith(formPath.split('{network}')[0] as string);
}

/** Each URL is parsed once, since parsing is the slowest part of a request on a phone. */
export function parseUrl(text: string): Readonly<URL> | undefined {
  if (!parsedUrls.has(text)) {
    // Dapps propose URLs too, so the cache needs a limit.
    if (parsedUrls.size === MOST_PARSED_URLS) parsedUrls.clear();
    parsedUrls.set(text, tryParseUrl(text));
  }
  return parsedUrls.get(text);
}

function fill(form: NodeUrlForm, { network, key }: { network: string; key: string }): string {
  return form.replace('{network}', () => network).replace('{key}', () => key);
}
