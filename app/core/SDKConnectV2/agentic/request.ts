/*
 * Recognises the connect links by which a command line asks to be logged in. The payload of a link
 * is parsed first, then its `connectionType` is checked here and the rest by the general check for
 * connection requests.
 */
import { isObject } from '@nembra/primitives';
import { type ConnectionRequest, isConnectionRequest, parseMwpConnectPayload } from '../connectPayload';

const LONGEST_URL = 1024;

/** The connection request of the command-line companion, which wants to be logged in. */
export type AgenticCliConnectionRequest = ConnectionRequest & {
  connectionType: { name: 'agentic-cli'; dashboardUrl?: string; dashboardAuthUrl?: string };
};

export function isAgenticCliConnectionRequest(value: unknown): value is AgenticCliConnectionRequest {
  if (!isObject(value) || Array.isArray(value)) return false;
  const { connectionType, ...request } = value;
  if (!isObject(connectionType) || Array.isArray(connectionType) || connectionType.name !== 'agentic-cli') return false;
  // Both addresses may be absent, and the handler then uses the configured ones. Here they need
  // only be web addresses; the handler compares their origins.
  const urls = [connectionType.dashboardUrl, connectionType.dashboardAuthUrl];
  return urls.every((url) => url === undefined || isWebUrl(url)) && isConnectionRequest(request);
}

export function tryParseAgenticCliConnectionRequest(url: string): AgenticCliConnectionRequest | undefined {
  try {
    const value = parseMwpConnectPayload(url);
    return isAgenticCliConnectionRequest(value) ? value : undefined;
  } catch {
    // A missing payload or broken JSON just means that the link is no such request.
    return undefined;
  }
}

function isWebUrl(url: unknown): boolean {
  if (typeof url !== 'string' || url.length > LONGEST_URL || !URL.canParse(url)) return false;
  return ['http:', 'https:'].includes(new URL(url).protocol);
}
