import { tryParseUrl } from '@nembra/primitives';
/**
 * The whole address of the node provider's nodes, with `{network}` and `{key}` in their places, such as
 * "https://{network}.nodes.example/v3/{key}".
 */
export type NodeUrlForm = string;

/** Stands in stored addresses where the project's key belongs, so that the key itself is never stored. */
export const PROJECT_ID_PLACEHOLDER = '{nodaraProjectId}';

const MOST_PARSED_URLS = 200;
const parsedUrls = new Map<string, URL | undefined>();

/** The address to which requests go. */
export function getNodaraUrl(
  form: NodeUrlForm,
  { network, projectId }: { network: string; projectId: string },
): string {
  return fill(form, { network: encodeURIComponent(network), key: encodeURIComponent(projectId) });
}

/** The address as it is stored and shown. */
export function getStoredNodaraUrl(form: NodeUrlForm, network: string): string {
  return fill(form, { network: encodeURIComponent(network), key: PROJECT_ID_PLACEHOLDER });
}

/** Tells whether an address leads to the node provider, whatever the network, the path and the key. */
export function isNodeProviderUrl(url: string, form: NodeUrlForm): boolean {
  const parsed = parseUrl(url);
  if (!parsed) return false;
  const { host, pathname } = parsed;
  const [formHost = '', formPath = ''] = form.replace(/^\w+:\/\//, '').split(/(?=\/)(.*)/s);
  const [, domain] = formHost.split('{network}');
  if (domain) return host.length > domain.length && host.endsWith(domain);
  // A provider that tells its networks apart by the path.
  return host === formHost && pathname.startsWith(formPath.split('{network}')[0] as string);
}

/** Each address is parsed once: on a phone that costs more than all else that a request needs of the script. */
export function parseUrl(text: string): Readonly<URL> | undefined {
  if (!parsedUrls.has(text)) {
    // Dapps propose addresses too, so that there is no end to them.
    if (parsedUrls.size === MOST_PARSED_URLS) parsedUrls.clear();
    parsedUrls.set(text, tryParseUrl(text));
  }
  return parsedUrls.get(text);
}

function fill(form: NodeUrlForm, { network, key }: { network: string; key: string }): string {
  return form.replace('{network}', () => network).replace('{key}', () => key);
}
